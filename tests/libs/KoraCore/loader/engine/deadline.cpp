#include "libs/KoraCore/loader/engine/deadline.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

TEST(deadline, expiresAndCanBeStartedAgain) {
    mzComDeadlineC deadline(0);
    EXPECT_TRUE(deadline.isExpired());
    EXPECT_EQ(deadline.remainingMs(), 0);

    deadline.start(3'600'000);
    EXPECT_FALSE(deadline.isExpired());
    EXPECT_THAT(deadline.remainingMs(), testing::AllOf(testing::Gt(3'000'000), testing::Le(3'600'000)));

    deadline.start(5);
    EXPECT_TRUE(eventually([&] { return deadline.isExpired(); }));
}

TEST(deadline, thatNeverComesOrLiesBeyondTheClockDoesNotOverflow) {
    for (const uint64_t timeout : {mzComDeadlineC::never, uint64_t{INT64_MAX}, uint64_t{UINT64_MAX}})
        EXPECT_GT(mzComDeadlineC(timeout).remainingMs(), int64_t{mzComDeadlineC::never});
}
