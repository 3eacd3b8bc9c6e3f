#include "libs/KoraCore/loader/calls/dispatch.h"

#include "libs/KoraCore/loader/calls/typedCalls.h"
#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

// Notes how it was called and answers as it is told to.
struct calleeS : mzComDispatchBaseC {
    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override {
        EXPECT_FALSE(error);
        seen = ("'" + name + "' " + mzComStringC::number(int32_t(flags), 16) + " " + mzComVariantC(args).valueText());
        if (meanwhile) meanwhile();
        result = answer;
        if (status != mzOk) error = makeException("source", "text");
        return status;
    }

    mzComStringC seen;
    mzComVariantC answer = 42;
    mzResult status = mzOk;
    std::function<void()> meanwhile;
};

using list = mzComVariantArrayC;
using client = const mzIDispatchC&;

const struct {
    mzComVariantC (*send)(client);
    const char* seen;
    const char* logged;
} valueCalls[] = {
    {[](client c) { return c._invoke("f", list::of(1)); }, "'f' 1 [1]", "mzIDispatchC::invoke ->"},
    {[](client c) { return c.invoke("f"); }, "'f' 1 []", "mzIDispatchC::invoke ->"},
    {[](client c) { return c._invokeAsync("f", list::of(1)); }, "'f' 201 [1]", "mzIDispatchC::invoke ->"},
    {[](client c) { return invokeWithArgsT(c, "f", 1, "a"); }, "'f' 1 [1, a]", "mzIDispatchC::invoke ->"},
    {[](client c) { return c.getProperty("p"); }, "'p' 2 []", "error:p::getProperty ->"},
    {[](client c) { return c.getDefaultProperty(); }, "'' 2 []", "error:::getProperty ->"},
};

const struct {
    mzResult (*send)(client, mzComVariantC&);
    const char* seen;
    bool hasResult;
} statusCalls[] = {
    {[](client c, mzComVariantC& out) { return c.invokeByNameCode("f", list::of(1), out); }, "'f' 1 [1]", true},
    {[](client c, mzComVariantC& out) { return c.getProperty("p", out); }, "'p' 2 []", true},
    {[](client c, mzComVariantC& out) { return c.getDefaultProperty(out); }, "'' 2 []", true},
    {[](client c, mzComVariantC&) { return c.setProperty("p", 1); }, "'p' 4 [1]", false},
    {[](client c, mzComVariantC&) { return c.setProperty("p", list::of(1, 2)); }, "'p' 4 [1, 2]", false},
    {[](client c, mzComVariantC&) { return c.setDefaultProperty(list::of(1, 2)); }, "'' 4 [[1, 2]]", false},
};

std::string lastError() { return chainOf(getLastException()); }

class dispatch : public standInTestC {
protected:
    calleeS& callee = *new calleeS;
    const mzIDispatchC target = mzComPtrT<mzIDispatch>(&callee);
};

using typedCalls = dispatch;

} // namespace

TEST_F(dispatch, aCallForAValueLogsItsFailureAndGivesTheEmptyValue) {
    logFrom(logTrace);
    for (const auto& each : valueCalls) {
        SCOPED_TRACE(each.seen);
        EXPECT_TRUE(each.send({}).isEmpty());
        EXPECT_EQ(lastError(), "|Dispatch Call|Empty Object");

        callee.status = mzNoMember;
        EXPECT_TRUE(each.send(target).isEmpty());
        EXPECT_EQ(lastError(), "|source|text");

        callee.status = mzOk;
        EXPECT_EQ(each.send(target), 42);
        EXPECT_EQ(lastError(), "");
        EXPECT_EQ(callee.seen, each.seen);
        EXPECT_THAT(logged(), ElementsAre("5000 "s + each.logged + "\nsource\ntext"));
    }
}

TEST_F(dispatch, aCallForAStatusLogsNothing) {
    logFrom(logTrace);
    for (const auto& each : statusCalls) {
        SCOPED_TRACE(each.seen);
        mzComVariantC result;
        EXPECT_EQ(each.send({}, result), mzFailed);
        EXPECT_EQ(lastError(), "|Dispatch Call|Empty Object");

        callee.status = mzOk;
        EXPECT_EQ(each.send(target, result), mzOk);
        EXPECT_EQ(result == 42, each.hasResult);
        EXPECT_EQ(lastError(), "");
        EXPECT_EQ(callee.seen, each.seen);

        callee.status = mzNoMember;
        EXPECT_EQ(each.send(target, result), mzNoMember);
        EXPECT_EQ(lastError(), "|source|text");
    }
    EXPECT_THAT(logged(), IsEmpty());
}

