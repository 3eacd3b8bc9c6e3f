#include "libs/KoraCore/loader/proxy/callAdapter.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

class typesC : public proxyClassT<typesC> {
public:
    static constexpr namesS names{"typesC"};
    static const proxyMethodEntry members[];

    template<class T>
    T echo(const T& value) const {
        return value;
    }
    uint32_t count(proxyAutoParaListC& args) { return uint32_t(args.count()); }
    int32_t intAt(proxyAutoParaListC& args) { return args[args[0].toInt(false)].toInt(false); }

    void bump(int32_t& number, mzComStringC& text) {
        ++number;
        text += "!";
    }
    void bumpThenFail(int32_t& number) {
        ++number;
        proxyThrowExecuteException("failed", "bump");
    }
    void fillFrom(int32_t& number, const mzComPtrT<mzIDispatch>&) { number = 1; }
    void ignore(const mzComVariantC&, const mzComStringC&) {}
};

const proxyMethodEntry typesC::members[] = {
    method<&typesC::echo<int32_t>>("int"),
    method<&typesC::echo<bool>>("bool"),
    method<&typesC::echo<double>>("double"),
    method<&typesC::echo<mzComStringC>>("string"),
    method<&typesC::echo<mzComVariantC>>("any"),
    method<&typesC::echo<mzComVariantArrayC>>("list"),
    method<&typesC::echo<mzComPtrT<mzIDispatch>>>("dispatch"),
    method<&typesC::echo<mzComPtrT<mzIUnknown>>>("unknown"),
    method<&typesC::echo<mzComPtrT<mzScriptSymbolRefI>>>("symbol"),
    method<&typesC::echo<mzIDispatchC>>("client"),
    method<&typesC::count>("count"),
    method<&typesC::intAt>("intAt"),
    method<&typesC::bump>("bump"),
    method<&typesC::bumpThenFail>("bumpThenFail"),
    method<&typesC::fillFrom>("fill"),
    method<&typesC::ignore>("fill"),
    {},
};

class callAdapter : public standInTestC {
protected:
    const mzComPtrT<typesC> object = make<typesC>();
};

} // namespace

TEST_F(callAdapter, readsAndWritesEveryType) {
    const mzComVariantC other = make<proxyObjectC>();
    const mzComVariantC list = mzComVariantArrayC::of(1, "two");
    const mzComVariantC plainVariable = make<variableS>(5, 0u);
    const struct {
        const char* member;
        mzComVariantC argument, result;
    } cases[] = {
        {"int", -7, -7},
        {"int", "12", 12},
        {"int", make<holderC>(make<holderC>(3)), 3},
        {"bool", true, true},
        {"bool", 2, true},
        {"bool", "0", false},
        {"double", 1.5, 1.5},
        {"double", 2, 2.0},
        {"string", "text", "text"},
        {"string", 12, "12"},
        {"string", make<holderC>("inside"), "inside"},
        {"string", {}, ""},
        {"string", mzComVariantC::createSymbol(), ""},
        {"list", list, list},
        {"list", make<holderC>(list), list},
        {"any", {}, {}},
        {"any", plainVariable, plainVariable},
        {"dispatch", other, other},
        {"dispatch", make<variableS>(other), other},
        {"unknown", other, other},
        {"symbol", plainVariable, plainVariable},
        {"client", other, other},
    };
    for (const auto& [member, argument, result] : cases) {
        SCOPED_TRACE(testing::Message() << member << " of " << testing::PrintToString(argument));
        const outcomeS outcome = call(object, member, argument);
        EXPECT_EQ(outcome.error, "");
        EXPECT_EQ(outcome.value, result);
        EXPECT_EQ(outcome.value.typeName(), result.typeName());
    }
}

