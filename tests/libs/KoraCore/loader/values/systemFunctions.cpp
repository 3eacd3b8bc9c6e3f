#include "libs/KoraCore/loader/values/systemFunctions.h"

#include "libs/KoraCore/loader/values/log.h"
#include "tests/libs/platform/fixtures.h"
#include "tests/standIn.h"

namespace {

using namespace KoraCadSystem;

class systemFunctions : public standInTestC {
protected:
    const scratchFolderC scratch;
    const mzComStringC folder{scratch.path()};
    const mzComStringC file{scratch.write(u"Ж.txt", "a\r\n\x1A\n")};
    const mzComStringC missing{scratch / u"ä.txt"};
};

TEST_F(systemFunctions, tellFilesFromFolders) {
    EXPECT_TRUE(fileExists(file) && pathExists(folder));
    EXPECT_FALSE(fileExists(folder) || pathExists(file));
    EXPECT_FALSE(fileExists(missing) || pathExists(missing));
}

TEST_F(systemFunctions, copyAndDelete) {
    EXPECT_FALSE(copyFile(missing, folder + "/other"));
    EXPECT_FALSE(copyFile(file, file));
    EXPECT_TRUE(copyFile(file, missing));
    EXPECT_EQ(platform::readFile(missing.toStdWString()), "a\r\n\x1A\n");

    EXPECT_FALSE(deleteFile(folder));
    EXPECT_TRUE(deleteFile(file));
    EXPECT_FALSE(deleteFile(file));
    EXPECT_FALSE(fileExists(file));
}

TEST_F(systemFunctions, nameThisModule) {
    EXPECT_TRUE(currentModulName().startsWith("frameworkTests"));
    EXPECT_TRUE(currentModulPath().endsWith(currentModulName()));
    EXPECT_TRUE(fileExists(currentModulPath()));
}

TEST_F(systemFunctions, logAtTheTraceLevelOnly) {
    const scopedVariableC variable(u"KORA_PLACE", u"here");
    const auto callAll = [&] {
        resolveEnvironment("%KORA_PLACE%/a");
        fileExists(file);
        pathExists(file);
        copyFile(file, missing);
        deleteFile(missing);
        translateString("word");
        currentModulName();
        currentModulPath();
    };
    standIn().setLogLevel(logTrace + 1, true);
    callAll();
    const mzComStringC name = currentModulName(), path = currentModulPath();
    EXPECT_THAT(takeJournal("log"), testing::IsEmpty());

    standIn().setLogLevel(logTrace, true);
    callAll();
    std::vector<std::string> expected;
    for (const mzComStringC& entry : std::vector<mzComStringC>{
             "Resolve Input =%KORA_PLACE%/a", "Resolve Output=here/a", "FileExists:" + file + "=1",
             "PathExists:" + file + "=0", "CopyFile:" + file + "->" + missing + "=1", "deleteFile:" + missing + "=1",
             "Translate 'word'->'word'", "CurrentModulName=" + name, "CurrentModulPath=" + path})
        expected.push_back("log 5000 " + entry.toStdString());
    EXPECT_EQ(takeJournal("log"), expected);
}

} // namespace
