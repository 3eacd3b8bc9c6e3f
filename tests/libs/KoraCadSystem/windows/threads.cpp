#include "libs/KoraCadSystem/threads.h"

#include "tests/libs/platform/fixtures.h"

#include <atomic>

TEST(threadObject, terminatesWithExitCodeZero) {
    mzThreadC thread;
    // Caught in its own code, where it holds none of the system's locks.
    std::atomic<bool> started = false;
    const auto runForEver = [](void* flag) -> int64_t {
        for (;;) *static_cast<std::atomic<bool>*>(flag) = true;
    };
    ASSERT_TRUE(thread.start(runForEver, &started));
    ASSERT_TRUE(eventually([&] { return started.load(); }));
    EXPECT_TRUE(thread.terminate());
    uint32_t exitCode = 1;
    EXPECT_TRUE(thread.join(&exitCode));
    EXPECT_EQ(exitCode, 0u);
}