TEST_F(callAdapter, turnsDownWhatCannotBeConvertedAndNamesTheTypes) {
    const mzComVariantC other = make<proxyObjectC>();
    const struct {
        const char* member;
        mzComVariantC argument;
        const char* signature;
    } cases[] = {
        {"int", "twelve", "int int(int)"},
        {"int", make<holderC>("twelve"), "int int(int)"},
        {"bool", "perhaps", "bool bool(bool)"},
        {"double", "much", "double double(double)"},
        {"string", mzComVariantArrayC::of(1), "string string(string)"},
        {"string", other, "string string(string)"},
        {"string", make<variableS>(other), "string string(string)"},
        {"int", other, "int int(int)"},
        {"bool", other, "bool bool(bool)"},
        {"double", other, "double double(double)"},
        {"list", other, "mzComVariantArrayC list(mzComVariantArrayC)"},
        {"dispatch", 1, "object dispatch(object)"},
        {"unknown", makeException("", ""), "object unknown(object)"},
        {"symbol", other, "object symbol(object)"},
        {"client", {}, "mzIDispatchC client(mzIDispatchC)"},
        {"bumpThenFail", 1, "void bumpThenFail(int)"},
    };
    for (const auto& [member, argument, signature] : cases) {
        const outcomeS outcome = call(object, member, argument);
        EXPECT_EQ(outcome.status, mzFailed) << member;
        EXPECT_THAT(outcome.error, EndsWith("|type mismatch on parameter 1\ncandidates are:\ncall "s + signature));
    }
    EXPECT_THAT(call(object, "any").error, EndsWith("call any any(any)"));
    EXPECT_THAT(call(object, "list").error, EndsWith("call mzComVariantArrayC list(mzComVariantArrayC)"));
}

TEST_F(callAdapter, theWholeListTakesAnyNumberOfArguments) {
    EXPECT_EQ(call(object, "count").value, 0);
    EXPECT_EQ(call(object, "intAt", 7, 1, 2, 3, 4, 5, 6, 70).value, 70);
    EXPECT_EQ(call(object, "intAt", 8, 1, 2, 3, 4, 5, 6, 7, 80).value, 80);
    EXPECT_THAT(call(object, "intAt", 2, 1).error,
                EndsWith("|type mismatch on parameter 3\ncandidates are:\ncall int intAt(list of any)"));
}

TEST_F(callAdapter, writesArgumentsByReferenceBack) {
    const auto number = mzComVariantC::createSymbol(41), text = mzComVariantC::createSymbol("go");
    EXPECT_EQ(call(object, "bump", number, text).status, mzOk);
    EXPECT_EQ(symbolValue(number), 42);
    EXPECT_EQ(symbolValue(text), "go!");

    EXPECT_EQ(call(object, "bumpThenFail", number).status, mzFailed);
    EXPECT_EQ(symbolValue(number), 43);
}

TEST_F(callAdapter, aVariableThatIsUnsetOrOfAnotherKindStartsAtTheDefault) {
    const auto number = mzComVariantC::createSymbol("41"), text = mzComVariantC::createSymbol();
    EXPECT_EQ(call(object, "bump", number, text).status, mzOk);
    EXPECT_EQ(symbolValue(number), 1);
    EXPECT_EQ(symbolValue(text), "!");
}

TEST_F(callAdapter, anOverloadThatIsTurnedDownLeavesTheVariableAlone) {
    const auto variable = mzComVariantC::createSymbol("kept");
    EXPECT_EQ(call(object, "fill", variable, "no object").status, mzOk);
    EXPECT_EQ(symbolValue(variable), "kept");
}

TEST_F(callAdapter, aFailedWriteBackIsTheErrorOfTheCall) {
    const auto constant = make<variableS>(1), text = make<variableS>("kept");
    constant->writable = false;
    for (const uint32_t flags : {callMethod, callMethod | callQuiet}) {
        const outcomeS outcome = invoke(object, "bump", flags, constant, text);
        EXPECT_EQ(outcome.status, mzFailed);
        EXPECT_THAT(outcome.error, HasSubstr("' on object 'typesC'|type mismatch on parameter 1\n"));
        EXPECT_EQ(text->held, "kept");
    }
}

TEST(argumentList, remembersTheIndexThatWasAskedForLast) {
    proxyAutoParaListC list(mzComVariantArrayC::of(1, make<proxyObjectC>()));
    EXPECT_EQ(list.lastIndex(), -1);
    EXPECT_FALSE(list[0].isObject());
    EXPECT_TRUE(list[1].isObject());
    for (const int32_t index : {2, -1}) {
        EXPECT_THROW(list[index], proxyAutoTypeCastExceptionC);
        EXPECT_EQ(list.lastIndex(), index);
    }
}

TEST(argumentList, turnsBackIntoAnArray) {
    const mzComVariantC holder = make<holderC>(2), variable = make<variableS>(holder);
    proxyAutoParaListC list(mzComVariantArrayC::of(1, variable));
    EXPECT_EQ(list.toVariantArray().count(), 2u);
    EXPECT_EQ(list.toVariantArray()[1], variable);
    EXPECT_EQ(list.toVariantArray(proxyAutoParaListC::dereferenced)[1], holder);
    EXPECT_EQ(list.toVariantArray(proxyAutoParaListC::defaultValues)[1], 2);
}
