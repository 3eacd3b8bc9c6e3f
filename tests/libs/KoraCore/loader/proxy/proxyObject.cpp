#include "libs/KoraCore/loader/proxy/proxyObject.h"

#include "libs/KoraCore/loader/calls/typedCalls.h"
#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

// Each member answers with the number of its entry, which shows the overload that was chosen.
template<class T, class Base = proxyObjectC>
struct numberedT : proxyClassT<T, Base> {
    template<int32_t Number, class... Parameters>
    int32_t entry(Parameters...) {
        return Number;
    }
};

struct baseS : numberedT<baseS> {
    static constexpr namesS names{"baseS"};
    static const proxyMethodEntry members[];
};

const proxyMethodEntry baseS::members[] = {
    method<&baseS::entry<10, int32_t>>("pick"),
    method<&baseS::entry<11, double>>("pick"),
    method<&baseS::entry<12>>("inherited"),
    {},
};

struct sampleS : numberedT<sampleS, baseS> {
    static constexpr namesS names{"sampleS"};
    static const proxyMethodEntry members[];

    void act() { action(); }
    mzComVariantC getChild() { return child; }
    mzComVariantC childAt(int32_t index) { return index == 1 ? child : mzComVariantC(index); }

    std::function<void()> action;
    mzComVariantC child;
};

const proxyMethodEntry sampleS::members[] = {
    method<&sampleS::entry<1, mzComStringC>>("pick"),
    method<&sampleS::entry<2, int32_t>>("pick"),
    method<&sampleS::entry<3, int32_t>>("pick"),
    method<&sampleS::entry<4, int32_t, int32_t>>("pair"),
    property<&sampleS::entry<5>>("size"),
    propertyWrite<&sampleS::entry<6, int32_t>>("size"),
    member<&sampleS::entry<7, int32_t, int32_t>>("size", callMethod | callPropertyGet),
    method<&sampleS::entry<8>>("a[]b"),
    method<&sampleS::act>("act"),
    property<&sampleS::getChild>("child"),
    method<&sampleS::childAt>("childAt"),
    {},
};

struct listS : numberedT<listS> {
    static constexpr namesS names{"listS"};
    static const proxyMethodEntry members[];
};

const proxyMethodEntry listS::members[] = {
    method<&listS::entry<20, int32_t>>(""),
    propertyWrite<&listS::entry<21, mzComStringC>>(""),
    property<&listS::entry<22>>(nullptr),
    {},
};

struct vaultS : numberedT<vaultS> {
    static constexpr namesS names{"vaultS", nullptr, classSecretArguments};
    static const proxyMethodEntry members[];

    void refuse(const mzComStringC&) { proxyThrowExecuteException("text", "source"); }
};

const proxyMethodEntry vaultS::members[] = {
    method<&vaultS::entry<30, int32_t>>("open"),
    method<&vaultS::refuse>("refuse"),
    {},
};

// Its default method and its default property both give the object itself.
struct ringS : proxyClassT<ringS> {
    static constexpr namesS names{"ringS"};
    static const proxyMethodEntry members[];

    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override {
        return proxyObjectC::invokeByName(mzComStringC(name), flags, mzComVariantArrayC(args), result, error);
    }
    ringS* self() { return this; }
};

const proxyMethodEntry ringS::members[] = {member<&ringS::self>("", callMethod | callPropertyGet), {}};

class proxyObject : public standInTestC {
protected:
    const mzComPtrT<sampleS> object = make<sampleS>();
};

} // namespace

