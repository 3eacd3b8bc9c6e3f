// A reader/writer lock whose holders are named by tokens, so that a sole reader may upgrade and a writer may read.
// A holder that has to wait lets the engine run pending work.
#pragma once

#include "libs/KoraCadSystem/locks.h"

#include <set>

class mzReadWriteLockC {
public:
    // Both take the holder's token, 0 at first, and return the one it holds the lock under.
    uint32_t writeLock(uint32_t token);
    uint32_t readLock(uint32_t token);
    void unlock(uint32_t token);

private:
    uint32_t acquire(std::set<uint32_t>& wanted, const std::set<uint32_t>& other, uint32_t token);

    mzRecursiveMutexC mutex_;
    uint32_t lastToken_ = 0;
    std::set<uint32_t> readers_;
    std::set<uint32_t> writers_;
};

class mzReadWriteLockerC {
public:
    explicit mzReadWriteLockerC(mzReadWriteLockC& lock) : lock_(lock) {}

    uint32_t lockWrite() { return token_ = lock_.writeLock(token_); }
    uint32_t lockRead() { return token_ = lock_.readLock(token_); }
    void unlock() { lock_.unlock(token_); }

private:
    mzReadWriteLockC& lock_;
    uint32_t token_ = 0;
};
