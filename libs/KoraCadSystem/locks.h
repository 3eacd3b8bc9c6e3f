// The module's locks and their guards. Both locks are free when they are all zeros and have nothing to destroy, so a
// `constinit` one works in any static initialiser and for as long as the process lives.
#pragma once

#include "libs/platform/platform.h"

#include <atomic>
#include <cstdint>

class mzRecursiveMutexC {
public:
    constexpr mzRecursiveMutexC() = default;

    void lock() {
        // Relaxed is enough: the only value that matters here is one that this very thread has stored.
        const uint32_t thread = platform::threadId();
        if (owner_.load(std::memory_order_relaxed) != thread) {
            lock_.lock();
            owner_.store(thread, std::memory_order_relaxed);
        }
        ++depth_;
    }

    // Does nothing when the mutex is free.
    void unlock() {
        if (depth_ == 0 || --depth_ > 0) return;
        owner_.store(0, std::memory_order_relaxed);
        lock_.unlock();
    }

private:
    platform::lockC lock_;
    std::atomic<uint32_t> owner_{0};
    uint32_t depth_ = 0;
};

// A reader/writer lock that waits by sleeping. Readers go first and may nest; a thread that holds the lock in any
// mode must not ask for it exclusively, nor a writer for it shared.
class mzSpinRWLockC {
public:
    constexpr mzSpinRWLockC() = default;

    void lock(bool shared) {
        while (!(shared ? tryLockShared() : tryLockExclusive())) platform::sleep(1);
    }

    void unlock(bool shared) { --(shared ? readers_ : writers_); }

private:
    bool tryLockShared() {
        ++readers_;
        if (writers_ <= 0) return true;
        --readers_;
        return false;
    }

    bool tryLockExclusive() {
        if (int32_t none = 0; !writers_.compare_exchange_strong(none, 1)) return false;
        if (readers_ <= 0) return true;
        --writers_;
        return false;
    }

    std::atomic<int32_t> readers_{0};
    std::atomic<int32_t> writers_{0};
};

// Holds a lock from its construction on, and at most once: the holder may leave it around a callback with `unlock`
// and `lock`. `Mode` is what the lock's own two operations take.
template<class Lock, auto... Mode>
class lockGuardT {
public:
    // A guard of no lock does nothing.
    explicit lockGuardT(Lock* guarded) : guarded_(guarded) { lock(); }
    explicit lockGuardT(Lock& guarded) : lockGuardT(&guarded) {}
    lockGuardT(const lockGuardT&) = delete;
    lockGuardT& operator=(const lockGuardT&) = delete;
    ~lockGuardT() { unlock(); }

    void lock() {
        if (!guarded_ || held_) return;
        guarded_->lock(Mode...);
        held_ = true;
    }

    void unlock() {
        if (!held_) return;
        held_ = false;
        guarded_->unlock(Mode...);
    }

private:
    Lock* guarded_;
    bool held_ = false;
};

using mzMutexLockGuardC = lockGuardT<mzRecursiveMutexC>;
using mzLockGuardC = lockGuardT<mzSpinRWLockC, false>;
using mzSharedLockGuardC = lockGuardT<mzSpinRWLockC, true>;