TEST_F(proxyObject, findsAMemberByNameInAnyCaseKindAndArgumentCount) {
    EXPECT_EQ(call(object, "PAIR", 1, 2).value, 4);
    EXPECT_EQ(call(object, "Inherited").value, 12);
    EXPECT_EQ(invoke(object, "size", callPropertyGet).value, 5);
    EXPECT_EQ(invoke(object, "size", callPropertySet, 1).value, 6);
    EXPECT_EQ(invoke(object, "size", callPropertyGet, 1, 2).value, 7);
    EXPECT_EQ(invoke(object, "size", callMethod | callPropertyGet | callQuiet).value, 5);
    EXPECT_EQ(invoke(make<listS>(), "", callPropertyGet).value, 22);
    EXPECT_EQ(call(object, "A[]B").value, 8);
    for (const char16_t* nearMiss : {u"a{}b", u"inherite", u"inheritedd", u"\u0169nherited"})
        EXPECT_EQ(call(object, nearMiss).status, mzNoMember);
}

TEST_F(proxyObject, takesTheFirstExactOverloadBeforeAnyThatConverts) {
    EXPECT_EQ(call(object, "pick", "1").value, 1);
    EXPECT_EQ(call(object, "pick", 1).value, 2);
    EXPECT_EQ(call(object, "pick", 1.5).value, 11);
    EXPECT_EQ(call(object, "pick", true).value, 1);
}

TEST_F(proxyObject, saysWhatWasCalledAndListsTheCandidates) {
    const std::string sizes = "|\ncandidates are:\nget int size()\nset int size(int)\nint size(int,int)";
    const std::string unknown = "' is not member of object 'sampleS'";
    const std::pair<outcomeS, std::string> cases[] = {
        {call(object, "nothing"), "|'nothing" + unknown + "|Object call error"},
        {invoke(object, "", callPropertyGet), "|get 'defcall" + unknown + "|Object call error"},
        {invoke(object, "x", callPropertySet, 1), "|set 'x(int=1)" + unknown + "|Object call error"},
        {call(object, "size"), "|'size" + unknown + sizes},
        {call(object, "x", "a", ""), "|'x(string=a,string=empty)" + unknown + "|Object call error"},
        {call(object, "PICK"), "|'PICK" + unknown +
                                   "|\ncandidates are:\ncall int PICK(string)\ncall int PICK(int)\ncall int PICK(int)"
                                   "\ncall int PICK(int)\ncall int PICK(double)"},
        {call(make<proxyObjectC>(), "x"), "|'x' is not member of object 'proxyObjectC'|Object call error"},
    };
    for (const auto& [outcome, error] : cases) {
        EXPECT_EQ(outcome.error, error);
        EXPECT_EQ(outcome.status, mzNoMember);
        EXPECT_TRUE(outcome.value.isEmpty());
    }
}

TEST_F(proxyObject, namesTheParameterThatDoesNotFit) {
    const outcomeS outcome = call(object, "pair", 1, "two");
    EXPECT_EQ(outcome.status, mzFailed);
    EXPECT_EQ(outcome.error, "|'pair(int=1,string=two)' on object 'sampleS'"
                             "|type mismatch on parameter 2\ncandidates are:\ncall int pair(int,int)");
}

TEST_F(proxyObject, aClassWithSecretArgumentsShowsOnlyTheirKinds) {
    const auto vault = make<vaultS>();
    logFrom(logTrace);
    const std::pair<outcomeS, std::string> cases[] = {
        {call(vault, "open", "sesame"), "'open(string=***)' on object"},
        {call(vault, "open", 1, "sesame"), "'open(int=***,string=***)' is not member"},
        {call(vault, "refuse", "sesame"), "'refuse(string=***)' on object"},
        {invoke(vault, "key", callPropertySet, "sesame"), "set 'key(string=***)' is not member"},
        {onAnotherThread([&] { return call(vault, "opne", "sesame"); }), "'opne(string=***)' is not member"},
    };
    for (const auto& [outcome, shown] : cases) EXPECT_THAT(outcome.error, HasSubstr(shown));
    EXPECT_THAT(logged(), testing::AllOf(testing::Contains(HasSubstr("***")), testing::Each(Not(HasSubstr("sesame")))));
}

