#include "libs/KoraCore/loader/engine/systemCalls.h"

namespace {

constexpr uint32_t unnamedMutexFlags = 0x8000;

template<class I, class Answer>
Answer askMarshaller(mzResult (I::*read)(Answer&)) {
    Answer answer = 0;
    callMarshaller(read, answer);
    return answer;
}

mzResult callAppFramework(auto operation, auto... args) {
    mzComPtrT<mzIComAppFramework> framework;
    if (const mzResult status = callEngine(&mzIComEngine::appFramework, framework)) return status;
    return callInterface(framework.get(), operation, args...);
}

} // namespace

mzResult registerRunningObject(const mzIIDS& name, mzIUnknown* object, uint32_t flags, uint32_t& cookie) {
    return callEngine(&mzIComEngineROT::registerRunning, name, object, flags, &cookie);
}

mzResult registerRunningObject(const char* name, mzIUnknown* object, uint32_t flags, uint32_t& cookie) {
    return registerRunningObject(name ? iidFromName(name) : emptyIid, object, flags, cookie);
}

mzResult revokeRunningObject(uint32_t cookie) { return callEngine(&mzIComEngineROT::revokeRunning, cookie); }

mzResult connectRemoteObject(const mzIIDS& channel, const mzIIDS& name, uint32_t flags, const mzIIDS& interfaceId,
                             mzComPtrC& out) {
    mzComPtrT<mzIUnknown> object;
    if (const mzResult status = callEngine(&mzIComRemoteApi::connect, channel, name, flags, object)) return status;
    return object ? object->queryInterface(interfaceId, out) : mzFailed;
}

mzResult openSharedMemory(const mzIIDS& name, uint32_t size, uint32_t flags, mzComPtrC& out) {
    mzComPtrT<mzIComSharedMemoryMgr> manager;
    if (const mzResult status = createSharedMemoryManager(manager)) return status;
    return manager->openSharedMemory(name, size, flags, out);
}

mzResult openMutex(const mzIIDS& name, uint32_t flags, mzComPtrC& out) {
    mzComPtrT<mzIComMutexMgr> manager;
    if (const mzResult status = createMutexManager(manager)) return status;
    return manager->openMutex(name, flags, out);
}

mzResult openMutex(mzComPtrC& out) { return openMutex(emptyIid, unnamedMutexFlags, out); }

mzResult controlObjectStub(mzIUnknown* object, uint32_t value) {
    return callInterface(object, &mzIComObjectStub::control, value);
}

uint32_t getMarshallerSwitch() { return askMarshaller(&mzISystemMarshaller::getSwitch); }
uint32_t getConnectionState() { return askMarshaller(&mzIExternalConState::getConnectionState); }
uint64_t getConnectionId() { return askMarshaller(&mzIExternalConState::getConnectionId); }
uint32_t getConnectionFlags() { return askMarshaller(&mzIExternalConStateV2::getConnectionFlags); }

mzResult factoryOperation4(void* value, uint32_t flags, void* first, void* second) {
    return callEngine(&mzIComEngineFactory::operation4, value, flags, first, second);
}

mzResult serviceFrameworkOperation1(uint32_t value, void* argument) {
    return callAppFramework(&mzIComServiceFramework::operation1, value, argument);
}

mzResult serviceFrameworkOperation2(uint32_t first, uint32_t second, uint32_t value, void* argument) {
    if (const mzResult status = callAppFramework(&mzIComServiceFramework::operation2, first, second)) return status;
    return serviceFrameworkOperation1(value, argument);
}

mzResult serviceFrameworkQuit() { return callAppFramework(&mzIComServiceFramework::quit); }
