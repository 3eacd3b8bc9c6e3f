#include "model/core/registry.h"

#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/singleton.h"
#include "libs/KoraCore/loader/engine/serverState.h"
#include "libs/platform/platform.h"

#include <algorithm>
#include <map>

namespace {

constexpr int32_t registryPriority = -5000;

// Prototypes by tag. Each comparison is a call into the engine, so the search stops at the first that finds its tag
// equal, where a map would go on to a leaf and then compare once more.
class prototypesByTagC {
public:
    void* find(const mzComStringC& tag) const {
        for (std::size_t low = 0, high = sorted_.size(); low < high;) {
            const std::size_t middle = (low + high) / 2;
            const int32_t order = tag.compare(sorted_[middle].first);
            if (order == 0) return sorted_[middle].second;
            if (order < 0)
                high = middle;
            else
                low = middle + 1;
        }
        return nullptr;
    }

    void add(const mzComStringC& tag, void* prototype) {
        const auto isBehind = [&](const auto& entry) { return tag < entry.first; };
        sorted_.emplace(std::find_if(sorted_.begin(), sorted_.end(), isBehind), tag, prototype);
    }

private:
    std::vector<std::pair<mzComStringC, void*>> sorted_;
};

class metaObjectInterfaceHlpGlbC : public mzComServerStateEventC,
                                   public singletonT<metaObjectInterfaceHlpGlbC, registryPriority> {
public:
    static constexpr const char* typeName = "struct metaObjectInterfaceHlpGlbC";

    metaObjectInterfaceHlpGlbC() : mzComServerStateEventC(registryPriority) {}

    int32_t indexOf(std::string_view name) {
        const mzLockGuardC guard(registryLock_);
        std::size_t index = 0;
        while (index < entries_.size() && entries_[index].name != name) ++index;
        if (index == entries_.size()) entries_.emplace_back().name = name;
        return int32_t(index);
    }

    bool add(int32_t index, metaHelperFactory factory) {
        const mzLockGuardC guard(registryLock_);
        if (!isKnown(index)) return false;
        entries_[std::size_t(index)].factories.push_back(factory);
        return true;
    }

    void* prototypeOf(int32_t index, const mzComStringC& tag) { return lookUp(threadMemos_.value(), index, tag); }

    void* prototypeOf(int32_t index, metaTreePtrT node) {
        if (!node.hasKey()) return nullptr;
        threadMemoS& memo = threadMemos_.value();
        node.readKey(memo.tag);
        return lookUp(memo, index, memo.tag);
    }

    std::vector<mzComStringC> keysOf(int32_t index) {
        std::vector<mzComStringC> keys;
        readTagMap(index, [&](const helperMap& helpers) {
            for (const auto& entry : helpers) keys.push_back(entry.first);
        });
        return keys;
    }

    mzResult serverDone() override {
        const mzLockGuardC guard(registryLock_);
        mapsBuilt_ = false;
        ++stops_;
        for (entryS& entry : entries_) entry.tagMap.clear();
        return mzOk;
    }

private:
    using helperMap = std::map<mzComStringC, std::unique_ptr<metaObjectInterfaceHlpC>>;

    struct entryS {
        entryS() = default;
        entryS(entryS&&) = default;

        std::string name;
        std::vector<metaHelperFactory> factories;
        helperMap tagMap;
    };

    // What one thread has found since the last stop. Asking it takes no lock, which all threads would write to.
    struct threadMemoS {
        uint32_t stops = 0;
        std::vector<prototypesByTagC> prototypes; // by interface
        mzComStringC tag;
    };

    void* lookUp(threadMemoS& memo, int32_t index, const mzComStringC& tag) {
        if (const uint32_t stops = stops_; std::exchange(memo.stops, stops) != stops) memo.prototypes.clear();
        const auto position = std::size_t(index);
        if (position < memo.prototypes.size()) {
            if (void* known = memo.prototypes[position].find(tag)) return known;
        }
        return learn(memo, index, tag);
    }

    [[gnu::noinline]] void* learn(threadMemoS& memo, int32_t index, const mzComStringC& tag) {
        void* prototype = nullptr;
        readTagMap(index, [&](const helperMap& helpers) {
            const auto found = helpers.find(tag);
            if (found == helpers.end()) return;
            memo.prototypes.resize(entries_.size());
            prototype = found->second->getPrototype();
            if (prototype) memo.prototypes[std::size_t(index)].add(tag, prototype);
        });
        return prototype;
    }

    // `read` runs under the lock and must not come back to the registry.
    void readTagMap(int32_t index, auto read) {
        mzSharedLockGuardC guard(registryLock_);
        // The server may stop again before the lock is back.
        while (!mapsBuilt_) {
            guard.unlock();
            buildTagMaps();
            guard.lock();
        }
        if (isKnown(index)) read(entries_[std::size_t(index)].tagMap);
    }

    bool isKnown(int32_t index) const { return std::size_t(index) < entries_.size(); }

    void buildTagMaps() {
        const mzLockGuardC guard(registryLock_);
        if (mapsBuilt_) return;
        for (entryS& entry : entries_) {
            for (const metaHelperFactory factory : entry.factories) {
                if (auto helper = factory()) entry.tagMap[helper->getKey()].swap(helper);
            }
        }
        mapsBuilt_ = true;
    }

    mzSpinRWLockC registryLock_;
    std::vector<entryS> entries_;
    bool mapsBuilt_ = false;
    std::atomic<uint32_t> stops_{0};
    mzThreadLocalStorageMgrT<threadMemoS> threadMemos_;
};

using registryC = metaObjectInterfaceHlpGlbC;

} // namespace

int32_t getInterfaceIndex(std::string_view name) { return registryC::instance()->indexOf(name); }

int32_t getInterfaceIndex(const std::type_info& type) { return getInterfaceIndex(platform::readableTypeName(type)); }

bool addInterfaceHelper(int32_t index, metaHelperFactory factory) { return registryC::instance()->add(index, factory); }

void* getInterfacePrototype(int32_t index, const mzComStringC& tag) {
    return registryC::instance()->prototypeOf(index, tag);
}

void* getInterfacePrototype(int32_t index, metaTreePtrT node) {
    return registryC::instance()->prototypeOf(index, node);
}

std::vector<mzComStringC> getInterfaceKeys(int32_t index) { return registryC::instance()->keysOf(index); }