TEST_F(proxyObject, aQuietLookUpMakesNoErrorObject) {
    for (const outcomeS& outcome : {invoke(object, "nothing", callMethod | callQuiet),
                                    invoke(object, "pair", callMethod | callQuiet, 1, "two")}) {
        EXPECT_EQ(outcome.status, mzNoMember);
        EXPECT_EQ(outcome.error, "");
        EXPECT_TRUE(outcome.value.isEmpty());
    }
}

TEST_F(proxyObject, turnsWhateverAMemberThrowsIntoAnErrorObject) {
    const std::string context = "|'act' on object 'sampleS'|runtime error";
    const std::pair<void (*)(), std::string> cases[] = {
        {[] { proxyThrowExecuteException("text", "source"); }, "|source|text" + context},
        {[] { proxyThrowExecuteException("text", "source", 0); }, "|source|text"},
        {[] { proxyThrowExecuteComException(makeException("s", "t"), 5); }, "|s|t" + context},
        {[] { proxyThrowExecuteComException(makeException("s", "t"), 0); }, "|s|t"},
        {[] { proxyThrowExecuteComException({}, 0); }, context},
        {[] { throw makeException("s", "t", makeException("u", "v")); }, "|s|t|u|v" + context},
        {[] { throw std::runtime_error("secret"); }, "||unhandled exception" + context},
    };
    for (const auto& [action, error] : cases) {
        object->action = action;
        for (const uint32_t flags : {callMethod, callMethod | callQuiet}) {
            const outcomeS outcome = invoke(object, "act", flags);
            EXPECT_EQ(outcome.error, error);
            EXPECT_EQ(outcome.status, mzFailed);
            EXPECT_TRUE(outcome.value.isEmpty());
        }
    }
}

TEST_F(proxyObject, aMemberWithoutAResultLeavesNoneAndMayCallItsObjectAgain) {
    object->action = [&] { EXPECT_EQ(call(object, "inherited").value, 12); };
    const outcomeS outcome = call(object, "act");
    EXPECT_EQ(outcome.status, mzOk);
    EXPECT_TRUE(outcome.value.isEmpty());
}

TEST_F(proxyObject, noResultIsTheEmptyValue) {
    object->action = [] {};
    const mzComVariantC none = call(object, "act").value;
    EXPECT_EQ(none, mzComVariantC());
    mzComVariantArrayC list = mzComVariantArrayC::of(1);
    list[0] = none;
    EXPECT_TRUE(list[0].isEmpty());
    int32_t number = 7;
    EXPECT_EQ(callByNameT(object, "act", callMethod, number), mzOk);
    EXPECT_EQ(number, 0);
}

TEST_F(proxyObject, theResultMayHoldTheOnlyReferenceToTheObject) {
    for (const char* name : {"inherited", "nothing"}) {
        auto* alone = new sampleS;
        mzComVariantC result = alone;
        mzComPtrT<mzIException> error;
        alone->invokeByName(name, callMethod, {}, result, error);
        EXPECT_FALSE(result.isObject());
    }
}

TEST_F(proxyObject, logsEveryCall) {
    const auto logOf = [&](int32_t level, const char* name, uint32_t flags) {
        logFrom(level);
        invoke(object, name, flags);
        return logged();
    };
    EXPECT_THAT(logOf(logTrace, "size", callPropertyGet),
                ElementsAre("10000 called invokebyname with name=size,flags=2",
                            "5000 called invokebyname in correct thread=size,flags=2", "10000 invokebyname ok"));
    EXPECT_THAT(logOf(logInfo, "%2", callMethod | callQuiet),
                ElementsAre("10000 called invokebyname with name=%2,flags=257"));

    const std::string failed = "10000 invokebyname failed: 'act' on object 'sampleS', runtime error";
    object->action = [] { proxyThrowExecuteException("text", "source"); };
    EXPECT_THAT(logOf(logInfo, "act", callMethod), ElementsAre(_, "10000 execute exception s=source,d=text", failed));
    object->action = [] { proxyThrowExecuteException("text", "source", 0); };
    EXPECT_THAT(logOf(logInfo, "act", callMethod), ElementsAre(_, "10000 execute exception s=source,d=text"));
    object->action = [] { throw 1; };
    EXPECT_THAT(logOf(logInfo, "act", callMethod), ElementsAre(_, "10000 unhandled exception", failed));
}

