#include "libs/KoraCore/loader/proxy/proxyFactory.h"
#include "libs/KoraCore/loader/values/log.h"
#include "peers/KoraCore/faults.h"
#include "tests/standIn.h"

#include <future>
#include <thread>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Lists whatever names it has been given, and counts how often it was asked to.
struct factoryS final : defMZCOMWrapperNewT<factoryS, mzIClassFactory> {
    mzResult createInstance(mzIUnknown*, const mzIIDS&, mzComPtrT<mzIUnknown>& out) override {
        if (onCreate) onCreate();
        return out.query(this);
    }

    mzResult listClasses(mzIClassSink* sink, uint32_t* changeCounter) override {
        ++listings;
        counter = changeCounter;
        for (const mzIIDS& each : classes) sink->addClass(this, &each, "");
        return mzOk;
    }

    uint32_t references() {
        addRef();
        return release();
    }

    std::vector<mzIIDS> classes{iidFromName("test.first")};
    std::function<void()> onCreate;
    uint32_t* counter = nullptr;
    int listings = 0;
};

class lateC : public proxyClassT<lateC> {
public:
    static constexpr namesS names{"lateC", "test.late"};
};

mzComPtrC created(const char* name) {
    mzComPtrC object;
    createInstance(name, mzIUnknown::iid, object);
    return object;
}

class engine : public standInTestC {
protected:
    ~engine() override { revokeClassFactory(cookie); }

    void registerFactory() { ASSERT_EQ(registerClassFactory(factory.get(), cookie), mzOk); }

    const mzComPtrT<factoryS> factory = new factoryS;
    uint32_t cookie = 0;
};

TEST_F(engine, createsListedClassesInAnyCaseAndListsAnewOnlyAfterAChange) {
    registerFactory();
    EXPECT_TRUE(created("TEST.First"));
    factory->classes.push_back(iidFromName("test.second"));
    EXPECT_FALSE(created("test.second"));
    EXPECT_EQ(factory->listings, 1);

    ++std::atomic_ref(*factory->counter);
    EXPECT_TRUE(created("test.second"));
    EXPECT_EQ(factory->listings, 2);
}

TEST_F(engine, holdsNothingOfARevokedFactory) {
    registerFactory();
    EXPECT_TRUE(created("test.first"));
    EXPECT_EQ(revokeClassFactory(cookie), mzOk);
    EXPECT_EQ(factory->references(), 1u);
    EXPECT_FALSE(created("test.first"));
    EXPECT_EQ(revokeClassFactory(cookie), mzFailed);
    EXPECT_THAT(takeJournal(), ElementsAre("register mzIClassFactory", "revoke"));
}

TEST_F(engine, letsAFactoryRevokeItselfWhileItCreates) {
    registerFactory();
    factory->onCreate = [&] { EXPECT_EQ(revokeClassFactory(cookie), mzOk); };
    EXPECT_TRUE(created("test.first"));
    EXPECT_EQ(factory->references(), 1u);
}

TEST_F(engine, revokesOnlyAfterOtherThreadsHaveLeftTheFactory) {
    registerFactory();
    const mzIDispatchC boundHere = new lateC;
    std::promise<void> entered;
    std::atomic<bool> finished = false;
    factory->onCreate = [&] {
        entered.set_value();
        boundHere.invoke("anything"); // goes on only while this test's thread waits in the revocation
        finished = true;
    };
    const std::jthread visitor([] { created("test.first"); });
    entered.get_future().wait();
    EXPECT_EQ(revokeClassFactory(cookie), mzOk);
    EXPECT_TRUE(finished);
}

TEST_F(engine, servesAModulesClassesOnlyWhileTheServerRunsAndItsOwnAlways) {
    const proxyAutoRegisterT<lateC> registration;
    EXPECT_TRUE(created("test.late"));
    standIn().stopServer();
    EXPECT_FALSE(created("test.late"));
    EXPECT_TRUE(created("tvxtools.array"));
    standIn().startServer();
    EXPECT_TRUE(created("test.late"));
}

TEST_F(engine, asksAModulesFactoryBeforeItsOwnClasses) {
    factory->classes = {iidFromName("tvxtools.array")};
    registerFactory();
    EXPECT_EQ(created("tvxtools.array").get(), factory.get());
}

