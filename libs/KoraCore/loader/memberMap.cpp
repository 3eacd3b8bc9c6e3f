#include "libs/KoraCore/loader/memberMap.h"

#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/singleton.h"
#include "libs/KoraCore/interfaces/stringService.h"

#include <bit>
#include <map>

namespace {

// Objects share the maps with the cache: another module may still call one after this module's at-exit list has run.
struct proxyObjectCPrivateCache : singletonT<proxyObjectCPrivateCache, -50000> {
    static constexpr const char* typeName = "struct proxyObjectCPrivateCache";

    mzSpinRWLockC lock;
    std::map<const proxyClassDescriptor*, std::shared_ptr<const memberMapC>> maps;
};

void collect(const proxyClassDescriptor& record, std::vector<classMemberS>& members) {
    for (const proxyMethodEntry* entry = record.methods; entry->adapter; ++entry) members.push_back({&record, entry});
    for (auto base = record.bases; base && *base; ++base) collect(**base, members);
}

// The folded characters of a name, received on the stack unless there are too many.
class foldedNameC final : mzIWCharReceiver {
public:
    explicit foldedNameC(const mzComStringC& name) { stringService()->toWide(name.handle(), this); }

    std::u16string_view view() const { return {long_.empty() ? short_ : long_.data(), length_}; }

private:
    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        return answerAs<mzIWCharReceiver>(this, wanted, out) || answerAs<mzIUnknown>(this, wanted, out) ? mzOk
                                                                                                        : mzFailed;
    }
    uint32_t addRef() override { return 1; }
    uint32_t release() override { return 1; }

    mzResult receive(const char16_t* data, uint32_t count) override {
        char16_t* buffer = short_;
        if (length_ + count > std::size(short_)) {
            if (long_.empty()) long_.assign(short_, length_);
            long_.resize(length_ + count);
            buffer = long_.data();
        }
        std::transform(data, data + count, buffer + length_, foldAscii);
        length_ += count;
        return mzOk;
    }

    char16_t short_[64];
    std::u16string long_;
    size_t length_ = 0;
};

} // namespace

std::shared_ptr<const memberMapC> memberMapC::of(const proxyClassDescriptor& record) {
    proxyObjectCPrivateCache& cache = *proxyObjectCPrivateCache::instance();
    {
        const mzSharedLockGuardC guard(cache.lock);
        if (const auto known = cache.maps.find(&record); known != cache.maps.end()) return known->second;
    }
    auto built = std::make_shared<const memberMapC>(record);
    const mzLockGuardC guard(cache.lock);
    return cache.maps.try_emplace(&record, std::move(built)).first->second;
}

memberMapC::memberMapC(const proxyClassDescriptor& record) {
    std::vector<classMemberS> members;
    collect(record, members);
    slots_.resize(std::bit_ceil(2 * members.size() + 1));
    for (const classMemberS& member : members) {
        const foldedNameC name(member.entry->name);
        slotS& slot = slots_[slotOf(name.view())];
        slot.foldedName = name.view();
        slot.members.push_back(member);
        if (member.entry->kind & memberAnyThread) hasFreeThreadedMember_ = true;
    }
}

std::span<const classMemberS> memberMapC::find(const mzComStringC& name) const {
    return slots_[slotOf(foldedNameC(name).view())].members;
}

size_t memberMapC::slotOf(std::u16string_view name) const {
    for (size_t hash = std::hash<std::u16string_view>()(name);; ++hash) {
        const size_t index = hash & (slots_.size() - 1);
        if (slots_[index].members.empty() || slots_[index].foldedName == name) return index;
    }
}
