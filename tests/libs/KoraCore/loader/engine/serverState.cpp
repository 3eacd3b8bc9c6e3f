#include "libs/KoraCore/loader/engine/serverState.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

std::string calls;

struct listenerS : mzComServerStateEventC {
    listenerS(char name, int32_t priority) : mzComServerStateEventC(priority), name(name) { notifyStartedIfRunning(); }

    mzResult serverInit() override {
        calls += {'+', name};
        if (onInit) onInit();
        return mzFailed;
    }
    mzResult serverDone() override {
        calls += {'-', name};
        return mzFailed;
    }

    char name;
    std::function<void()> onInit;
};

class serverState : public standInTestC {
    void SetUp() override {
        moduleServerStop();
        calls.clear();
    }
};

} // namespace

TEST_F(serverState, startsFromTheHighestPriorityAndStopsFromTheLowestOnceEach) {
    const listenerS c('c', 0), a('a', 10000), d('d', -5000), b('b', 80);
    for (int round = 0; round < 2; ++round) {
        moduleServerState().start();
        moduleServerState().start();
        EXPECT_EQ(moduleServerState().state, mzComServerStateS::started);
        moduleServerState().stop();
        moduleServerState().stop();
        EXPECT_EQ(std::exchange(calls, ""), "+a+b+c+d-d-c-b-a");
    }
}

TEST_F(serverState, anEmptyRecordOnlyChangesItsState) {
    mzComServerStateS record;
    startListeners(record);
    EXPECT_EQ(record.state, mzComServerStateS::started);
    stopListeners(record);
    EXPECT_EQ(record.state, mzComServerStateS::stopped);
}

TEST_F(serverState, aHandlerMayCreateAndDestroyListeners) {
    listenerS first('a', 2);
    std::optional<listenerS> doomed(std::in_place, 'b', 1), late;
    first.onInit = [&] {
        late.emplace('c', 3);
        doomed.reset();
        moduleServerStart();
    };
    moduleServerStart();
    moduleServerStop();
    EXPECT_EQ(calls, "+a+c-a-c");
}

TEST_F(serverState, aCopyIsAListenerOfItsOwnWithTheSamePriority) {
    const listenerS high('h', 3), middle('m', 2);
    listenerS copied = high, assigned('x', 1);
    assigned = high;
    moduleServerStart();
    EXPECT_EQ(calls, "+h+h+h+m");
}

TEST_F(serverState, handlersRunWithoutTheLock) {
    listenerS listener('a', 0);
    listener.onInit = [] {
        concurrently(4, [] {
            for (int i = 0; i < 100; ++i) const mzComServerStateEventC passing(i);
        });
    };
    moduleServerStart();
    moduleServerStop();
    EXPECT_EQ(calls, "+a-a");
}
