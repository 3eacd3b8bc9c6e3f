/*
 * Exercises thread-local slots and the typed holder on top of them, including the cases where
 * threads, holders and the manager end in an awkward order. trackedS counts its living objects
 * over all threads, so alive shows whether a value was destroyed or left behind. Values are made
 * at the first call of value in a thread, and a cleared one starts again from its default.
 */
#include "libs/KoraCadSystem/threadLocal.h"

#include "libs/KoraCadSystem/atExit.h"
#include "libs/KoraCadSystem/threads.h"
#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/libs/platform/fixtures.h"

#include <functional>

namespace {

struct trackedS {
    static inline std::atomic<int> alive = 0;
    trackedS() { ++alive; }
    ~trackedS() { --alive; }
    int number = 0;
};

using trackedHolder = mzThreadLocalStorageMgrT<trackedS>;

// Its constructor and destructor use slots that the thread has no cell for yet.
struct demandingS {
    demandingS() { useNewSlots(); }
    ~demandingS() { useNewSlots(); }
    static void useNewSlots() {
        // Two hundred new slots force the thread's table to grow in the middle of making or
        // destroying the outer value. The holders free their slots when the loop ends.
        for (auto& holder : std::vector<trackedHolder>(200)) holder.value();
    }
    trackedS tracked;
};

} // namespace

TEST(threadLocal, reusesTheSlotFreedLastAndGivesItEmpty) {
    const threadLocalCleanup count = [](void* counter) { ++*static_cast<int*>(counter); };
    const int32_t first = allocThreadLocalSlot(count), second = allocThreadLocalSlot(count);
    int cleaned = 0;
    *threadLocalSlotValue(second) = &cleaned;
    // This slot holds null, and its clean-up function is not called; it would otherwise write
    // through the null.
    freeThreadLocalSlot(first);
    freeThreadLocalSlot(second);
    EXPECT_EQ(cleaned, 1);

    // The slot freed last comes back first, and the old pointer to cleaned must be gone.
    for (const int32_t expected : {second, first}) {
        EXPECT_EQ(allocThreadLocalSlot(count), expected);
        EXPECT_EQ(*threadLocalSlotValue(expected), nullptr);
    }
    freeThreadLocalSlot(first);
    freeThreadLocalSlot(second);
}

TEST(threadLocal, isClearedInEveryThreadWhichThenStartsAnew) {
    trackedHolder holder;
    mzThreadLocalStorageMgrT<int> bystander;
    holder.value().number = bystander.value() = 1;
    std::thread([&] {
        EXPECT_EQ(holder.value().number, 0);
        // Destroys the main thread's value as well as this thread's, hence zero alive.
        holder.clear();
        EXPECT_EQ(trackedS::alive, 0);
    }).join();
    EXPECT_EQ(holder.value().number, 0);
    EXPECT_EQ(bystander.value(), 1);

    std::thread(clearAllThreadLocalSlots).join();
    EXPECT_EQ(trackedS::alive, 0);
    EXPECT_EQ(bystander.value(), 0);
}

TEST(threadLocal, threadExitDestroysOnlyTheCallersValues) {
    trackedHolder holder;
    holder.value();
    std::thread([&] {
        // The thread has no value yet, and the call must cope with that.
        threadLocalThreadExit();
        holder.value().number = 1;
        threadLocalThreadExit();
        // The one left belongs to the main thread.
        EXPECT_EQ(trackedS::alive, 1);
        EXPECT_EQ(holder.value().number, 0);
    }).join();
}

// Windows hands the id of an ended thread to the next one, which must neither inherit nor lose what was left.
TEST(threadLocal, newThreadDestroysWhatEndedOnesLeft) {
    trackedHolder holder;
    holder.value();
    for (int i = 0; i < 20; ++i) {
        mzThreadIdC id;
        std::thread([&] {
            id = mzThreadIdC::currentThreadId();
            EXPECT_EQ(holder.value().number++, 0);
            // The main thread's value and this one. What the previous round left must be gone by
            // now.
            EXPECT_EQ(trackedS::alive, 2);
        }).join();
        // The next round can clear up only after a thread that is known to have ended.
        ASSERT_TRUE(eventually([&] { return !id.isThreadAlive(); }));
    }
}

TEST(threadLocal, valuesMayUseSlotsWhileTheyAreMadeAndDestroyed) {
    mzThreadLocalStorageMgrT<demandingS> holder;
    holder.value().tracked.number = 7;
    EXPECT_EQ(holder.value().tracked.number, 7);
    holder.clear();
    EXPECT_EQ(trackedS::alive, 0);
}

TEST(threadLocal, holderOutlivesTheManagersTeardown) {
    mzThreadLocalStorageMgrT<demandingS> old;
    old.value();
    runAtExitList();
    EXPECT_EQ(trackedS::alive, 0);

    // Some of these may get the slot number that old had before the teardown. The old holder must
    // notice that the number is no longer its own, or it would take an 'x' for its object.
    std::vector<mzThreadLocalStorageMgrT<char>> younger(300);
    for (auto& holder : younger) holder.value() = 'x';
    EXPECT_EQ(old.value().tracked.number, 0);
    EXPECT_EQ(trackedS::alive, 1);
}

TEST(threadLocal, teardownEndsValuesThatDestructorsMake) {
    struct linkS {
        ~linkS() { next(); }
        std::function<void()> next = [] {};
    };
    trackedHolder last;
    mzThreadLocalStorageMgrT<linkS> first, second;
    // Destroying the first value makes the second, whose destruction makes the last. The teardown
    // has to repeat until nothing new appears.
    first.value().next = [&] { second.value().next = [&] { last.value(); }; };
    runAtExitList();
    EXPECT_EQ(trackedS::alive, 0);
}

TEST(threadLocal, standsThreadsAndSlotsThatComeAndGo) {
    {
        trackedHolder shared;
        concurrently(4, [&] {
            for (int i = 0; i < 25; ++i) {
                std::thread([&] {
                    trackedHolder own;
                    // Both are fresh in each new thread, whatever a thread before it left in the
                    // same slots, so the sum is 0.
                    EXPECT_EQ(own.value().number++ + shared.value().number++, 0);
                }).join();
            }
        });
    }
    // Counted after the block, when the shared holder has taken the values of the ended threads
    // with it.
    EXPECT_EQ(trackedS::alive, 0);
}
