#include "libs/KoraCore/loader/engine/engine.h"

#include "libs/KoraCadSystem/atExit.h"
#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCore/loader/engine/serverState.h"
#include "libs/KoraCore/loader/engine/startupLoader.h"

#include <utility>

namespace {

constinit mzRecursiveMutexC engineLock;
constinit mzIComEngine* attachedEngine = nullptr; // owns one reference
constinit uint32_t initCount = 0;
constinit bool teardownRegistered = false;

void detachEngine() {
    const mzComPtrT<mzIComEngine> engine = attachedEngine;
    if (!engine) return;
    // Still attached: the listeners that this stops revoke their registrations through the engine.
    engine->detach(&moduleServerState());
    // One of them may have given back the last initialisation, and so have done the rest already.
    if (!std::exchange(attachedEngine, nullptr)) return;
    engine->uninit(&attachedEngine);
    engine->release();
}

bool attachEngine() {
    void* getter = nullptr;
    mzComPtrT<mzIComEngine> engine;
    if (!lookupExport("mzComGetEngineRemote", &getter)) return false;
    if (reinterpret_cast<mzComEngineGetter*>(getter)(engine) != mzOk || !engine) return false;
    attachedEngine = engine.get();
    attachedEngine->addRef();
    if (!std::exchange(teardownRegistered, true)) registerAtExit(detachEngine, -30000);
    return true;
}

template<class I>
mzResult createSystemObject(mzComPtrT<I>& out) {
    return createInstance(I::iid, I::iid, out);
}

} // namespace

mzResult getEngine(mzComPtrT<mzIComEngine>& out) {
    mzMutexLockGuardC guard(engineLock);
    const bool attaching = !attachedEngine;
    if (attaching && !attachEngine()) return mzFailed;
    const mzComPtrT<mzIComEngine> engine = attachedEngine;
    guard.unlock();
    out.query(engine.get());
    if (attaching) engine->attach(&moduleServerState());
    return mzOk;
}

mzResult mzComInit(uint32_t flags) {
    const mzMutexLockGuardC guard(engineLock);
    ++initCount;
    mzComPtrT<mzIComEngine> engine;
    if (getEngine(engine) != mzOk || initCount != 1) return mzFailed;
    return attachedEngine->init(&attachedEngine, flags);
}

mzResult mzComUninit() {
    const mzMutexLockGuardC guard(engineLock);
    if (initCount == 0 || --initCount > 0 || !attachedEngine) return mzFailed;
    detachEngine();
    return mzOk;
}

mzResult engineProcessEvents(uint32_t milliseconds, uint32_t flags, void* reserved) {
    return callEngine(&mzIComEngine::wait, milliseconds, flags, reserved);
}

mzResult registerClassObject(const mzIIDS& id, mzIUnknown* object, uint32_t flags, uint32_t& cookie) {
    return callEngine(&mzIComEngineFactory::registerObject, id, object, flags, &cookie);
}

mzResult revokeClassObject(uint32_t cookie) { return callEngine(&mzIComEngineFactory::revoke, cookie); }

mzResult registerClassFactory(mzIClassFactory* factory, uint32_t& cookie) {
    const mzComPtrT<mzIUnknown> object = queryAs<mzIUnknown>(factory);
    return object ? registerClassObject(mzIClassFactory::iid, object.get(), 0, cookie) : mzFailed;
}

mzResult revokeClassFactory(uint32_t cookie) { return revokeClassObject(cookie); }

mzResult createInstanceWithOuter(mzIUnknown* outer, const mzIIDS& classId, const mzIIDS& interfaceId, mzComPtrC& out) {
    mzComPtrT<mzIUnknown> object;
    if (const mzResult result = callEngine(&mzIComEngineFactory::create, outer, classId, object)) return result;
    return object ? object->queryInterface(interfaceId, out) : mzFailed;
}

mzResult createInstanceWithOuter(mzIUnknown* outer, const char* className, const mzIIDS& interfaceId, mzComPtrC& out) {
    return createInstanceWithOuter(outer, iidFromName(className), interfaceId, out);
}

mzResult createInstance(const mzIIDS& classId, const mzIIDS& interfaceId, mzComPtrC& out) {
    return createInstanceWithOuter(nullptr, classId, interfaceId, out);
}

mzResult createInstance(const char* className, const mzIIDS& interfaceId, mzComPtrC& out) {
    return createInstanceWithOuter(nullptr, className, interfaceId, out);
}

mzResult createMarshaller(mzComPtrT<mzISystemMarshaller>& out) { return createSystemObject(out); }
mzResult createMutexManager(mzComPtrT<mzIComMutexMgr>& out) { return createSystemObject(out); }
mzResult createSharedMemoryManager(mzComPtrT<mzIComSharedMemoryMgr>& out) { return createSystemObject(out); }

mzResult lookupRunningObject(const mzIIDS& name, const mzIIDS& interfaceId, uint32_t flags, mzComPtrC& out,
                             uint32_t extra) {
    mzComPtrT<mzIComEngine> engine;
    if (getEngine(engine) != mzOk) return mzFailed;
    if (const mzComPtrT<mzIComEngineROT2> table = engine) return table->lookup(name, interfaceId, flags, out, extra);
    return callInterface(engine.get(), &mzIComEngineROT::lookup, name, interfaceId, flags, out);
}

mzResult lookupRunningObject(const char* name, const mzIIDS& interfaceId, uint32_t flags, mzComPtrC& out,
                             uint32_t extra) {
    return lookupRunningObject(name ? iidFromName(name) : emptyIid, interfaceId, flags, out, extra);
}

mzResult setMarshallerSwitch(uint32_t value) {
    mzComPtrT<mzIComEngine> engine;
    if (getEngine(engine) != mzOk) return mzFailed;
    callMarshaller(&mzISystemMarshaller::setSwitch, value);
    return mzOk;
}

mzResult registerMarshallerEntry(const mzIIDS& key, const mzIIDS& value, const void* owner) {
    return callMarshaller(&mzISystemMarshaller::registerEntry, key, value, owner);
}

mzResult registerMarshallerEntry2(const mzIIDS& key, const mzIIDS& value, const void* owner) {
    return callMarshaller(&mzISystemMarshaller::registerEntry2, key, value, owner);
}
