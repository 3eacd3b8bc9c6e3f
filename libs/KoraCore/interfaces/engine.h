// The component engine as a module sees it: the engine object behind the export "mzComGetEngineRemote" and the
// system objects that its factory creates.
#pragma once

#include "libs/KoraCore/interfaces/objects.h"

class mzComServerStateEventC;
class mzIDispatchC;
struct mzIComAppFramework;

// A module's server-state listeners. The engine calls `start` after the module attached, `stop` before it detaches.
struct mzComServerStateS {
    enum stateE : int32_t { stopped, starting, started };

    std::atomic<stateE> state{stopped};
    mzComServerStateEventC* head = nullptr;
    mzComServerStateEventC* tail = nullptr;
    void (*start)() = nullptr;
    void (*stop)() = nullptr;
};

struct mzIComEngine : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComEngine");

    // Returns after the delay; calls that other threads marshal to this one are served meanwhile.
    virtual mzResult wait(uint32_t milliseconds, uint32_t flags, void* reserved) = 0;
    virtual mzResult init(mzIComEngine** moduleEngine, uint32_t flags) = 0;
    virtual mzResult uninit(mzIComEngine** moduleEngine) = 0;
    virtual mzResult attach(mzComServerStateS* record) = 0;
    virtual mzResult detach(mzComServerStateS* record) = 0;
    virtual mzResult appFramework(mzComPtrT<mzIComAppFramework>& out) = 0;
};

using mzComEngineGetter = mzResult(mzComPtrT<mzIComEngine>& out);

struct mzIComEngineFactory : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComEngineFactory");

    virtual mzResult registerObject(const mzIIDS& id, mzIUnknown* object, uint32_t flags, uint32_t* cookie) = 0;
    virtual mzResult revoke(uint32_t cookie) = 0;
    virtual mzResult create(mzIUnknown* outer, const mzIIDS& classId, mzComPtrT<mzIUnknown>& out) = 0;
    virtual mzResult operation4(void*, uint32_t, void*, void*) { return mzFailed; }
};

// The table of running objects.
struct mzIComEngineROT : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComEngineROT");

    virtual mzResult lookup(const mzIIDS& name, const mzIIDS& interfaceId, uint32_t flags, mzComPtrC& out) = 0;
    virtual mzResult registerRunning(const mzIIDS& name, mzIUnknown* object, uint32_t flags, uint32_t* cookie) = 0;
    virtual mzResult revokeRunning(uint32_t cookie) = 0;
};

struct mzIComEngineROT2 : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComEngineROT2");

    virtual mzResult lookup(const mzIIDS& name, const mzIIDS& interfaceId, uint32_t flags, mzComPtrC& out,
                            uint32_t extra) = 0;
};

struct mzIComRemoteApi : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComRemoteApi");

    virtual mzResult connect(const mzIIDS& channel, const mzIIDS& name, uint32_t flags, mzComPtrT<mzIUnknown>& out) = 0;
};

struct mzIResourceRegistry : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIResourceRegistry");

    virtual mzResult registerResource(const void* tree) = 0;
    virtual mzResult unregisterResource(const void* tree) = 0;
};

struct mzITranslationRegistry : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzITranslationRegistry");

    virtual mzResult registerDomain(const mzComStringC& name) = 0;
};

// The identifiers of the marshaller and the two managers also name their classes.
struct mzISystemMarshaller : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzISystemMarshaller");

    virtual mzResult registerEntry(const mzIIDS& key, const mzIIDS& value, const void* owner) = 0;
    virtual mzResult registerEntry2(const mzIIDS& key, const mzIIDS& value, const void* owner) = 0;
    virtual mzResult setSwitch(uint32_t value) = 0;
    virtual mzResult getSwitch(uint32_t& value) = 0;
};

struct mzISystemMarshallerV5 : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzISystemMarshallerV5");

    // Makes the call on the given thread.
    virtual mzResult call(uint64_t threadId, const mzIDispatchC& target, const mzComStringC& name, uint32_t flags,
                          const mzComVariantArrayC& args, mzComVariantC& result, mzComPtrT<mzIException>& error) = 0;
};

struct mzIExternalConState : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIExternalConState");

    virtual mzResult getConnectionState(uint32_t& state) = 0;
    virtual mzResult getConnectionId(uint64_t& id) = 0;
};

struct mzIExternalConStateV2 : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIExternalConStateV2");

    virtual mzResult getConnectionFlags(uint32_t& flags) = 0;
};

struct mzIComMutexMgr : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComMutexMgr");

    virtual mzResult openMutex(const mzIIDS& name, uint32_t flags, mzComPtrC& out) = 0;
};

struct mzIComSharedMemoryMgr : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIComSharedMemoryMgr");

    virtual mzResult openSharedMemory(const mzIIDS& name, uint32_t size, uint32_t flags, mzComPtrC& out) = 0;
};
