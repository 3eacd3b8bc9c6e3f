/*
 * Drives mzThreadC through three endings that are particular to POSIX threads: a start that fails,
 * a cancellation, and an exit that has to unwind through catch-all handlers.
 */
#include "libs/KoraCadSystem/threads.h"

#include <gtest/gtest.h>

#include <memory>
#include <thread>

#include <pthread.h>

TEST(threadObject, startFailsWhenTheSystemMakesNoThread) {
    pthread_attr_t usual, impossible;
    pthread_getattr_default_np(&usual);
    pthread_attr_init(&impossible);
    // No address space has room for a stack of 2^60 bytes. As the process default it makes the
    // creation of the thread fail.
    pthread_attr_setstacksize(&impossible, std::size_t{1} << 60);
    pthread_setattr_default_np(&impossible);

    mzThreadC thread(7, nullptr);
    EXPECT_FALSE(thread.start([](void*) -> int64_t { return 0; }, nullptr));
    EXPECT_FALSE(thread.hasHandle());
    EXPECT_EQ(thread.id(), 0u);
    // Threads started later in this process would fail as well without this.
    pthread_setattr_default_np(&usual);
}

TEST(threadObject, terminatesWithExitCodeZero) {
    mzThreadC thread;
    // Not a sleep, out of which the sanitizers cannot follow a cancelled thread.
    const auto runForEver = [](void*) -> int64_t {
        for (;;) pthread_testcancel();
    };
    ASSERT_TRUE(thread.start(runForEver, nullptr));
    EXPECT_TRUE(thread.terminate());
    // Starts at 1 so that the expected zero must have been written by join.
    uint32_t exitCode = 1;
    EXPECT_TRUE(thread.join(&exitCode));
    EXPECT_EQ(exitCode, 0u);
}

TEST(threadObject, exitsThroughHandlersThatCatchEverything) {
    // The exit unwinds like an exception but cannot be swallowed: after each handler it goes on,
    // so "went on" is never noted, guard still adds "unwound" and the return of 0 is not reached.
    const auto exitBehindHandlers = [](void* steps) -> int64_t {
        const auto note = [](std::string* text) { *text += "unwound"; };
        const std::unique_ptr<std::string, decltype(note)> guard(static_cast<std::string*>(steps), note);
        try {
            try {
                mzThreadC::exitCurrentThread(7);
            } catch (...) {
                *guard += "inner ";
            }
            *guard += "went on ";
        } catch (...) {
            *guard += "outer ";
        }
        return 0;
    };
    std::string steps;
    mzThreadC thread;
    uint32_t exitCode = 0;
    ASSERT_TRUE(thread.start(exitBehindHandlers, &steps) && thread.join(&exitCode));
    EXPECT_EQ(exitCode, 7u);

    // The same must hold in a thread that mzThreadC did not start. The separator is appended
    // before the thread runs.
    std::thread(exitBehindHandlers, &(steps += ", ")).join();
    EXPECT_EQ(steps, "inner outer unwound, inner outer unwound");
}
