#include "libs/KoraCore/loader/engine/engine.h"

#include "libs/KoraCadSystem/atExit.h"
#include "libs/KoraCore/loader/engine/serverState.h"
#include "libs/KoraCore/loader/engine/systemCalls.h"
#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

using engine = standInTestC;

// Begins with the module detached and the server stopped.
class attachment : public standInTestC {
protected:
    attachment() {
        standIn().stopServer();
        mzComInit(0);
        mzComUninit();
        takeJournal();
    }
};

} // namespace

TEST_F(attachment, happensOnceHoweverManyThreadsAsk) {
    concurrently(4, [] {
        mzComPtrT<mzIComEngine> engine;
        EXPECT_EQ(getEngine(engine), mzOk);
        EXPECT_TRUE(engine);
    });
    EXPECT_THAT(takeJournal(), ElementsAre("attach"));
}

TEST_F(attachment, onlyTheFirstInitAndTheLastUninitReachTheEngine) {
    EXPECT_EQ(mzComInit(5), mzOk);
    EXPECT_EQ(mzComInit(6), mzFailed);
    EXPECT_EQ(mzComUninit(), mzFailed);
    EXPECT_THAT(takeJournal(), ElementsAre("attach", "init 5"));
    EXPECT_EQ(mzComUninit(), mzOk);
    EXPECT_EQ(mzComUninit(), mzFailed);
    EXPECT_THAT(takeJournal(), ElementsAre("detach", "uninit"));

    play("init", 9);
    EXPECT_EQ(mzComInit(7), 9u);
    EXPECT_EQ(mzComUninit(), mzOk);
    EXPECT_THAT(takeJournal(), ElementsAre("attach", "init 7", "detach", "uninit"));
}

TEST_F(attachment, toARunningServerRegistersTheClassesAndDetachingRevokesThem) {
    standIn().startServer();
    mzComInit(0);
    mzComUninit();
    EXPECT_THAT(takeJournal(),
                ElementsAre("attach", "register mzIClassFactory", "init 0", "revoke", "detach", "uninit"));
}

TEST_F(attachment, withoutAnEngineEverythingAnswersOneAndInitStillCounts) {
    for (const char* fault : {"mzComGetEngineRemote", "no engine"}) {
        SCOPED_TRACE(fault);
        play(fault, 9);
        mzComPtrT<mzIComEngine> engine;
        mzComPtrC object;
        for (const mzResult status :
             {getEngine(engine), mzComInit(0), mzComUninit(), engineProcessEvents(0),
              createInstance("tvxtools.array", mzIDispatch::iid, object), revokeClassObject(1),
              lookupRunningObject("any", mzIDispatch::iid, 0, object), setMarshallerSwitch(1), mzComInit(0)})
            EXPECT_EQ(status, mzFailed);

        play(fault, mzOk);
        EXPECT_EQ(mzComInit(0), mzFailed);
        mzComUninit();
        EXPECT_EQ(mzComUninit(), mzOk);
        EXPECT_THAT(takeJournal(), ElementsAre("attach", "detach", "uninit"));
    }
}

TEST_F(engine, createsAnObjectAndAsksItForTheInterface) {
    mzComPtrT<mzIComMutexMgr> mutexes;
    mzComPtrT<mzIComSharedMemoryMgr> memory;
    EXPECT_EQ(createMutexManager(mutexes), mzOk);
    EXPECT_EQ(createSharedMemoryManager(memory), mzOk);
    EXPECT_EQ(mzComPtrT<mzIComMutexMgr>(mzComPtrT<mzIUnknown>(mutexes)), mutexes);
    EXPECT_EQ(mzComPtrT<mzIComSharedMemoryMgr>(mzComPtrT<mzIUnknown>(memory)), memory);

    mzComPtrC object;
    EXPECT_EQ(createInstance(mzIComMutexMgr::iid, mzIDispatch::iid, object), mzFailed);
    play("create", 9);
    EXPECT_EQ(createMutexManager(mutexes), 9u);
    play("query mzIComEngineFactory", 8);
    EXPECT_EQ(createMutexManager(mutexes), mzFailed);
}

