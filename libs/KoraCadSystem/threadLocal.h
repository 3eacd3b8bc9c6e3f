// Any number of per-thread values on top of one slot of the system. Unlike `thread_local` objects they can be cleared
// in all threads at once, and those of a thread that has ended are destroyed when the next new thread asks for one.
#pragma once

#include <cstdint>

// Destroys a value that is not null. It runs on the thread that clears, with no lock held.
using threadLocalCleanup = void (*)(void* value);

int32_t allocThreadLocalSlot(threadLocalCleanup cleanup);
// Clears the slot; its index will be handed out again.
void freeThreadLocalSlot(int32_t slot);
// The calling thread's cell, null at first. The address holds until this thread asks for another slot.
void** threadLocalSlotValue(int32_t slot);

// These two reach into every thread; none may be using the values.
void clearThreadLocalSlot(int32_t slot);
void clearAllThreadLocalSlots();

// Destroys the calling thread's values.
void threadLocalThreadExit();

// For a host that unloads the module around `address`: runs the at-exit entries whose functions lie in it, then
// clears the slots whose clean-up functions do.
void runAtExitForModule(const void* address);

// One T for each thread. What other modules can reach while the process ends keeps its holder in a singleton, which
// comes back, and not in a static variable, which does not.
template<class T>
class mzThreadLocalStorageMgrT {
public:
    mzThreadLocalStorageMgrT() : slot_(allocThreadLocalSlot([](void* value) { delete static_cast<T*>(value); })) {}
    mzThreadLocalStorageMgrT(const mzThreadLocalStorageMgrT&) = delete;
    mzThreadLocalStorageMgrT& operator=(const mzThreadLocalStorageMgrT&) = delete;
    ~mzThreadLocalStorageMgrT() { freeThreadLocalSlot(slot_); }

    T& value() {
        if (void* existing = *threadLocalSlotValue(slot_)) return *static_cast<T*>(existing);
        // The cell is asked for again because T's constructor may use other slots, which moves it.
        T* created = new T();
        *threadLocalSlotValue(slot_) = created;
        return *created;
    }

    // In every thread.
    void clear() { clearThreadLocalSlot(slot_); }

private:
    int32_t slot_;
};