TEST_F(dispatch, anErrorObjectOfTheCallerTakesTheThreadsPlace) {
    mzComPtrT<mzIException> error = makeException("old", "old");
    setLastException(error);
    callee.status = mzNoMember;
    EXPECT_EQ(target.call("f", list::of(1), error), mzNoMember);
    EXPECT_EQ(callee.seen, "'f' 1 [1]");
    EXPECT_EQ(chainOf(error), "|source|text");
    EXPECT_EQ(lastError(), "");

    EXPECT_EQ(mzIDispatchC().call("f", {}, error), mzFailed);
    EXPECT_EQ(lastError(), "|Dispatch Call|Empty Object");
}

TEST_F(dispatch, theDefaultValueLeavesTheLastExceptionAlone) {
    setLastException(makeException("old", "old"));
    EXPECT_EQ(target.defaultValue(), 42);
    EXPECT_EQ(callee.seen, "'' 1 []");
    callee.status = mzFailed;
    EXPECT_TRUE(target.defaultValue().isEmpty());
    EXPECT_TRUE(mzIDispatchC().defaultValue().isEmpty());
    EXPECT_EQ(lastError(), "|old|old");
}

TEST_F(dispatch, aClientIsEmptyWhereThereIsNoObjectToCall) {
    EXPECT_TRUE(isDispatchObject(target));
    EXPECT_FALSE(isDispatchObject(makeException("", "")));
    EXPECT_FALSE(mzIDispatchC(static_cast<proxyObjectC*>(nullptr)));
    EXPECT_TRUE(mzIDispatchC("tvxtools.array"));
    EXPECT_FALSE(mzIDispatchC("no.such.class"));
    EXPECT_FALSE(mzIDispatchC("no.such.object", 0));

    EXPECT_FALSE(target.getPropertyObject("p"));
    const auto child = make<proxyObjectC>();
    callee.answer = child;
    EXPECT_EQ(target.getPropertyObject("p").object(), child);

    mzComPtrT<mzIDispatch> created = target.object(), found = target.object();
    play("create", 8);
    play("lookup", 9);
    EXPECT_EQ(createDispatchInstance("tvxtools.array", created), 8u);
    EXPECT_EQ(getRunningObject("any", 0, found), 9u);
    EXPECT_FALSE(created || found);
}

TEST_F(dispatch, eachThreadHasItsLastExceptionUntilTheServerStops) {
    setLastException(makeException("mine", "text"));
    mzComStringC text = "old";
    onAnotherThread([&] {
        EXPECT_FALSE(lastExceptionText(text));
        EXPECT_EQ(text, "");
    });
    EXPECT_TRUE(lastExceptionText(text));
    EXPECT_EQ(text, "\nmine\ntext");

    onAnotherThread([] { standIn().stopServer(); });
    EXPECT_EQ(lastError(), "");
}

TEST_F(dispatch, theCalleeMayFailInCallsOfItsOwnOrStopTheServer) {
    callee.meanwhile = [] { mzIDispatchC().invoke("f"); };
    EXPECT_EQ(target.invoke("f"), 42);
    EXPECT_EQ(lastError(), "");

    callee.meanwhile = [] { standIn().stopServer(); };
    callee.status = mzFailed;
    target.invoke("f");
    EXPECT_EQ(lastError(), "|source|text");
}

TEST_F(dispatch, aServerStopSparesTheCallsOfOtherThreads) {
    std::atomic<int> calls = 0;
    const std::jthread caller([&](const std::stop_token& stop) {
        for (; !stop.stop_requested(); ++calls) {
            mzIDispatchC().invoke("f");
            EXPECT_THAT(lastError(), testing::AnyOf("", "|Dispatch Call|Empty Object"));
        }
    });
    for (int stops = 0; stops < 200 || calls < 2000; ++stops) {
        standIn().stopServer();
        standIn().startServer();
    }
}

