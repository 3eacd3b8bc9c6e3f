/*
 * Observes the recursive mutex, the reader-writer spin lock and their guards from a second thread.
 * A visitorT starts a thread that takes a guard on the lock under test, and passes and waits tell
 * whether it got through. The counting tests instead let four threads change plain integers, which
 * come out right only if the lock excludes.
 */
#include "libs/KoraCadSystem/locks.h"

#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/libs/platform/fixtures.h"

static_assert(std::is_trivially_destructible_v<mzRecursiveMutexC> && std::is_trivially_destructible_v<mzSpinRWLockC>,
              "locks are used after the static destructors have run");

namespace {

// Another thread that passes through a guard of its own.
template<class Guard>
class visitorT {
public:
    explicit visitorT(auto& lock)
        : thread_([this, &lock] {
              const Guard guard(lock);
              passed_ = true;
          }) {}

    bool passes() const {
        return eventually([&] { return passed_.load(); });
    }
    bool waits() const {
        // Gives the thread time to slip through a lock that should have stopped it.
        platform::sleep(20);
        return !passed_;
    }

private:
    // Declared before thread_, so it is initialised before the thread can set it and outlives the
    // join in the destructor of thread_.
    std::atomic<bool> passed_ = false;
    std::jthread thread_;
};

} // namespace

TEST(recursiveMutex, isHeldUntilItsLastUnlock) {
    static constinit mzRecursiveMutexC mutex;
    // An unlock without a lock must change nothing. Otherwise the two locks below would not need
    // exactly two unlocks.
    mutex.unlock();
    mutex.lock();
    mutex.lock();
    const visitorT<mzMutexLockGuardC> visitor(mutex);
    mutex.unlock();
    EXPECT_TRUE(visitor.waits());
    mutex.unlock();
    EXPECT_TRUE(visitor.passes());
}

TEST(recursiveMutex, excludesFromItsFirstUseOn) {
    mzRecursiveMutexC mutex;
    int count = 0;
    concurrently(4, [&] {
        for (int i = 0; i < 5000; ++i) {
            // The second guard locks what its own thread already holds, which would block for good
            // if the mutex were not recursive.
            const mzMutexLockGuardC outer(mutex), inner(mutex);
            ++count;
        }
    });
    EXPECT_EQ(count, 20000);
}

TEST(guards, holdAtMostOnceAndLeaveOnlyWhatTheyHold) {
    mzRecursiveMutexC mutex;
    mzMutexLockGuardC outer(mutex);
    const visitorT<mzMutexLockGuardC> visitor(mutex);
    // The temporary's destructor must not unlock again, since that would take away the hold of
    // outer.
    mzMutexLockGuardC(mutex).unlock();
    {
        // However often it is called, the guard holds once, so its destructor gives back one lock
        // and outer still keeps the visitor out.
        mzMutexLockGuardC again(mutex);
        again.unlock();
        again.unlock();
        again.lock();
        again.lock();
    }
    EXPECT_TRUE(visitor.waits());
    outer.unlock();
    EXPECT_TRUE(visitor.passes());

    mzLockGuardC ofNothing(nullptr);
    ofNothing.unlock();
    ofNothing.lock();
}

TEST(spinLock, letsReadersInPastAWaitingWriter) {
    mzSpinRWLockC lock;
    mzSharedLockGuardC reader(&lock);
    const visitorT<mzLockGuardC> writer(lock);
    EXPECT_TRUE(writer.waits());
    // The temporary's thread is joined at the end of this statement, so its shared hold is gone
    // before the writer's turn is checked.
    EXPECT_TRUE(visitorT<mzSharedLockGuardC>(lock).passes());
    reader.unlock();
    EXPECT_TRUE(writer.passes());
}

TEST(spinLock, keepsEverybodyFromAWriter) {
    mzSpinRWLockC lock;
    int first = 0, second = 0;
    concurrently(4, [&] {
        for (int i = 0; i < 500; ++i) {
            mzLockGuardC writer(&lock);
            ++first;
            // Invites the other threads in while the two counters differ, which a reader would
            // notice if it got past the writer.
            std::this_thread::yield();
            ++second;
            writer.unlock();
            const mzSharedLockGuardC reader(&lock);
            ASSERT_EQ(first, second);
        }
    });
    EXPECT_EQ(first, 2000);
}
