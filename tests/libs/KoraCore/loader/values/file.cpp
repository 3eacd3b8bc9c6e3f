#include "libs/KoraCore/loader/values/file.h"

#include "tests/libs/platform/fixtures.h"
#include "tests/standIn.h"

namespace {

TEST(file, isWrittenAndAppendedToAsUtf8) {
    const scratchFolderC folder;
    mzComFileC file{mzComStringC(folder / u"Ж.txt")};
    EXPECT_FALSE(file.exists());
    EXPECT_FALSE(file.open(mzFileModeE::read));
    for (const auto mode : {mzFileModeE::append, mzFileModeE::write, mzFileModeE::append}) {
        ASSERT_TRUE(file.open(mode));
        EXPECT_TRUE(file.isWritable());
        mzComTextStreamC stream(file);
        stream.write(u"ä");
        stream.writeLine("b");
        EXPECT_EQ(stream.status(), 0);
        EXPECT_EQ(file.close(), mzOk);
    }
    EXPECT_TRUE(file.exists());
    EXPECT_FALSE(file.isOpen());
    EXPECT_EQ(platform::readFile(folder / u"Ж.txt"), "\303\244b\n\303\244b\n");
}

TEST(file, isReadByCountsAndLines) {
    const scratchFolderC folder;
    mzComFileC file{mzComStringC(folder.write(u"a", "\303\244bc\r\n\nlong\nrest\n"))};
    ASSERT_TRUE(file.open(mzFileModeE::read));
    mzComTextStreamC stream(file);
    EXPECT_EQ(stream.read(2), u"äb");
    EXPECT_EQ(stream.readLine(), "c");
    EXPECT_EQ(stream.readLine(), "");
    EXPECT_EQ(stream.readLine(3), "lon");
    EXPECT_FALSE(stream.atEnd());
    EXPECT_EQ(stream.readAll(), "g\nrest\n");
    EXPECT_TRUE(stream.atEnd());
    EXPECT_EQ(stream.readLine(), "");

    stream.write("x");
    EXPECT_NE(stream.status(), 0);
}

TEST(file, aFolderOrNoNameCannotBeOpened) {
    const scratchFolderC folder;
    EXPECT_FALSE(mzComFileC(mzComStringC(folder.path())).open(mzFileModeE::read));
    mzComFileC unnamed;
    EXPECT_FALSE(unnamed.open(mzFileModeE::write));
    EXPECT_EQ(unnamed.close(), mzFailed);
    EXPECT_TRUE(mzComTextStreamC(unnamed).atEnd());
}

} // namespace
