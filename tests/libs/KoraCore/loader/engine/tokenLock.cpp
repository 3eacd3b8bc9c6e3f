#include "libs/KoraCore/loader/engine/tokenLock.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

class tokenLock : public standInTestC {
protected:
    mzReadWriteLockC lock;
    mzReadWriteLockerC first{lock}, second{lock};
};

} // namespace

TEST_F(tokenLock, aSoleHolderMayReadAndWriteUnderOneToken) {
    EXPECT_EQ(first.lockWrite(), 1u);
    EXPECT_EQ(first.lockWrite(), 1u);
    EXPECT_EQ(first.lockRead(), 1u);
    first.unlock();

    EXPECT_EQ(second.lockRead(), 2u);
    EXPECT_EQ(second.lockRead(), 2u);
    EXPECT_EQ(first.lockRead(), 3u);
    first.unlock();
    EXPECT_EQ(second.lockWrite(), 2u);
}

TEST_F(tokenLock, aBlockedHolderWaitsInTheEngine) {
    constexpr auto read = &mzReadWriteLockerC::lockRead, write = &mzReadWriteLockerC::lockWrite;
    const struct {
        uint32_t (mzReadWriteLockerC::*held)(), (mzReadWriteLockerC::*wanted)();
        bool upgrading;
    } cases[] = {{write, read, false}, {write, write, false}, {read, write, false}, {read, write, true}};
    play("sleep");
    for (const auto& each : cases) {
        (first.*each.held)();
        if (each.upgrading) second.lockRead();
        std::atomic<bool> acquired = false;
        std::jthread waiter([&] { acquired = (second.*each.wanted)() != 0; });
        bool waited = false;
        EXPECT_TRUE(eventually([&] { return waited = waited || !takeJournal("wait 1").empty(); }));
        EXPECT_FALSE(acquired);
        first.unlock();
        waiter.join();
        second.unlock();
        takeJournal();
    }
}

TEST_F(tokenLock, keepsWritersApartWithAndWithoutTheEngine) {
    int total = 0;
    for (const mzResult fault : {mzOk, mzFailed}) {
        play("query mzIComEngine", fault);
        concurrently(4, [&] {
            mzReadWriteLockerC holder(lock);
            for (int i = 0; i < 50; ++i) {
                holder.lockWrite();
                const int seen = ++total;
                holder.unlock();
                holder.lockRead();
                EXPECT_GE(total, seen);
                holder.unlock();
            }
        });
    }
    EXPECT_EQ(total, 400);
}
