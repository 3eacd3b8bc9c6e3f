#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/loader/calls/exception.h"
#include "libs/KoraCore/loader/proxy/proxyObject.h"
#include "tests/standIn.h"

#include <future>
#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Without a lock: the thread sanitizer reports any member that runs on a foreign thread.
class boundC : public proxyClassT<boundC> {
public:
    static constexpr namesS names{"boundC"};
    static const proxyMethodEntry members[];

    int32_t thread() { return int32_t(getCurrentThreadId()); }
    void note(int32_t number) { noted.push_back(number); }
    void fail() { proxyThrowExecuteException("refused", "boundC", 0); }
    int32_t bounce(const mzIDispatchC& other, int32_t times) {
        return times == 0 ? 0 : 1 + variantToInt(other.invoke("bounce", mzComVariantArrayC::of(this, times - 1)));
    }

    std::vector<int32_t> noted;
};

const proxyMethodEntry boundC::members[] = {
    method<&boundC::thread>("thread"),
    method<&boundC::note>("note"),
    method<&boundC::fail>("fail"),
    method<&boundC::bounce>("bounce"),
    {},
};

class marshaller : public standInTestC {
protected:
    // Runs the body on other threads and serves their calls meanwhile.
    static void onOtherThreads(int count, const std::function<void()>& body) {
        std::atomic<int> running = count;
        std::vector<std::jthread> threads;
        for (int i = 0; i < count; ++i)
            threads.emplace_back([&] {
                body();
                --running;
            });
        while (running > 0) engineProcessEvents(1);
    }

    static std::string lastError() { return exceptionChainText(getLastException(), " ").toStdString(); }

    const mzComPtrT<boundC> object = new boundC;
    const mzIDispatchC client = object.get();
};

TEST_F(marshaller, bringsBackResultStatusAndErrorFromTheCreatorsThread) {
    const int32_t creator = int32_t(getCurrentThreadId());
    onOtherThreads(1, [&] {
        EXPECT_EQ(client.invoke("thread"), creator);
        mzComVariantC result = 5;
        EXPECT_EQ(client.invokeByNameCode("fail", {}, result), mzFailed);
        EXPECT_TRUE(result.isEmpty());
        EXPECT_EQ(lastError(), " boundC refused");
        EXPECT_EQ(client.invokeByNameCode("missing", {}, result), mzNoMember);
    });
}

TEST_F(marshaller, losesNoCallOfManyThreads) {
    onOtherThreads(8, [&] {
        for (int32_t i = 0; i < 100; ++i) client.invoke("note", mzComVariantArrayC::of(i));
    });
    EXPECT_EQ(object->noted.size(), 800u);
}

TEST_F(marshaller, servesCallBacksWhileACallerWaits) {
    onOtherThreads(2, [&] { EXPECT_EQ(client.invoke("bounce", mzComVariantArrayC::of(new boundC, 6)), 6); });
}

TEST_F(marshaller, queuesAsynchronousCallsInOrderUntilTheThreadWaits) {
    std::jthread([&] {
        for (int32_t i = 1; i <= 3; ++i) client._invokeAsync("note", mzComVariantArrayC::of(i));
    }).join();
    EXPECT_TRUE(object->noted.empty());
    play("sleep");
    engineProcessEvents(500);
    EXPECT_THAT(object->noted, ElementsAre(1, 2, 3));
}

TEST_F(marshaller, failsACallToAThreadThatEndsWithoutServingIt) {
    std::promise<boundC*> made;
    const std::jthread creator([&] {
        made.set_value(new boundC);
        sleepMilliseconds(50);
    });
    const mzComPtrT<boundC> orphan = made.get_future().get();

    EXPECT_TRUE(mzIDispatchC(orphan.get()).invoke("thread").isEmpty());
    EXPECT_THAT(lastError(), HasSubstr("has ended"));
    mzIDispatchC(orphan.get())._invokeAsync("thread");
    EXPECT_THAT(lastError(), HasSubstr("has ended"));

    // The queue has let go of it.
    orphan->addRef();
    EXPECT_EQ(orphan->release(), 1u);
}

} // namespace
