/*
 * Tests the at-exit list and the singletons that enter their own teardown in it. The atExit
 * fixture sets aside the entries that were there before, so that a run of the list reaches just
 * those of the test, and puts them back afterwards. Order is read from the letters in ran, and
 * lifetimes from the counters of countedS.
 */
#include "libs/KoraCadSystem/singleton.h"

#include "libs/KoraCadSystem/atExit.h"
#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/libs/platform/fixtures.h"

namespace {

// The -7 is the at-exit priority of its teardown, between the -6 and -8 used below.
struct countedS : singletonT<countedS, -7> {
    static constexpr const char* typeName = "struct countedS";
    static inline int made = 0, destroyed = 0;
    static inline bool refuses = false;

    countedS() {
        if (refuses) throw std::runtime_error("refused");
        // Keeps the constructor busy long enough for the other callers to arrive while the object
        // is half made.
        platform::sleep(5);
        number = ++made;
    }
    ~countedS() { ++destroyed; }

    int number;
};

std::string ran;

template<char Name>
void note() {
    ran += Name;
}

// Each test has the at-exit list to itself.
class atExit : public testing::Test {
    void SetUp() override {
        countedS::made = countedS::destroyed = 0;
        ran.clear();
    }
    void TearDown() override {
        // First runs what the test has left, so that no counted object survives into the next one,
        // and then restores the others.
        runAtExitList();
        putBackAtExitList(others_);
    }

    const mzAtExitListC others_ = takeAtExitList();
};

using singleton = atExit;

} // namespace

// Higher priorities run first, and equal ones in the order of registration. The throwing entry
// sits between b and c and must not stop the rest. The second run adds nothing because the first
// emptied the list.
TEST_F(atExit, runsByPriorityThenByRegistrationAndPastAnException) {
    registerAtExit(note<'b'>, 0);
    registerAtExit(note<'e'>, INT32_MIN);
    registerAtExit([] { throw 1; }, 0);
    registerAtExit(note<'d'>, -30000);
    registerAtExit(note<'a'>, 1000);
    registerAtExit(note<'c'>, 0);
    runAtExitList();
    runAtExitList();
    EXPECT_EQ(ran, "abcde");
}

TEST_F(atExit, leavesOutWhatIsRegisteredDuringTheRun) {
    // By its priority x would still be due after the running entry, yet this run does not take it
    // up.
    registerAtExit([] { registerAtExit(note<'x'>, -1); }, 0);
    runAtExitList();
    EXPECT_EQ(ran, "");
}

TEST_F(atExit, keepsWhatIsRegisteredWhileTheListIsTaken) {
    registerAtExit(note<'a'>, 0);
    const mzAtExitListC taken = takeAtExitList();
    registerAtExit(note<'b'>, 0);
    // The entries put back go before b, although b has the same priority and was in the list
    // first.
    putBackAtExitList(taken);
    runAtExitList();
    EXPECT_EQ(ran, "ab");
}

TEST_F(atExit, losesNoneOfSimultaneousRegistrations) {
    concurrently(4, [] {
        // The four threads use the same priorities, so they compete for the same places in the
        // list.
        for (int i = 0; i < 1000; ++i) registerAtExit(note<'x'>, i);
    });
    runAtExitList();
    EXPECT_EQ(ran.size(), 4000u);
}

TEST(atExitDeathTest, isRunByTheRuntime) {
    useFreshProcess();
    const auto registerAndExit = [] {
        // The code 3 can come from this entry alone, since std::exit is given 0.
        registerAtExit([] { std::_Exit(3); }, 0);
        std::exit(0);
    };
    EXPECT_EXIT(registerAndExit(), testing::ExitedWithCode(3), "");
}

TEST_F(singleton, isMadeOnceForSimultaneousCallers) {
    concurrently(4, [] { EXPECT_EQ(countedS::instance()->number, 1); });
    EXPECT_EQ(countedS::made, 1);
}

TEST_F(singleton, isTornDownAtItsPriorityAndComesBack) {
    // There is no object yet, and the check at -6 shows that nothing was destroyed.
    countedS::teardown();
    // Registered before the singleton, so its later turn is owed to the priority.
    registerAtExit([] { EXPECT_EQ(countedS::destroyed, 1); }, -8);
    countedS::instance();
    registerAtExit([] { EXPECT_EQ(countedS::destroyed, 0); }, -6);
    runAtExitList();

    // The new object enters its teardown again, which is why the next run destroys it too.
    EXPECT_EQ(countedS::instance()->number, 2);
    runAtExitList();
    EXPECT_EQ(countedS::destroyed, 2);
}

TEST_F(singleton, passesItsConstructorsExceptionOnAndTriesAgain) {
    countedS::refuses = true;
    EXPECT_THROW(countedS::instance(), std::runtime_error);
    // A failed construction must leave no teardown behind, for there is no object to destroy.
    EXPECT_TRUE(takeAtExitList().empty());
    countedS::refuses = false;
    EXPECT_EQ(countedS::instance()->number, 1);
}
