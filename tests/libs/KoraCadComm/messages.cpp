/*
 * Checks how messages and errors reach the user, and the text helpers beside them. Errors go to
 * the extended message interface if the framework has it, otherwise to the plain one as text.
 */
#include "libs/KoraCadComm/messages.h"

#include "libs/KoraCore/loader/calls/exception.h"
#include "tests/libs/KoraCadComm/host.h"

using messages = cadCommTestC;

TEST_F(messages, goToTheBestInterfaceThatTheFrameworkOffers) {
    const mzComPtrT<mzIException> error = makeException("outer", "first", makeException("inner", "second"));
    play("framework text"); // what the host answers does not count
    EXPECT_TRUE(displayMessage("hello"));
    EXPECT_TRUE(displayException(error));
    EXPECT_THAT(hostCalls(), ElementsAre("text(hello)", "exception(outer: first)"));

    play("query mzIComAppMessageIfaceExt");
    EXPECT_TRUE(displayException(error));
    // As plain text the whole chain of exceptions is written out, each source and text after a
    // line feed.
    EXPECT_THAT(hostCalls(), ElementsAre("text(\nouter\nfirst\ninner\nsecond)"));

    for (const char* fault : {"query mzIComAppMessageIface", "appFramework"}) {
        play(fault);
        EXPECT_FALSE(displayMessage("hello"));
        EXPECT_FALSE(displayException(error));
        // No exception means nothing to show, which is a success even without a framework.
        EXPECT_TRUE(displayException({}));
        EXPECT_THAT(hostCalls(), IsEmpty());
    }
}

TEST_F(messages, theLastExceptionIsLoggedShownAndKept) {
    setLastException({});
    EXPECT_FALSE(displayLastInvokeException());
    EXPECT_THAT(takeJournal(), ElementsAre("log 40000 unknown invoke exception"));

    setLastException(makeException("source", "text"));
    EXPECT_TRUE(displayLastInvokeException());
    EXPECT_THAT(takeJournal(), ElementsAre("log 40000 \nsource\ntext", "host exception(source: text)"));
    // Showing the exception does not clear it.
    EXPECT_TRUE(getLastException());
}

TEST_F(messages, aTextThatCannotBeConvertedComesBackAsItIs) {
    mzComStringC out;
    // The text is written as bytes in the last set and read back in the first. U+00C3 and U+00A4
    // become the bytes C3 A4, which are "ä" in UTF-8. "Ж" below has no byte in ISO-8859-1, so it
    // fails.
    EXPECT_EQ(convertString("UTF-8", u"Ã¤", "ISO-8859-1", out), 1);
    EXPECT_EQ(out, u"ä");

    EXPECT_EQ(convertString("UTF-8", u"Ж", "ISO-8859-1", out), 0);
    EXPECT_EQ(out, u"Ж");
    EXPECT_EQ(convertString("no such set", "second", "UTF-8", out), 0);
    EXPECT_EQ(out, "second");
    play("create mzICharsetFactory");
    EXPECT_EQ(convertString("UTF-8", "third", "UTF-8", out), 0);
    EXPECT_EQ(out, "third");
}

TEST_F(messages, versionText) { EXPECT_EQ(formatVersionText(1, 2, -3, 4), "1.2.-3 Build 4"); }
