#include "libs/KoraCore/loader/values/path.h"

#include "tests/libs/platform/fixtures.h"
#include "tests/standIn.h"

namespace {

mzComStringC native(std::u16string_view path) { return mzComStringC(platform::nativePath(path)); }

TEST(path, joinsWithOneSeparator) {
    EXPECT_EQ(mzComPathC("a").join("b").toString(), native(u"a/b"));
    EXPECT_EQ(mzComPathC("a/").join("b").toString(), "a/b");
    EXPECT_EQ(mzComPathC("a\\").join("b").toString(), "a\\b");
    EXPECT_EQ(mzComPathC().join("b").toString(), "b");
}

TEST(path, takesEitherSeparatorAndNoDamagedName) {
    const scratchFolderC folder;
    const mzComStringC file(folder.write(u"Ж/ä", ""));
    EXPECT_TRUE(mzComPathC(mzComStringC(file).replace("/", "\\")).isFile());
    EXPECT_FALSE(mzComPathC(file + mzComStringC("\0x", 2)).remove());
    EXPECT_FALSE(mzComPathC(file + u"\xD800").exists());
    EXPECT_FALSE(mzComPathC().exists());
}

TEST(path, whatTheServiceDoesNotAnswerIsFalseOrEmpty) {
    mzComPathC path("a");
    EXPECT_EQ(path.operation2(), mzFailed);
    EXPECT_FALSE(path.test6() || path.test7() || path.test14());
    EXPECT_EQ(path.text10() + path.text16() + path.text17() + path.path15().toString() + path.path18().toString(), "");
    EXPECT_EQ(path.toString(), "a");
}

void expectIndependentCopies() {
    const mzComPathC original("a");
    mzComPathC copy = original, assigned;
    const mzComPathC& same = assigned;
    assigned = copy;
    assigned = same;
    EXPECT_EQ(copy.toString(), "a");
    copy.tempDirectory();
    EXPECT_EQ(original.toString(), "a");
    EXPECT_EQ(assigned.toString(), "a");
}

void expectTemporaryNamesIn(const mzComStringC& folder) {
    mzComPathC path("a"), other;
    path.tempDirectory();
    EXPECT_EQ(path.toString(), folder);
    path.tempFileName("pre", ".txt");
    other.tempFileName("pre", ".txt");
    EXPECT_TRUE(path.toString().startsWith(mzComPathC(folder).join("pre").toString()));
    EXPECT_TRUE(path.toString().endsWith(".txt"));
    EXPECT_NE(path.toString(), other.toString());
    EXPECT_FALSE(path.exists());
}

TEST(path, withTheExtension) {
    expectIndependentCopies();
    expectTemporaryNamesIn(mzComStringC(platform::temporaryFolder()));
}

// Such an engine never releases a path, so the process has to end before anybody looks for leaks.
TEST(pathDeathTest, withoutTheExtension) {
    const auto checks = [] {
        play("query mzIPathService2");
        expectIndependentCopies();
        const scopedVariableC first(u"TMP", u"first"), second(u"TEMP", u"second");
        expectTemporaryNamesIn("first");
        first.set(std::nullopt);
        expectTemporaryNamesIn("second");
        second.set(std::nullopt);
        expectTemporaryNamesIn("");
        std::_Exit(HasFailure());
    };
    useFreshProcess();
    EXPECT_EXIT(checks(), testing::ExitedWithCode(0), "");
}

} // namespace
