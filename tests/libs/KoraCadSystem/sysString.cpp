/*
 * Checks the string class on its edges: null pointers, comparison with and without case, repeated
 * replacement and positions beyond the end.
 */
#include "libs/KoraCadSystem/sysString.h"

#include <gtest/gtest.h>

TEST(sysString, takesNullForEmpty) {
    const char16_t* none = nullptr;
    // Null gives the empty text even when a length is passed with it.
    EXPECT_EQ(mzSysStringC(none) + mzSysStringC(none, 3) + mzSysStringC(static_cast<const char*>(nullptr)), u"");
    EXPECT_EQ(mzSysStringC(u"abc", 2) + mzSysStringC("cd"), u"abcd");
}

TEST(sysString, comparesAndFindsWithOrWithoutCase) {
    EXPECT_EQ(mzSysStringC::compare(u"Path", u"pATH", false), 0);
    // By code Z (0x5A) comes before a (0x61). Without case it is z against a, and the order turns
    // round.
    EXPECT_LT(mzSysStringC::compare(u"Z", u"a", true), 0);
    EXPECT_GT(mzSysStringC::compare(u"Z", u"a", false), 0);
    EXPECT_LT(mzSysStringC::compare(u"a", u"AB", false), 0);
    EXPECT_GT(mzSysStringC::compare(u"AB", u"a", false), 0);
    // Here true means that case is ignored, the reverse of the flag of compare and find.
    EXPECT_EQ(mzSysStringC::compareIgnoring(u"Path", u"pATH", true), 0);
    EXPECT_LT(mzSysStringC::compareIgnoring(u"Path", u"pATH", false), 0);
    EXPECT_EQ(mzSysStringC::find(u"xAbab", u"aB", false), 1u);
    EXPECT_EQ(mzSysStringC::find(u"xAbab", u"aB", true), mzSysStringC::npos);
    // @ and [ are the neighbours of A to Z in ASCII. Letters beyond ASCII are left as they are.
    EXPECT_EQ(mzSysStringC::toLower(u"@AZ[Ä"), u"@az[Ä");
}

// After each replacement the search begins anew, so four slashes shrink to one, and in "a a" the
// second round hits the a just inserted: "ab a", then "abb a". A count of -1 sets no limit, so it
// suits only replacements that use up what is searched for.
TEST(sysString, replacesFromTheStartAgainEachTime) {
    EXPECT_EQ(mzSysStringC::replace(u"a////b//", u"//", u"/", 0, -1, true), u"a/b/");
    EXPECT_EQ(mzSysStringC::replace(u"aAaA", u"a", u"-", 1, 2, false), u"a--A");
    EXPECT_EQ(mzSysStringC::replace(u"a a", u"a", u"ab", 0, 2, true), u"abb a");
    EXPECT_EQ(mzSysStringC::replace(u"a", u"", u"x", 0, -1, true), u"a");
    EXPECT_EQ(mzSysStringC::replace(u"a", u"a", u"x", 5, -1, true), u"a");

    mzSysStringC text = u"aAaA";
    text.replaceInPlace(u"a", u"-", 1, 2, false);
    EXPECT_EQ(text, u"a--A");
}

TEST(sysString, midStaysInsideTheText) {
    EXPECT_EQ(mzSysStringC::mid(u"abcd", 1, 2), u"bc");
    EXPECT_EQ(mzSysStringC::mid(u"abcd", 1), u"bcd");
    EXPECT_EQ(mzSysStringC::mid(u"abcd", 9), u"");
}
