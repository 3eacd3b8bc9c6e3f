#include "libs/KoraCore/loader/values/trace.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

using logging = standInTestC;
using trace = standInTestC;

TEST_F(logging, buildsTheTextOnlyWhenTheChannelLetsItThrough) {
    int built = 0;
    for (const int32_t level : {5000, 5001}) {
        logFrom(level);
        KORA_LOG(logTrace, mzComStringC::number(++built));
    }
    EXPECT_EQ(built, 1);
    EXPECT_THAT(logged(), ElementsAre("5000 1"));
}

TEST_F(logging, aChannelIsResolvedOnFirstUseAndReleasedOnlyOnceItWas) {
    logChannelS channel{.name = "test"};
    logFrom(logInfo);
    logChannelRelease(channel);
    {
        const logChannelOwnerS owner{channel};
        KORA_LOG_TO(channel, logError, "first");
        EXPECT_EQ(channel.level, logInfo);
    }
    logChannelRelease(channel);
    EXPECT_THAT(takeJournal(), ElementsAre("log 40000 first", "unregister channel test"));
}

TEST_F(trace, aFrameWritesWhatTheLevelAllowsAtEitherEnd) {
    const struct {
        int32_t opening, closing;
        std::vector<std::string> lines;
    } cases[] = {
        {logTrace, logTrace, {"10000 Enter Frame name", "10000 Leave Frame name"}},
        {logInfo, logInfo, {"10000 Enter Frame name", "10000 Leave Frame name"}},
        {logInfo + 1, logInfo + 1, {}},
        {logError, logInfo, {"10000 Leave Frame"}},
        {logInfo, logError, {"10000 Enter Frame name"}},
    };
    for (const auto& [opening, closing, lines] : cases) {
        {
            logFrom(opening);
            const traceFrameC frame("name", logInfo);
            logFrom(closing);
        }
        EXPECT_EQ(logged(), lines);
    }
}

TEST_F(trace, anOperationRunsOnceInAFrameOfItsOwn) {
    int runs = 0;
    const auto inner = [&]() -> int& { return traced("inner(a, b)", [&]() -> int& { return ++runs; }); };
    logFrom(logTrace);
    traced("outer()", [&] { EXPECT_EQ(&inner(), &runs); });
    EXPECT_THAT(logged(), ElementsAre("5000 Enter Frame outer()", "5000 Enter Frame inner(a, b)",
                                      "5000 Leave Frame inner(a, b)", "5000 Leave Frame outer()"));
    logFrom(logTrace + 1);
    EXPECT_EQ(inner(), 2);
    EXPECT_THAT(logged(), IsEmpty());
}

TEST_F(trace, anExceptionPassesAndIsLoggedOnlyInATracedRun) {
    const auto failing = [] { traced("fail()", [] { throw std::range_error(""); }); };
    logFrom(logTrace);
    EXPECT_THROW(failing(), std::range_error);
    EXPECT_THAT(logged(),
                ElementsAre("5000 Enter Frame fail()", "5000 Leave Frame fail()", "40000 Exception in fail()"));
    logFrom(logInfo);
    EXPECT_THROW(failing(), std::range_error);
    EXPECT_THAT(logged(), IsEmpty());
}

TEST_F(trace, aCallIsLoggedWithItsResult) {
    for (const int32_t level : {logTrace, logTrace + 1}) {
        logFrom(level);
        traceCall(false, "f(x)", logTrace);
        traceCall(true, "f(x)", logTrace);
        EXPECT_EQ(traceCallResult("y", "f(x)", logTrace), "y");
    }
    EXPECT_THAT(logged(), ElementsAre("5000 Enter Call f(x)", "5000 Leave Call f(x)", "5000 Leave Call f(x) -> y"));
}

TEST(loggingDeathTest, goesNowhereWithoutALogService) {
    useFreshProcess();
    const auto run = [] {
        play("getLogService");
        logFrom(logTrace);
        const outcomeS outcome = traced("get()", [] { return call(make<holderC>(7), ""); });
        const bool silent = currentLogLevel() == logChannelS::unresolved && logged().empty();
        std::exit(silent && queryAs<mzILogService>(logService()) ? variantToInt(outcome.value) : 1);
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(7), "");
}
