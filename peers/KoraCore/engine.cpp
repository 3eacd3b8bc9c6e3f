// The engine object, which modules get from the export "mzComGetEngineRemote".
#include "libs/KoraCore/interfaces/engine.h"
#include "libs/KoraCore/interfaces/application.h"
#include "libs/platform/export.h"
#include "peers/KoraCore/classObjects.h"
#include "peers/KoraCore/components.h"
#include "peers/KoraCore/marshaller.h"
#include "peers/KoraCore/permanent.h"
#include "peers/KoraCore/server.h"

#include <map>
#include <mutex>

namespace {

mzResult journalled(const mzComStringC& line) {
    journal(line);
    return mzOk;
}

// Played for every name, or for this one.
mzResult faultOf(const char* operation, const mzIIDS& name) {
    const mzResult fault = playedFault(operation);
    return fault ? fault : playedFault(operation, name.name());
}

class engineC final : public permanentObjectT<mzIComEngine, mzIComEngineFactory, mzIComEngineROT, mzIComEngineROT2,
                                              mzIComRemoteApi, mzIResourceRegistry, mzITranslationRegistry> {
public:
    mzResult wait(uint32_t milliseconds, uint32_t, void*) override {
        const bool recorded = playedFault("sleep");
        if (recorded) journal("wait " + mzComStringC::number(int32_t(milliseconds)));
        serveCalls(recorded ? 0 : milliseconds);
        return mzOk;
    }

    mzResult init(mzIComEngine**, uint32_t flags) override {
        journal("init " + mzComStringC::number(int32_t(flags)));
        return playedFault("init");
    }
    mzResult uninit(mzIComEngine**) override { return journalled("uninit"); }
    mzResult attach(mzComServerStateS* record) override { return attachModule(record); }
    mzResult detach(mzComServerStateS* record) override { return detachModule(record); }

    mzResult appFramework(mzComPtrT<mzIComAppFramework>& out) override {
        const mzResult fault = playedFault("appFramework");
        return fault ? fault : out.query(engineAppFramework().get());
    }

    mzResult registerObject(const mzIIDS& id, mzIUnknown* object, uint32_t, uint32_t* cookie) override {
        if (const mzResult fault = playedFault("register")) return fault;
        const mzComPtrT<mzIClassFactory> factory = queryAs<mzIClassFactory>(object);
        if (!factory || !iidEquals(mzIClassFactory::iid, id)) return mzFailed;
        *cookie = addClassObject(factory);
        return journalled("register " + journalName(id));
    }

    mzResult revoke(uint32_t cookie) override { return removeClassObject(cookie) ? journalled("revoke") : mzFailed; }

    mzResult create(mzIUnknown* outer, const mzIIDS& classId, mzComPtrT<mzIUnknown>& out) override {
        if (const mzResult fault = faultOf("create", classId)) return fault;
        if (const std::optional<mzResult> status = createListedClass(outer, classId, out)) return *status;
        // None of the engine's own classes can be part of an aggregate.
        return outer ? mzFailed : out.query(createEngineClass(classId).get());
    }

    mzResult lookup(const mzIIDS& name, const mzIIDS& interfaceId, uint32_t, mzComPtrC& out) override {
        if (const mzResult fault = faultOf("lookup", name)) return fault;
        const std::shared_ptr<const runningS> registered = findRunning(name);
        const mzComPtrC object = registered ? registered->object : engineRunningObject(name);
        return object ? object->queryInterface(interfaceId, out) : mzFailed;
    }

    mzResult lookup(const mzIIDS& name, const mzIIDS& interfaceId, uint32_t flags, mzComPtrC& out, uint32_t) override {
        return lookup(name, interfaceId, flags, out);
    }

    mzResult registerRunning(const mzIIDS& name, mzIUnknown* object, uint32_t, uint32_t* cookie) override {
        if (!object) return mzFailed;
        const auto added = std::make_shared<const runningS>(runningS{name, object});
        const std::lock_guard guard(lock_);
        running_[*cookie = ++lastCookie_] = added;
        return mzOk;
    }

    mzResult revokeRunning(uint32_t cookie) override {
        std::unique_lock guard(lock_);
        const auto removed = running_.extract(cookie);
        guard.unlock();
        return removed ? mzOk : mzFailed;
    }

    // There is no other process to reach.
    mzResult connect(const mzIIDS&, const mzIIDS&, uint32_t, mzComPtrT<mzIUnknown>&) override { return mzFailed; }

    mzResult registerResource(const void*) override { return journalled("register resource"); }
    mzResult unregisterResource(const void*) override { return journalled("unregister resource"); }
    mzResult registerDomain(const mzComStringC& name) override { return journalled("register domain " + name); }

private:
    // Shared, so that not even a module's addRef runs under the lock.
    struct runningS {
        mzIIDS name;
        mzComPtrC object;
    };

    std::shared_ptr<const runningS> findRunning(const mzIIDS& name) {
        const std::lock_guard guard(lock_);
        for (const auto& [cookie, each] : running_)
            if (iidCompare(each->name, name) == 0) return each;
        return nullptr;
    }

    std::mutex lock_;
    std::map<uint32_t, std::shared_ptr<const runningS>, std::greater<>> running_; // the newest first
    uint32_t lastCookie_ = 0;
};

// Both serve to meet other processes, so they have nothing to open.
struct mutexManagerS final : permanentObjectT<mzIComMutexMgr> {
    mzResult openMutex(const mzIIDS&, uint32_t, mzComPtrC&) override { return mzFailed; }
};

struct sharedMemoryManagerS final : permanentObjectT<mzIComSharedMemoryMgr> {
    mzResult openSharedMemory(const mzIIDS&, uint32_t, uint32_t, mzComPtrC&) override { return mzFailed; }
};

const bool mutexesAdded = addEngineClass(mzIComMutexMgr::iid, [] { return mzComPtrC(&permanent<mutexManagerS>()); });
const bool sharedMemoryAdded =
    addEngineClass(mzIComSharedMemoryMgr::iid, [] { return mzComPtrC(&permanent<sharedMemoryManagerS>()); });

} // namespace

KORA_EXPORT mzResult mzComGetEngineRemote(mzComPtrT<mzIComEngine>& out) {
    if (const mzResult fault = playedFault("mzComGetEngineRemote")) return fault;
    out = playedFault("no engine") ? nullptr : &permanent<engineC>();
    return mzOk;
}
