// Whatever must act when the engine's component server starts or stops is a listener in the module's one list.
// The server starts them from the highest priority down and stops them from the lowest up.
#pragma once

#include "libs/KoraCore/interfaces/engine.h"

class mzComServerStateEventC {
public:
    explicit mzComServerStateEventC(int32_t priority);
    mzComServerStateEventC(const mzComServerStateEventC& other) : mzComServerStateEventC(other.priority_) {}
    mzComServerStateEventC& operator=(const mzComServerStateEventC& other);
    virtual ~mzComServerStateEventC();

    // Both run without the list's lock and may create or destroy listeners.
    virtual mzResult serverInit() { return mzOk; }
    virtual mzResult serverDone() { return mzOk; }

protected:
    // For the end of a constructor that may run while the server does.
    void notifyStartedIfRunning();

private:
    friend class listenerListC;

    // They change as other listeners come and go, also in one that is declared const.
    mutable mzComServerStateEventC* next_ = nullptr;
    mutable mzComServerStateEventC* prev_ = nullptr;
    int32_t priority_;
};

// The record that the engine gets when the module attaches.
mzComServerStateS& moduleServerState();

void startListeners(mzComServerStateS& record);
void stopListeners(mzComServerStateS& record);
void moduleServerStart();
void moduleServerStop();
