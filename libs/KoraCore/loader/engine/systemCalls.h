// The engine's operations that this module offers and does not need itself: running objects, other processes, and
// those whose meaning is the engine's affair, which go by the numbers of their slots. They answer as those of engine.h.
#pragma once

#include "libs/KoraCore/loader/engine/engine.h"

mzResult registerRunningObject(const mzIIDS& name, mzIUnknown* object, uint32_t flags, uint32_t& cookie);
mzResult registerRunningObject(const char* name, mzIUnknown* object, uint32_t flags, uint32_t& cookie);
mzResult revokeRunningObject(uint32_t cookie);

mzResult connectRemoteObject(const mzIIDS& channel, const mzIIDS& name, uint32_t flags, const mzIIDS& interfaceId,
                             mzComPtrC& out);
mzResult openSharedMemory(const mzIIDS& name, uint32_t size, uint32_t flags, mzComPtrC& out);
mzResult openMutex(const mzIIDS& name, uint32_t flags, mzComPtrC& out);
// One without a name.
mzResult openMutex(mzComPtrC& out);
// Needs no engine.
mzResult controlObjectStub(mzIUnknown* object, uint32_t value);

// Each is 0 when there is no marshaller to tell it.
uint32_t getMarshallerSwitch();
uint32_t getConnectionState();
uint64_t getConnectionId();
uint32_t getConnectionFlags();

mzResult factoryOperation4(void* value, uint32_t flags, void* first, void* second);
mzResult serviceFrameworkOperation1(uint32_t value, void* argument);
// When it has worked, operation 1 follows with the last two.
mzResult serviceFrameworkOperation2(uint32_t first, uint32_t second, uint32_t value, void* argument);
mzResult serviceFrameworkQuit();