TEST_F(engine, looksRunningObjectsUpInEitherTable) {
    const auto named = make<proxyObjectC>(), nameless = make<proxyObjectC>();
    uint32_t cookies[2] = {};
    registerRunningObject("test.running", named.get(), 0, cookies[0]);
    registerRunningObject(iidFromName("MZIIDEMTPY"), nameless.get(), 0, cookies[1]);

    for (const char* missing : {"query mzIComEngineROT", "query mzIComEngineROT2"}) {
        play(missing);
        EXPECT_EQ(mzIDispatchC("test.running", 0).object(), named);
        EXPECT_EQ(mzIDispatchC(nullptr, 0).object(), nameless);
        play(missing, mzOk);
    }
    for (const uint32_t cookie : cookies) EXPECT_EQ(revokeRunningObject(cookie), mzOk);

    mzComPtrC object;
    play("lookup", 9);
    play("query mzIComEngineROT2");
    EXPECT_EQ(lookupRunningObject("test.running", mzIDispatch::iid, 0, object), 9u);
    play("query mzIComEngineROT");
    EXPECT_EQ(lookupRunningObject("test.running", mzIDispatch::iid, 0, object), mzFailed);
}

TEST_F(engine, onlyTheSwitchDoesWithoutAMarshaller) {
    EXPECT_EQ(setMarshallerSwitch(3), mzOk);
    EXPECT_EQ(getMarshallerSwitch(), 3u);

    play("create mzISystemMarshaller", 9);
    EXPECT_EQ(setMarshallerSwitch(4), mzOk);
    EXPECT_EQ(getMarshallerSwitch() | getConnectionState() | getConnectionId() | getConnectionFlags(), 0u);
    EXPECT_EQ(registerMarshallerEntry(emptyIid, emptyIid, this), mzFailed);
    EXPECT_EQ(registerMarshallerEntry2(emptyIid, emptyIid, this), mzFailed);
    EXPECT_THAT(takeJournal(), ElementsAre("marshaller switch 3"));
}

TEST_F(engine, whatTheStandInCannotDoAnswersOne) {
    mzComPtrC object;
    for (const mzResult status :
         {factoryOperation4(nullptr, 0, nullptr, nullptr), serviceFrameworkOperation1(0, nullptr),
          serviceFrameworkOperation2(0, 0, 0, nullptr), openMutex(object), openSharedMemory(emptyIid, 1, 0, object),
          connectRemoteObject(emptyIid, emptyIid, 0, mzIDispatch::iid, object),
          controlObjectStub(make<proxyObjectC>().get(), 0)})
        EXPECT_EQ(status, mzFailed);
    EXPECT_FALSE(object);
}

TEST_F(engine, quitsThroughTheApplicationFramework) {
    EXPECT_EQ(serviceFrameworkQuit(), mzOk);
    play("appFramework", 9);
    EXPECT_EQ(serviceFrameworkQuit(), 9u);
    EXPECT_THAT(takeJournal(), ElementsAre("host quit()"));
}

TEST(engineDeathTest, isLetGoOnceAtExitEvenWhenAListenerUninitialisesIt) {
    struct listenerS : mzComServerStateEventC {
        listenerS() : mzComServerStateEventC(0) {}
        mzResult serverDone() override { return mzComUninit(); }
    };
    useFreshProcess();
    const auto exitWhileRunning = [] {
        const listenerS listener;
        mzComInit(0);
        standIn().startServer();
        registerAtExit([] { std::fprintf(stderr, "%d uninit", int(takeJournal("uninit").size())); }, -30001);
        std::exit(0);
    };
    EXPECT_EXIT(exitWhileRunning(), testing::ExitedWithCode(0), "1 uninit");
}
