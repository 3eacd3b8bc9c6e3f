// The module's attachment to the component engine, and the engine's operations as plain functions.
// Each attaches first when need be; it answers the engine's status, or 1 when the operation cannot be reached.
#pragma once

#include "libs/KoraCore/interfaces/application.h"
#include "libs/KoraCore/interfaces/engine.h"

mzResult getEngine(mzComPtrT<mzIComEngine>& out);
// Counted: only the first call initialises the engine and only the last uninitialises it. The others answer 1.
mzResult mzComInit(uint32_t flags);
mzResult mzComUninit();

// Calls one operation on `object`, seen as the interface that the operation belongs to.
template<class I, class... Parameters, class... Args>
mzResult callInterface(mzIUnknown* object, mzResult (I::*operation)(Parameters...), Args&&... args) {
    const mzComPtrT<I> target = queryAs<I>(object);
    return target ? (target.get()->*operation)(args...) : mzFailed;
}

// The same on the engine: callEngine(&mzIComEngineFactory::revoke, cookie).
mzResult callEngine(auto operation, auto&&... args) {
    mzComPtrT<mzIComEngine> engine;
    return getEngine(engine) == mzOk ? callInterface(engine.get(), operation, args...) : mzFailed;
}

mzResult engineProcessEvents(uint32_t milliseconds, uint32_t flags = 0, void* reserved = nullptr);

mzResult registerClassObject(const mzIIDS& id, mzIUnknown* object, uint32_t flags, uint32_t& cookie);
mzResult revokeClassObject(uint32_t cookie);
mzResult registerClassFactory(mzIClassFactory* factory, uint32_t& cookie);
mzResult revokeClassFactory(uint32_t cookie);

mzResult createInstanceWithOuter(mzIUnknown* outer, const mzIIDS& classId, const mzIIDS& interfaceId, mzComPtrC& out);
mzResult createInstanceWithOuter(mzIUnknown* outer, const char* className, const mzIIDS& interfaceId, mzComPtrC& out);
mzResult createInstance(const mzIIDS& classId, const mzIIDS& interfaceId, mzComPtrC& out);
mzResult createInstance(const char* className, const mzIIDS& interfaceId, mzComPtrC& out);
mzResult createMarshaller(mzComPtrT<mzISystemMarshaller>& out);
mzResult createMutexManager(mzComPtrT<mzIComMutexMgr>& out);
mzResult createSharedMemoryManager(mzComPtrT<mzIComSharedMemoryMgr>& out);

mzResult lookupRunningObject(const mzIIDS& name, const mzIIDS& interfaceId, uint32_t flags, mzComPtrC& out,
                             uint32_t extra = 0);
mzResult lookupRunningObject(const char* name, const mzIIDS& interfaceId, uint32_t flags, mzComPtrC& out,
                             uint32_t extra = 0);

// The same as callEngine on a new marshaller: callMarshaller(&mzISystemMarshaller::setSwitch, value).
mzResult callMarshaller(auto operation, auto&&... args) {
    mzComPtrT<mzISystemMarshaller> marshaller;
    return createMarshaller(marshaller) == mzOk ? callInterface(marshaller.get(), operation, args...) : mzFailed;
}

// Succeeds without a marshaller too.
mzResult setMarshallerSwitch(uint32_t value);
mzResult registerMarshallerEntry(const mzIIDS& key, const mzIIDS& value, const void* owner);
mzResult registerMarshallerEntry2(const mzIIDS& key, const mzIIDS& value, const void* owner);
