#include "libs/KoraCore/loader/engine/tokenLock.h"

#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/loader/engine/engine.h"

uint32_t mzReadWriteLockC::writeLock(uint32_t token) { return acquire(writers_, readers_, token); }
uint32_t mzReadWriteLockC::readLock(uint32_t token) { return acquire(readers_, writers_, token); }

uint32_t mzReadWriteLockC::acquire(std::set<uint32_t>& wanted, const std::set<uint32_t>& other, uint32_t token) {
    for (;;) {
        mzMutexLockGuardC guard(mutex_);
        if (wanted.contains(token)) return token;
        if (writers_.empty() && other.empty()) return *wanted.insert(++lastToken_).first;
        if (wanted.empty() && other.size() == 1 && other.contains(token)) return *wanted.insert(token).first;
        guard.unlock();
        if (engineProcessEvents(1) != mzOk) sleepMilliseconds(1);
    }
}

void mzReadWriteLockC::unlock(uint32_t token) {
    const mzMutexLockGuardC guard(mutex_);
    writers_.erase(token);
    readers_.erase(token);
}
