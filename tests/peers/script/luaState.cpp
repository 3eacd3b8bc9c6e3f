#include "peers/script/luaState.h"

#include "peers/script/luaErrors.h"
#include "tests/standIn.h"

namespace {

struct luaState : standInTestC {
    luaStateC state;
    mzComVariantC result = "untouched";
    mzComPtrT<mzIException> error;
};

TEST_F(luaState, evaluatesAnExpression) {
    ASSERT_EQ(state.evaluate(u"{6 * 7, 'gr\u00F6\u00DFe'}", result, error), mzOk);
    EXPECT_EQ(result, mzComVariantC(mzComVariantArrayC::of(42, u"gr\u00F6\u00DFe")));
}

TEST_F(luaState, reportsAFailedExpressionAndGoesOn) {
    const std::pair<const char*, const char*> cases[] = {
        {"1 +", "Lua\nexpression:1: unexpected symbol near <eof>"},
        {"error('stop')", "Lua\nexpression:1: stop"},
        {"print", "Lua\na function cannot become a script value"},
        {"create('no.such')", "create\nCannot create an object of class 'no.such'\nLua\nraised at expression:1"},
    };
    for (const auto& [expression, text] : cases) {
        EXPECT_EQ(state.evaluate(expression, result, error), mzFailed) << expression;
        EXPECT_EQ(errorText(error), text);
        EXPECT_EQ(result, mzComVariantC("untouched"));
    }
    EXPECT_EQ(state.evaluate("1", result, error), mzOk);
}

TEST_F(luaState, keepsTheTextOfACppException) {
    EXPECT_EQ(state.protect([](lua_State*) { throw std::runtime_error("from C++"); }, error), mzFailed);
    EXPECT_EQ(errorText(error), "Lua\nfrom C++");
}

} // namespace
