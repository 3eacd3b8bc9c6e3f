#include "libs/KoraCore/loader/calls/symbols.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

using symbols = standInTestC;

TEST_F(symbols, areCreatedThroughTheEngineAndWrittenThroughTheirDefaultProperty) {
    EXPECT_TRUE(symbolValue(mzComVariantC::createSymbol()).isEmpty());
    const mzComPtrT<mzScriptSymbolRefI> symbol = mzComVariantC::createSymbol(1);
    EXPECT_EQ(symbolValue(symbol), 1);
    EXPECT_EQ(setSymbolValue(symbol, "two"), mzOk);
    EXPECT_EQ(symbolValue(symbol), "two");
    EXPECT_EQ(toSymbolRef(symbol), symbol);
    EXPECT_TRUE(isSymbolReference(symbol));
    EXPECT_FALSE(isSymbolReference(make<proxyObjectC>()));
}

TEST_F(symbols, noSymbolHasNoValue) {
    mzComVariantC value = 1;
    EXPECT_EQ(symbolFlags({}), 0u);
    EXPECT_TRUE(symbolValue({}).isEmpty());
    EXPECT_EQ(getSymbolValue({}, value), mzFailed);
    EXPECT_EQ(setSymbolValue({}, value), mzFailed);
}

TEST_F(symbols, eachWalkStopsAtItsOwnPlace) {
    const mzComVariantC text = "text", mute = make<proxyObjectC>(), holder = make<holderC>(text);
    const mzComVariantC inner = make<variableS>(holder, 0u), outer = make<variableS>(inner, 0u);
    const mzComVariantC reference = make<variableS>(outer), toText = make<variableS>(text);
    const struct {
        const char* name;
        mzComVariantC start, dereferenced, fully, innermost, object, defaultValue;
    } cases[] = {
        {"text", text, text, text, text, text, text},
        {"no default member", mute, mute, mute, mute, mute, {}},
        {"reference to text", toText, text, text, text, toText, text},
        {"no reference", outer, outer, holder, inner, holder, text},
        {"chain", reference, outer, holder, inner, holder, text},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.name);
        EXPECT_EQ(each.start.dereferenced(), each.dereferenced);
        EXPECT_EQ(each.start.dereferencedFully(), each.fully);
        EXPECT_EQ(each.start.innermostSymbol(), each.innermost);
        EXPECT_EQ(each.start.resolvedDispatchValue(), each.object);
        EXPECT_EQ(each.start.defaultValue(), each.defaultValue);
    }
    EXPECT_EQ(resolveSymbolObject(reference.toIDispatchC()), holder);
    EXPECT_EQ(resolveDefaultValue(reference.toIDispatchC()), text);
}

TEST_F(symbols, everyWalkEndsInARing) {
    const auto first = make<variableS>(0), second = make<variableS>(first);
    first->held = second;
    const mzComVariantC start = make<variableS>(first);
    for (const auto walk : {&mzComVariantC::dereferencedFully, &mzComVariantC::innermostSymbol,
                            &mzComVariantC::resolvedDispatchValue, &mzComVariantC::defaultValue})
        EXPECT_EQ((start.*walk)(), first);
    first->held.clear();
}
