#include "libs/KoraCadSystem/threads.h"

#include "libs/KoraCadSystem/atomics.h"
#include "tests/libs/platform/fixtures.h"

#include <thread>

TEST(atomics, giveTheNewValueAndExchangeOnlyWhatWasExpected) {
    uint32_t word = 5;
    EXPECT_EQ(atomicAdd32(&word, -1), 4u);
    EXPECT_FALSE(atomicCompareExchange32(&word, 5, 9));
    EXPECT_TRUE(atomicCompareExchange32(&word, 4, 9));
    EXPECT_EQ(word, 9u);

    int64_t wide = INT32_MAX;
    EXPECT_EQ(atomicAdd64(&wide, 1ll << 32), 0x17FFFFFFF);
    EXPECT_FALSE(atomicCompareExchange64(&wide, INT32_MAX, 0));
    EXPECT_TRUE(atomicCompareExchange64(&wide, 0x17FFFFFFF, -1));
    EXPECT_EQ(wide, -1);
}

TEST(identities, tellTheLivingFromTheDead) {
    const auto own = mzThreadIdC::currentThreadId();
    mzThreadIdC other;
    EXPECT_FALSE(other.isThreadAlive());
    std::thread([&] {
        other = mzThreadIdC::currentThreadId();
        EXPECT_TRUE(own.isThreadAlive() && other.isThreadAlive());
        EXPECT_TRUE(other.isCurrent() && !own.isCurrent());
    }).join();
    EXPECT_TRUE(eventually([&] { return !other.isThreadAlive(); }));

    EXPECT_TRUE(mzProcessIdC().isProcessAlive());
    for (const uint32_t id : {0u, 0x7FFFFFF0u, 0xFFFFFFFFu}) EXPECT_FALSE(mzProcessIdC(id).isProcessAlive()) << id;
}

TEST(threadObject, doesNothingWithoutAHandle) {
    mzThreadC thread;
    EXPECT_FALSE(thread.hasHandle() || thread.isRunning() || thread.isCurrentThread());
    EXPECT_FALSE(thread.join() || thread.terminate() || mzThreadC(thread).hasHandle());
}

TEST(threadObject, runsOneThreadAtATimeAndGivesItsExitCode) {
    const auto waitForWord = [](void* word) -> int64_t {
        eventually([&] { return static_cast<std::atomic<bool>*>(word)->load(); });
        return (1ll << 32) + getCurrentThreadId();
    };
    std::atomic<bool> go = false;
    mzThreadC thread;
    ASSERT_TRUE(thread.start(waitForWord, &go));
    EXPECT_FALSE(thread.start(waitForWord, &go));
    EXPECT_TRUE(thread.isRunning() && !thread.isCurrentThread());

    mzThreadC copy(thread);
    go = true;
    uint32_t exitCode = 0;
    EXPECT_TRUE(thread.join(&exitCode));
    EXPECT_EQ(exitCode, thread.id());
    EXPECT_TRUE(copy == thread && copy.hasHandle() && !copy.isRunning() && !thread.hasHandle());

    // The code by which Windows says "still active".
    ASSERT_TRUE(thread.start([](void*) -> int64_t { mzThreadC::exitCurrentThread(259); }, nullptr));
    EXPECT_TRUE(eventually([&] { return !thread.isRunning(); }));
    EXPECT_TRUE(thread.join(&exitCode));
    EXPECT_EQ(exitCode, 259u);
}

TEST(threadObject, followsAThreadThatItDidNotStart) {
    std::optional<mzThreadC> thread;
    std::thread([&] { EXPECT_TRUE(thread.emplace(mzThreadC::current()).isCurrentThread()); }).join();
    EXPECT_TRUE(thread->join());
}
