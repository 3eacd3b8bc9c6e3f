#include "libs/KoraCadComm/apiPtr.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"
#include "tests/libs/KoraCadComm/host.h"

using binding = cadCommTestC;

TEST_F(binding, handsTheApplicationOverAndConnectsItsSignals) {
    EXPECT_TRUE(bind());
    EXPECT_THAT(hostCalls(), ElementsAre("applicationDispatch()", "setApplication(object, 0)", "applicationDispatch()",
                                         "connectsignal(commandLineInitialized(), object, OncommandLineInitialized)",
                                         "connectsignal(guiInitialized(), object, OnGuiInitialized)",
                                         "connectsignal(scriptingInitialized(), object, OnScriptingInitialized)",
                                         "connectsignal(applicationInitialized(), object, OnApplicationInitialized)",
                                         "connectsignal(applicationTerminated(), object, OnApplicationTerminated)",
                                         "info(DemoCAD, Demo CAD 7, kora, ifaces, DemoCAD)", "start(0)"));
    EXPECT_THAT(application->signals, ElementsAre("commandLine", "gui", "scripting", "application"));
    EXPECT_EQ(getApplicationName(), "DemoCAD");
}

TEST_F(binding, startsWithoutAnApplicationObject) {
    EXPECT_TRUE(setUserApplication({}, u"Ж", "text"));
    EXPECT_THAT(hostCalls(), ElementsAre("applicationDispatch()", "info(Ж, text, kora, ifaces, Ж)", "start(0)"));
    EXPECT_EQ(getApplicationName(), u"Ж");
    EXPECT_TRUE(getFrameworkDispatch());
}

TEST_F(binding, aFailedStepEndsItAndUndoesNothing) {
    const struct {
        const char* fault;
        size_t calls;
        const char* name;
    } cases[] = {
        {"appFramework", 0, ""},   {"framework applicationDispatch", 1, ""}, {"framework setApplication", 2, ""},
        {"framework info", 9, ""}, {"framework start", 10, "DemoCAD"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.fault);
        begin();
        play(each.fault);
        EXPECT_FALSE(bind());
        EXPECT_EQ(hostCalls().size(), each.calls);
        play(each.fault, mzOk);
        EXPECT_EQ(getApplicationName(), each.name);
        EXPECT_EQ(getUserApplication().object(), dispatch);
        EXPECT_FALSE(getFrameworkDispatch());
    }
}

TEST_F(binding, aSignalThatCannotBeConnectedIsShownAndPassedOver) {
    play("call connectsignal guiInitialized()");
    EXPECT_TRUE(bind());
    EXPECT_THAT(complaints().shown, ElementsAre(played("connectsignal")));
    EXPECT_THAT(application->signals, ElementsAre("commandLine", "scripting", "application"));
}

TEST_F(binding, loadEnvironmentOnlySendsTheInfo) {
    EXPECT_TRUE(loadEnvironment(dispatch, "Batch", "text"));
    EXPECT_THAT(hostCalls(), ElementsAre("info(Batch, text, kora, ifaces, Batch)"));
    EXPECT_EQ(getUserApplication().object(), dispatch);
    EXPECT_FALSE(getFrameworkDispatch());

    for (const char* fault : {"appFramework", "framework info"}) {
        begin();
        play(fault);
        EXPECT_FALSE(loadEnvironment(dispatch, "Other", "text")) << fault;
        EXPECT_EQ(getApplicationName(), "Other");
    }
}

TEST_F(binding, theServersStopReleasesWhatIsHeldButKeepsTheName) {
    ASSERT_TRUE(bind());
    const mzComApiPtrT<mzIDispatchC> held(getUserApplication());
    mzComApiPtrT<mzIDispatchC> copied(held), assigned;
    assigned = held;
    EXPECT_TRUE(held && copied && assigned);
    restartServer();
    EXPECT_FALSE(held || copied || assigned || getUserApplication());
    EXPECT_EQ(getApplicationName(), "DemoCAD");
}

TEST_F(binding, loopsAndConnectionCountNeedABoundApplication) {
    int32_t count = -1;
    EXPECT_EQ(application->serviceLoop(), mzFailed);
    EXPECT_EQ(application->eventLoop(), mzFailed);
    EXPECT_EQ(application->getExternalConnectionCount(count), mzFailed);
    EXPECT_EQ(count, -1);
    EXPECT_THAT(hostCalls(), IsEmpty());

    ASSERT_TRUE(bind());
    getFrameworkDispatch().setProperty("externalConnectionCount", 3);
    takeJournal();
    play("call EventLoop");
    EXPECT_EQ(application->serviceLoop(), mzOk);
    EXPECT_EQ(application->eventLoop(), mzOk);
    EXPECT_THAT(hostCalls(),
                ElementsAre("applicationDispatch()", "ServiceLoop()", "applicationDispatch()", "EventLoop()"));
    EXPECT_EQ(application->getExternalConnectionCount(count), mzOk);
    EXPECT_EQ(count, 3);

    play("call externalConnectionCount");
    EXPECT_EQ(application->getExternalConnectionCount(count), mzOk);
    EXPECT_EQ(count, 0);
}

TEST_F(binding, quitIsSentToAServiceFramework) {
    const struct {
        const char* fault;
        bool result;
        lines calls;
    } cases[] = {
        {"none", true, {"quit()"}},
        {"framework quit", false, {"quit()"}},
        {"query mzIComServiceFramework", true, {}},
        {"appFramework", false, {}},
    };
    for (const auto& each : cases) {
        begin();
        play(each.fault);
        EXPECT_EQ(KoraCadCommServiceQuit(), each.result) << each.fault;
        EXPECT_EQ(hostCalls(), each.calls) << each.fault;
    }
}

TEST_F(binding, theProxyIsRegisteredButNotCreatableAndShowsNoMessages) {
    EXPECT_TRUE(proxyFactoryC::instance()->hasClass("cadApplicationProxyC"));
    EXPECT_FALSE(proxyFactoryC::instance()->isCreatable("cadApplicationProxyC"));

    const mzComPtrT<mzIComAppMessageIface> messages = dispatch;
    ASSERT_TRUE(messages);
    EXPECT_EQ(messages->text("hello"), mzFailed);
    EXPECT_EQ(mzComPtrT<mzIDispatch>(messages), dispatch);
}
