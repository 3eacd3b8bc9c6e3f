/*
 * Checks starting and stopping the layer, which counts its inits and terms. The first init starts
 * the engine and the matching last term stops it, while a term also hands the bound application
 * back. Tests must pair the two calls, because that count is not part of what begin() visibly
 * resets.
 */
#include "libs/KoraCadComm/lifeCycle.h"

#include "libs/KoraCadSystem/modules.h"
#include "tests/libs/KoraCadComm/host.h"

using lifeCycle = cadCommTestC;

TEST_F(lifeCycle, onlyTheFirstInitStartsTheEngineAndOnlyTheLastTermStopsIt) {
    EXPECT_TRUE(KoraCadCommInit(1));
    EXPECT_THAT(takeJournal(), ElementsAre("init 1", "marshaller switch 1"));
    // False here means that the engine was already running, not that anything failed.
    EXPECT_FALSE(KoraCadCommInit(1));
    EXPECT_THAT(takeJournal(), IsEmpty());

    EXPECT_FALSE(KoraCadCommTerm());
    // The application is already handed back by a term that leaves the engine running.
    EXPECT_THAT(takeJournal(), ElementsAre("host setApplication(nothing, 128)"));
    EXPECT_TRUE(KoraCadCommTerm());
    EXPECT_THAT(takeJournal(), testing::IsSupersetOf({"detach", "uninit"}));
}

TEST_F(lifeCycle, aRefusedStartLeavesTheMarshallerAlone) {
    play("init");
    EXPECT_FALSE(KoraCadCommInit(3));
    EXPECT_THAT(takeJournal(), ElementsAre("init 3"));
    KoraCadCommTerm();
}

TEST_F(lifeCycle, termHandsTheApplicationBack) {
    KoraCadCommInit(1);
    ASSERT_TRUE(bind());
    takeJournal();
    EXPECT_TRUE(KoraCadCommTerm());
    EXPECT_THAT(hostCalls(), ElementsAre("setApplication(object, 128)"));
    EXPECT_EQ(application->signals.back(), "terminated");
    EXPECT_EQ(application->serviceLoop(), mzFailed);
}

TEST_F(lifeCycle, termEndsTheBindingWithoutAFrameworkToo) {
    KoraCadCommInit(1);
    ASSERT_TRUE(bind());
    play("appFramework");
    EXPECT_TRUE(KoraCadCommTerm());
    // With the framework back, an empty answer below is due to the ended binding and not to the
    // missing framework.
    play("appFramework", mzOk);
    EXPECT_FALSE(getFrameworkDispatch());
}

TEST_F(lifeCycle, isTraced) {
    const std::string module = mzComStringC(thisModuleFileName()).toStdString();
    EXPECT_THAT(traceOf([] { KoraCadCommInit(1); }),
                ElementsAre("10000 Enter Frame KoraCadCommInit", "10000 Module:'" + module + "'",
                            "10000 Engine startup complete", "10000 Leave Frame KoraCadCommInit"));
    // Ends the init traced above, so the order of the two checks matters.
    EXPECT_THAT(traceOf(KoraCadCommTerm),
                ElementsAre("10000 KoraCadCommTerm", "5000 Checkpoint", "5000 Checkpoint", "10000 at shutdown",
                            "5000 Enter Frame KoraCadComm Server Done", "5000 Leave Frame KoraCadComm Server Done"));
}

TEST_F(lifeCycle, theEnvironmentCheckStopsAtTheFirstMissingService) {
    EXPECT_TRUE(KoraCadEnvironmentCheck());
    // The faults add up: in the second round both services are missing, yet only contextservice is
    // reported. It is therefore the one tested first.
    for (const std::string service : {"configservice", "contextservice"}) {
        play("lookup iface." + service);
        EXPECT_THAT(traceOf([] { EXPECT_FALSE(KoraCadEnvironmentCheck()); }),
                    ElementsAre("5000 Enter Frame check enviroment", "5000 " + service + " failed",
                                "5000 Leave Frame check enviroment"));
    }
}