TEST_F(engine, startsAModuleThatAttachesLateAndStopsItBeforeItDetaches) {
    static std::string steps;
    steps.clear();
    mzComServerStateS record{.start = [] { steps += "start "; }, .stop = [] { steps += "stop "; }};
    EXPECT_EQ(callEngine(&mzIComEngine::attach, &record), mzOk);
    EXPECT_EQ(callEngine(&mzIComEngine::attach, &record), mzFailed);
    standIn().startServer();
    EXPECT_EQ(callEngine(&mzIComEngine::detach, &record), mzOk);
    EXPECT_EQ(callEngine(&mzIComEngine::detach, &record), mzFailed);
    EXPECT_THAT(takeJournal(), ElementsAre("attach", "detach"));
    standIn().stopServer();
    EXPECT_EQ(steps, "start stop ");
}

TEST_F(engine, findsARunningObjectUntilItIsRevoked) {
    uint32_t running = 0;
    ASSERT_EQ(callEngine(&mzIComEngineROT::registerRunning, iidFromName("test.running"), factory.get(), 0, &running),
              mzOk);
    mzComPtrC found;
    EXPECT_EQ(lookupRunningObject("Test.Running", mzIClassFactory::iid, 0, found), mzOk);
    EXPECT_EQ(found.get(), factory.get());
    EXPECT_EQ(lookupRunningObject("test.running", mzIDispatch::iid, 0, found), mzFailed);

    play("lookup test.running", 7);
    EXPECT_EQ(lookupRunningObject("test.running", mzIClassFactory::iid, 0, found), 7u);
    play("lookup test.running", mzOk);

    EXPECT_EQ(callEngine(&mzIComEngineROT::revokeRunning, running), mzOk);
    EXPECT_EQ(lookupRunningObject("test.running", mzIClassFactory::iid, 0, found), mzFailed);
    EXPECT_EQ(factory->references(), 1u);
}

TEST_F(engine, playsAFaultForOneNameOrForAllUntilItIsReset) {
    mzComPtrC object;
    play("create TVXTOOLS.ARRAY", 7);
    EXPECT_EQ(createInstance("tvxtools.array", mzIDispatch::iid, object), 7u);
    EXPECT_TRUE(created("scripting.dictionary"));
    play("create");
    EXPECT_FALSE(created("scripting.dictionary"));
    play("register", 8);
    EXPECT_EQ(registerClassFactory(factory.get(), cookie), 8u);
    play("query mzIComEngineFactory");
    EXPECT_EQ(registerClassFactory(factory.get(), cookie), mzFailed);

    standIn().reset();
    EXPECT_TRUE(created("tvxtools.array"));
}

TEST_F(engine, leavesTheSlotOfAMissingGetterNull) {
    for (const char* getter : {"getStringService", "getVariantService", "getLogService"}) {
        EXPECT_TRUE(findEngineService(getter)) << getter;
        play(getter);
        EXPECT_FALSE(findEngineService(getter)) << getter;
        play(getter, mzOk);
    }
}

TEST_F(engine, playsAFailingMemberAndAResultOfTheWrongKind) {
    const mzIDispatchC dictionary("scripting.dictionary");
    mzComVariantC result;
    play("call add", 7);
    EXPECT_EQ(dictionary.invokeByNameCode("Add", mzComVariantArrayC::of("key", 1), result), 7u);
    EXPECT_TRUE(getLastException());
    EXPECT_EQ(dictionary.invoke("Count"), 0);

    play("result Count");
    play("result Keys");
    int32_t number = 0;
    EXPECT_NE(dictionary.invoke("Count").toInt(number), mzOk);
    EXPECT_TRUE(dictionary.invoke("Keys").isInt());
}

TEST_F(engine, recordsWaitsWhenToldAndKeepsTheNewestLinesOfTheJournal) {
    play("sleep");
    const uint32_t anHour = 3600000;
    for (uint32_t i = 0; i <= journalCapacity; ++i) engineProcessEvents(anHour + i);
    const std::vector<std::string> lines = takeJournal();
    ASSERT_EQ(lines.size(), journalCapacity);
    EXPECT_EQ(lines.front(), "wait 3600001");
    EXPECT_THAT(takeJournal(), IsEmpty());
}

TEST_F(engine, setsTheLevelOfResolvedChannelsAndKeepsItsOwnComponentsOutOfTheLog) {
    logChannelS channel{.name = "test.channel"};
    KORA_LOG_TO(channel, logError, "unseen");
    standIn().setLogLevel(logInfo, true);
    KORA_LOG_TO(channel, logTrace, "too low");
    KORA_LOG_TO(channel, logInfo, "seen");
    mzIDispatchC("tvxtools.array").invoke("Count");
    logChannelRelease(channel);
    standIn().setLogLevel(logTrace, true);
    KORA_LOG_TO(channel, logError, "released");
    EXPECT_THAT(takeJournal(), ElementsAre("log 10000 seen", "unregister channel test.channel"));
}

} // namespace
