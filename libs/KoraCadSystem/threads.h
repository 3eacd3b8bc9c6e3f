// The identities of threads and processes, the test whether one of them still runs, and a handle to a thread.
// None of these objects is meant to be shared between threads.
#pragma once

#include "libs/platform/platform.h"

#include <cstdint>

inline void sleepMilliseconds(uint32_t milliseconds) { platform::sleep(milliseconds); }
inline uint32_t getCurrentThreadId() { return platform::threadId(); }

class mzProcessIdC {
public:
    explicit mzProcessIdC(uint32_t id = currentProcessId()) : id_(id) {}
    static uint32_t currentProcessId() { return platform::processId(); }

    uint32_t id() const { return id_; }
    bool isProcessAlive() const { return platform::isProcessAlive(id_); }

private:
    uint32_t id_;
};

class mzThreadIdC {
public:
    // 0 is no thread.
    constexpr explicit mzThreadIdC(uint32_t id = 0) : id_(id) {}
    static mzThreadIdC currentThreadId() { return mzThreadIdC(getCurrentThreadId()); }

    uint32_t id() const { return id_; }
    bool isThreadAlive() const { return platform::isThreadAlive(id_); }
    bool isCurrent() const { return id_ == getCurrentThreadId(); }

private:
    uint32_t id_;
};

// Closing or destroying the object leaves the thread running.
class mzThreadC {
public:
    mzThreadC() = default;
    // Takes the handle over.
    mzThreadC(uint32_t id, platform::threadHandle handle) : handle_(handle), id_(id) {}
    mzThreadC(const mzThreadC& other);
    mzThreadC& operator=(const mzThreadC&) = delete;
    ~mzThreadC() { close(); }

    static mzThreadC current() { return {getCurrentThreadId(), platform::currentThread()}; }
    [[noreturn]] static void exitCurrentThread(uint32_t exitCode) { platform::exitThread(exitCode); }

    // False when a handle is held already or the system made no thread.
    bool start(platform::threadFunction function, void* argument);
    // Waits for the thread's end and closes the handle; the id stays.
    bool join(uint32_t* exitCode = nullptr);
    bool terminate();
    void close();

    uint32_t id() const { return id_; }
    bool hasHandle() const { return handle_ != nullptr; }
    bool isRunning() const { return handle_ && platform::isThreadRunning(handle_); }
    bool isCurrentThread() const { return isRunning() && id_ == getCurrentThreadId(); }
    bool operator==(const mzThreadC& other) const { return id_ == other.id_; }

private:
    platform::threadHandle handle_ = nullptr;
    uint32_t id_ = 0;
};
