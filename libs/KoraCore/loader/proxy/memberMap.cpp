#include "libs/KoraCore/loader/proxy/memberMap.h"

#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/singleton.h"
#include "libs/KoraCore/interfaces/stringService.h"

#include <bit>
#include <cstring>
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

// Four characters at a time, each with the bit set that tells the two cases of a letter apart.
size_t hashInAnyCase(std::u16string_view name) {
    uint64_t hash = 0;
    const auto mix = [&](uint64_t characters) {
        hash = (hash ^ (characters | 0x0020'0020'0020'0020)) * 0x9E37'79B9'7F4A'7C15;
        hash ^= hash >> 32;
    };
    for (uint64_t four; name.size() >= 4; name.remove_prefix(4)) {
        std::memcpy(&four, name.data(), sizeof four);
        mix(four);
    }
    for (const char16_t one : name) mix(one);
    return hash;
}

// Scripts nearly always spell a name as its table does.
bool equalInAnyCase(std::u16string_view a, std::u16string_view b) {
    const auto alike = [](char16_t x, char16_t y) { return foldAscii(x) == foldAscii(y); };
    return a.size() == b.size() &&
           (std::equal(a.begin(), a.end(), b.begin()) || std::equal(a.begin(), a.end(), b.begin(), alike));
}

// Looks a name up while the string service lends out its characters, which spares the copy.
struct nameReceiverS final : mzIWCharReceiver {
    explicit nameReceiverS(const memberMapC& map) : map(map) {}

    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        const bool answered = answerAs<mzIWCharReceiver>(this, wanted, out) || answerAs<mzIUnknown>(this, wanted, out);
        return answered ? mzOk : mzFailed;
    }
    uint32_t addRef() override { return 1; }
    uint32_t release() override { return 1; }
    mzResult receive(const char16_t* data, uint32_t count) override {
        ++pieces;
        found = map.find(std::u16string_view(data, count));
        return mzOk;
    }

    const memberMapC& map;
    uint32_t pieces = 0;
    std::span<const classMemberS> found;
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
        const std::string_view ascii = member.entry->name ? member.entry->name : "";
        const std::u16string name(ascii.begin(), ascii.end());
        slotS& slot = slots_[slotOf(name)];
        slot.name = name;
        slot.members.push_back(member);
        if (member.entry->kind & memberAnyThread) hasFreeThreadedMember_ = true;
    }
}

std::span<const classMemberS> memberMapC::find(const mzComStringC& name) const {
    nameReceiverS receiver(*this);
    stringService()->toWide(name.handle(), &receiver);
    if (receiver.pieces == 1) return receiver.found;
    return find(receiver.pieces == 0 ? std::u16string() : name.toStdWString());
}

size_t memberMapC::slotOf(std::u16string_view name) const {
    for (size_t hash = hashInAnyCase(name);; ++hash) {
        const size_t index = hash & (slots_.size() - 1);
        if (slots_[index].members.empty() || equalInAnyCase(slots_[index].name, name)) return index;
    }
}
