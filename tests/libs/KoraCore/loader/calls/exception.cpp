#include "libs/KoraCore/loader/calls/exception.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

TEST(exception, hasTheCodeOneUnlessGivenAnother) {
    uint32_t code = 0;
    EXPECT_EQ(makeException("", "")->getCode(code), mzOk);
    EXPECT_EQ(code, 1u);
    make<mzComExceptionC>(17u, "source", "description")->getCode(code);
    EXPECT_EQ(code, 17u);
}

TEST(exception, growsAtTheEndOfItsChain) {
    const mzComPtrT<mzIException> error = makeException("A", "a", makeException("B", ""));
    EXPECT_EQ(error->appendInnerException(make<proxyObjectC>().get()), mzOk);
    EXPECT_EQ(error->appendInnerException(nullptr), mzOk);
    EXPECT_EQ(error->appendInnerException(makeException("C", "c").get()), mzOk);

    mzComStringC text = "old";
    EXPECT_TRUE(exceptionText(error, text, "\n"));
    EXPECT_EQ(text, "\nA\na\nB\n\nC\nc");
}

TEST(exception, refusesToCloseARing) {
    const mzComPtrT<mzIException> inner = makeException("B", "b");
    const mzComPtrT<mzIException> outer = makeException("A", "a", inner);
    for (const auto& target : {outer, inner})
        for (const auto& added : {outer, inner, makeException("C", "c", inner)})
            ASSERT_EQ(target->appendInnerException(added.get()), mzFailed);
    EXPECT_EQ(chainOf(outer), "|A|a|B|b");
}

TEST(exception, noErrorHasNoText) {
    mzComStringC text = "old";
    EXPECT_EQ(formatExceptionChain({}, text, "\n"), mzFailed);
    EXPECT_EQ(text, "old");
    EXPECT_FALSE(exceptionText({}, text, "\n"));
    EXPECT_EQ(text, "");
}