TEST_F(proxyObject, aPropertyCalledAsAMethodCallsTheDefaultMemberOfItsObject) {
    object->child = make<listS>();
    EXPECT_EQ(call(object, "child", 1).value, 20);
    EXPECT_THAT(call(object, "child").error, StartsWith("|'child' is not member of object 'sampleS'|"));
    object->child = 3;
    const outcomeS plain = call(object, "child");
    EXPECT_EQ(plain.status, mzNoMember);
    EXPECT_TRUE(plain.value.isEmpty());
}

TEST_F(proxyObject, anIndexedWriteGoesToTheDefaultPropertyOfTheElement) {
    object->child = make<listS>();
    EXPECT_EQ(invoke(object, "childAt", callPropertySet, 1, "value").value, 21);
    EXPECT_EQ(invoke(object, "childAt", callPropertySet, 2, "value").status, mzNoMember);
    EXPECT_EQ(invoke(object, "childAt", callPropertySet, 1, "one", "too many").status, mzNoMember);
    EXPECT_EQ(invoke(object, "nothing", callPropertySet, 1, "value").status, mzNoMember);
}

TEST_F(proxyObject, theObjectThatTheDefaultMethodGivesTakesWhatNoMemberFits) {
    const auto front = make<holderC>(make<holderC>(object));
    EXPECT_EQ(call(front, "pair", 1, 2).value, 4);
    EXPECT_EQ(invoke(front, "size", callPropertyGet).value, 5);
    EXPECT_EQ(invoke(front, "size", callPropertySet, 1).value, 6);

    object->action = [] { proxyThrowExecuteException("dropped", "dropped"); };
    EXPECT_EQ(call(front, "act").error, "|'act' is not member of object 'holderC'|Object call error");
}

TEST_F(proxyObject, aRingOfDefaultMembersEnds) {
    const auto first = make<holderC>(0), second = make<holderC>(first);
    for (const auto& next : {first, second}) {
        first->held = next;
        for (const char* name : {"nothing", "", "held"})
            for (const uint32_t kind : {callMethod, callPropertyGet, callPropertySet}) {
                EXPECT_EQ(invoke(first, name, kind, 1).status, mzNoMember);
                EXPECT_EQ(invoke(first, name, kind, 1, 2).status, mzNoMember);
            }
    }
    first->held.clear();
}

TEST_F(proxyObject, aRingEndsThatCopiesTheCallAndHasTwoWaysRound) {
    for (const char* name : {"nothing", ""}) EXPECT_EQ(call(make<ringS>(), name, 1).status, mzNoMember);
}

TEST_F(proxyObject, aMemberThatIsCalledThroughAnotherObjectMayRepeatThatCall) {
    const auto front = make<holderC>(object);
    int32_t rounds = 0;
    object->action = [&] {
        if (++rounds == 20) return;
        EXPECT_EQ(call(front, "act").status, mzOk);
    };
    EXPECT_EQ(call(front, "act").status, mzOk);
    EXPECT_EQ(rounds, 20);
}

TEST_F(proxyObject, isCastThroughEveryBaseOfARecord) {
    const proxyClassDescriptor* const bases[] = {&listS::staticClassInfo(), &baseS::staticClassInfo(), nullptr};
    proxyClassDescriptor record = sampleS::staticClassInfo();
    record.bases = bases;
    EXPECT_EQ(proxyCastToClass("baseS", record, object.get()), static_cast<baseS*>(object.get()));
    EXPECT_EQ(proxyCastToClass("holderC", record, object.get()), nullptr);
}
