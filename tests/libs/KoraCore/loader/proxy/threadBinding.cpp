#include "libs/KoraCadSystem/threads.h"
#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

struct boundS : proxyClassT<boundS> {
    static constexpr namesS names{"boundS"};
    static const proxyMethodEntry members[];

    uint32_t thread() { return getCurrentThreadId(); }
    void add(int32_t amount) {
        const int32_t before = total;
        std::this_thread::yield();
        total = before + amount;
    }
    void addTo(int32_t& variable) { variable += total; }
    void fail() { proxyThrowExecuteException("text", "source", 0); }
    void exit() { mzThreadC::exitCurrentThread(7); }
    // Returns only when a second call is inside at the same time.
    bool meet() {
        ++inside;
        return eventually([&] { return inside == 2; });
    }

    int32_t total = 0;
    std::atomic<int> inside = 0;
};

const proxyMethodEntry boundS::members[] = {
    method<&boundS::thread>("thread"),
    method<&boundS::add>("add"),
    method<&boundS::addTo>("addTo"),
    method<&boundS::fail>("fail"),
    method<&boundS::exit>("exit"),
    method<&boundS::meet>("meet"),
    member<&boundS::add>("addLater", callMethod | memberAsync),
    {},
};

struct partlyFreeS : proxyClassT<partlyFreeS, boundS> {
    static constexpr namesS names{"partlyFreeS"};
    static const proxyMethodEntry members[];
};

const proxyMethodEntry partlyFreeS::members[] = {member<&boundS::thread>("thread", callPropertyGet | memberAnyThread),
                                                 {}};

class threadBinding : public standInTestC {
protected:
    const mzComPtrT<boundS> object = make<boundS>();
    const int32_t creator = int32_t(getCurrentThreadId());
};

} // namespace

TEST_F(threadBinding, aForeignCallRunsOnTheCreatorsThread) {
    logFrom(logInfo);
    EXPECT_EQ(onAnotherThread([&] { return call(object, "thread"); }).value, creator);
    EXPECT_THAT(logged(), ElementsAre("10000 called invokebyname with name=thread,flags=1",
                                      "10000 object is not thread safe -> starting thread marshalling",
                                      "10000 called invokebyname with name=thread,flags=1", "10000 invokebyname ok"));
}

TEST_F(threadBinding, errorsAndReferencesComeBackThroughTheMarshaller) {
    object->total = 2;
    onAnotherThread([&] {
        EXPECT_EQ(call(object, "fail").error, "|source|text");
        EXPECT_EQ(call(object, "nothing").status, mzNoMember);
        const auto variable = mzComVariantC::createSymbol(1);
        call(object, "addTo", variable);
        EXPECT_EQ(symbolValue(variable), 3);
    });
}

TEST_F(threadBinding, manyForeignThreadsTakeTurnsOnTheCreatorsThread) {
    onAnotherThread([&] {
        concurrently(4, [&] {
            for (int i = 0; i < 50; ++i) call(object, "add", 1);
        });
    });
    EXPECT_EQ(object->total, 200);
}

TEST_F(threadBinding, withoutAMarshallerAForeignCallFailsWithoutAnErrorObject) {
    play("create mzISystemMarshaller", 9);
    const outcomeS outcome = onAnotherThread([&] { return call(object, "add", 1); });
    EXPECT_EQ(outcome.status, mzFailed);
    EXPECT_EQ(outcome.error, "");
    EXPECT_EQ(object->total, 0);
}

TEST_F(threadBinding, anAsynchronousCallDoesNotWaitForTheCreator) {
    std::jthread([&] {
        EXPECT_EQ(call(object, "addLater", 1).status, mzOk);
        mzIDispatchC(object)._invokeAsync("add", mzComVariantArrayC::of(2));
    }).join();
    EXPECT_EQ(object->total, 0);
    engineProcessEvents(0);
    EXPECT_EQ(object->total, 3);
}

TEST_F(threadBinding, aMemberForAnyThreadRunsWhereItIsCalledAndWithoutTheLock) {
    const auto partlyFree = make<partlyFreeS>();
    EXPECT_EQ(onAnotherThread([&] { return call(partlyFree, "thread"); }).value, creator);

    partlyFree->lockCalls();
    onAnotherThread(
        [&] { EXPECT_EQ(invoke(partlyFree, "thread", callPropertyGet).value, int32_t(getCurrentThreadId())); });
    partlyFree->unlockCalls();
}

TEST_F(threadBinding, canBeMovedToAnotherThread) {
    onAnotherThread([&] {
        object->setCreatorThreadId(getCurrentThreadId());
        EXPECT_EQ(call(object, "thread").value, int32_t(getCurrentThreadId()));
    });
}

TEST_F(threadBinding, aSerializedObjectRunsOneCallAtATimeOnAnyThread) {
    object->setSerialized();
    call(object, "fail");
    concurrently(4, [&] {
        for (int i = 0; i < 100; ++i) call(object, "add", 1);
    });
    EXPECT_EQ(object->total, 400);
}

TEST_F(threadBinding, theCallLockNestsAndBelongsToItsThread) {
    object->setSerialized();
    object->lockCalls();
    const std::jthread other([&] {
        object->unlockCalls();
        call(object, "add", 1);
    });
    call(object, "add", 10);
    sleepMilliseconds(20);
    EXPECT_EQ(object->total, 10);
    object->unlockCalls();
}

TEST_F(threadBinding, aThreadMayEndInsideAMemberOrWithTheCallLock) {
    const platform::threadFunction lastDeeds[] = {
        [](void* target) -> int64_t { return call(static_cast<boundS*>(target), "exit").status; },
        [](void* target) -> int64_t {
            static_cast<boundS*>(target)->lockCalls();
            mzThreadC::exitCurrentThread(7);
        },
    };
    object->setSerialized();
    for (const auto lastDeed : lastDeeds) {
        mzThreadC thread;
        uint32_t exitCode = 0;
        ASSERT_TRUE(thread.start(lastDeed, object.get()) && thread.join(&exitCode));
        EXPECT_EQ(exitCode, 7u);
        concurrently(2, [&] { call(object, "add", 1); });
    }
    EXPECT_EQ(object->total, 4);
}

TEST_F(threadBinding, aFreeThreadedObjectRunsCallsAtTheSameTime) {
    object->setFreeThreaded();
    object->lockCalls();
    concurrently(2, [&] { EXPECT_EQ(call(object, "meet").value, true); });
}

TEST_F(threadBinding, onlyAWhollyBoundObjectHasAnAffinity) {
    const auto serialized = make<boundS>();
    serialized->setSerialized();
    const std::pair<mzComPtrC, int32_t> cases[] = {{object, creator}, {serialized, 0}, {make<partlyFreeS>(), 0}};
    for (const auto& [each, affinity] : cases) {
        uint64_t thread = 1;
        EXPECT_EQ(callInterface(each.get(), &mzIThreadAffinity::getAffinityThreadId, thread), mzOk);
        EXPECT_EQ(thread, uint64_t(affinity));
        EXPECT_EQ(callInterface(each.get(), &mzIThreadCreatorInfo::creatorThreadId, thread), mzOk);
        EXPECT_EQ(thread, uint64_t(creator));
    }
}