TEST_F(dispatch, aServerStopReleasesTheLastExceptionAndLeavesItsSlot) {
    const mzComPtrT<mzIException> error = makeException("", "");
    mzComPtrT<mzIException>& slot = lastExceptionSlot() = error;
    onAnotherThread([] { standIn().stopServer(); });
    EXPECT_EQ(referencesOf(error), 1u);
    slot = error;
    EXPECT_EQ(getLastException(), error);
}

TEST_F(dispatch, aCallHoldsItsObjectWhenTheClientLetsGo) {
    void (*const calls[])(client) = {
        [](client c) { c.invoke("f"); },
        [](client c) { c.setProperty("p", 1); },
        [](client c) { c.defaultValue(); },
        [](client c) {
            mzComPtrT<mzIException> error;
            c.call("f", {}, error);
        },
    };
    for (const auto send : calls) {
        auto* alone = new calleeS;
        auto holder = std::make_unique<mzIDispatchC>(mzComPtrT<mzIDispatch>(alone));
        alone->status = mzFailed;
        alone->meanwhile = [&] {
            const mzComPtrT<mzIDispatch> watched = alone;
            holder.reset();
            EXPECT_EQ(referencesOf(watched), 2u);
        };
        send(*holder);
    }
}

TEST_F(typedCalls, passTheArgumentsInOrderAndConvertTheResult) {
    int32_t number = 0;
    mzComStringC text;
    mzComVariantC value;
    EXPECT_EQ(callByNameT(target, "f", callMethod, number, 1, "a", mzComStringC("b"), mzComVariantC(), target.object()),
              mzOk);
    EXPECT_EQ(callee.seen, "'f' 1 [1, a, b, , object]");
    EXPECT_EQ(callByNameT(target, "p", callPropertyGet, text), mzOk);
    EXPECT_EQ(callee.seen, "'p' 2 []");
    EXPECT_EQ(callByNameT(target, "f", callMethod, value), mzOk);
    EXPECT_EQ(number, 42);
    EXPECT_EQ(text, "42");
    EXPECT_EQ(value, 42);

    const auto child = make<proxyObjectC>();
    callee.answer = child;
    mzIDispatchC asClient;
    mzComPtrT<mzIDispatch> asPointer;
    EXPECT_EQ(callByNameT(target, "f", callMethod, asClient), mzOk);
    EXPECT_EQ(callByNameT(target, "f", callMethod, asPointer), mzOk);
    EXPECT_EQ(asClient.object(), child);
    EXPECT_EQ(asPointer, child);
}

TEST_F(typedCalls, reportAResultOfTheWrongKind) {
    const std::string error = "|Typeconversion|Error convert return value in method 'f'";
    const auto expectRefused = [&](auto result) {
        EXPECT_NE(callByNameT(target, "f", callMethod, result), mzOk);
        EXPECT_EQ(lastError(), error);
    };
    callee.answer = list::of(1);
    expectRefused(0);
    expectRefused(mzComStringC());
    expectRefused(mzIDispatchC());
    expectRefused(mzComPtrT<mzIDispatch>());

    setLastException({});
    mzComPtrT<mzIException> slot;
    EXPECT_EQ(reportReturnTypeConversionError("f", &slot), mzOk);
    EXPECT_EQ(chainOf(slot), error);
    EXPECT_EQ(lastError(), "");
}

TEST_F(typedCalls, leaveTheResultAloneWhenTheCallFails) {
    int32_t number = 7;
    EXPECT_EQ(callByNameT({}, "f", callMethod, number), mzFailed);
    EXPECT_EQ(lastError(), "|Invoke|Call on NULL object");
    callee.status = mzNoMember;
    EXPECT_EQ(callByNameT(target, "f", callMethod, number), mzNoMember);
    EXPECT_EQ(lastError(), "|source|text");
    EXPECT_EQ(number, 7);
}

TEST_F(typedCalls, buildListsAndValues) {
    list args;
    appendStringArg(appendStringArg(args, "a"), "b");
    EXPECT_EQ(mzComVariantC(args), list::of("a", "b"));

    mzComVariantC value = mzComVariantC::adopt(nullptr);
    setVariantValueT(value, 1);
    EXPECT_EQ(value, 1);
    setVariantValueT(value, mzComStringC("a"));
    EXPECT_EQ(value, "a");
    setVariantValueT(value, target);
    EXPECT_EQ(value, target);
    setVariantValueT(value, mzIDispatchC());
    EXPECT_EQ(value.valueText(), "null");
}
