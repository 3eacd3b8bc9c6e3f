#include "libs/KoraCadComm/configFile.h"

#include "libs/KoraCadComm/persistentCounter.h"
#include "tests/libs/KoraCadComm/host.h"
#include "tests/libs/platform/fixtures.h"

#include <thread>

using namespace std::string_literals;
namespace fs = std::filesystem;

namespace {

const std::string utf16File = "\xFF\xFE[\0a\0]\0"s;

struct configFile : cadCommTestC {
    void write(std::string_view bytes) { folder.write(name, bytes); }
    std::string bytes() const { return platform::readFile(folder / name).value_or("no file"); }

    configFileC loaded() const {
        const configFileC file = createConfigFile();
        file.LoadConfig(path);
        return file;
    }

    const scratchFolderC folder;
    const std::u16string name = u"größe Ж.cfg";
    const mzComStringC path{folder / name};
};

using persistentCounter = configFile;

} // namespace

TEST_F(configFile, readsWhatAnEditorWroteBeforeTheServerRuns) {
    standIn().stopServer();
    write("\xEF\xBB\xBF[DLLSETTINGS] ; switches\r\n"
          "; hidden=1\r\n"
          "  aliases = ISO8859_1,cp1252;UTF8,utf-8  \r\n"
          "folder=\"C:\\users\\new\"\r\n"
          "empty=\r\n"
          "twice=1\r\n"
          "[other]\r\n"
          "twice=2\r\n"
          "[DLLSETTINGS]\r\n"
          "twice=3");
    const configFileC file = createConfigFile();
    EXPECT_EQ(file.LoadConfig(path), 1);
    EXPECT_EQ(file.GetEntry("DLLSETTINGS", "aliases"), "ISO8859_1,cp1252;UTF8,utf-8");
    EXPECT_EQ(file.GetEntry("DLLSETTINGS", "folder"), "\"C:\\users\\new\"");
    EXPECT_EQ(file.GetEntry("DLLSETTINGS", "empty", "default"), "");
    EXPECT_EQ(file.GetEntry("DLLSETTINGS", "twice"), "3");
    EXPECT_EQ(file.GetEntry("other", "aliases", "default"), "default");
    EXPECT_EQ(file.EntryExists("DLLSETTINGS", "empty"), 1);
    EXPECT_EQ(file.EntryExists("DLLSETTINGS", "; hidden"), 0);
}

TEST_F(configFile, withoutAFileEveryEntryHasItsDefault) {
    const configFileC file = createConfigFile();
    EXPECT_EQ(file.LoadConfig(path), 0);
    EXPECT_EQ(file.GetEntry("a", "b", "default"), "default");
    EXPECT_EQ(file.GetEntry("a", "b"), "");
}

TEST_F(configFile, withoutTheComponentEveryCallIsEmpty) {
    play("create tvxtools.config");
    const configFileC file = createConfigFile();
    EXPECT_EQ(file.AddEntry("a", "b", "c"), 0);
    EXPECT_EQ(file.GetEntry("a", "b", "default"), "");
    EXPECT_TRUE(getLastException());
    EXPECT_EQ(complaints(), complaintsS{});
}

TEST_F(configFile, aCarriageReturnAloneEndsALine) {
    write("[a]\nx=1\ry=2\r");
    const configFileC file = loaded();
    file.AddEntry("a", "x", "9");
    file.AddEntry("a", "z", "3");
    file.SaveConfig();
    EXPECT_EQ(bytes(), "[a]\nx=9\ny=2\rz=3\n");
}

TEST_F(configFile, anotherSpellingOfItsNameRevertsNothing) {
    write("[a]\nx=1\n");
    const configFileC file = loaded();
    write("[a]\nx=2\n");
    file.SetConfigName(mzComStringC(folder / (u"./" + name)));
    file.AddEntry("a", "y", "3");
    file.SaveConfig();
    EXPECT_EQ(bytes(), "[a]\nx=2\ny=3\n");
}

TEST_F(configFile, aNameWithANulOverwritesNoOtherFile) {
    write("[a]\nx=1\n");
    const configFileC file = createConfigFile();
    file.SetConfigName(mzComStringC(folder / (name + u"\0.other"s)));
    file.AddEntry("a", "x", "2");
    EXPECT_EQ(file.SaveConfig(), 0);
    EXPECT_EQ(bytes(), "[a]\nx=1\n");
}

TEST_F(configFile, savingChangesNoOtherLine) {
    write("\xEF\xBB\xBF; top\r\n[a]\r\nx = 1\r\nlatin=\xE4\r\n\r\n# about b\r\n[b]\r\n[broken\r\nempty=\r\ny=2");
    const configFileC file = loaded();
    file.AddEntry("a", "x", "9");
    file.AddEntry("a", "new", u"ä=b");
    file.AddEntry("b", "empty", "full");
    file.AddEntry("c", "z", "3");
    EXPECT_EQ(file.SaveConfig(), 1);
    EXPECT_EQ(bytes(),
              "\xEF\xBB\xBF; top\r\n[a]\r\nx = 9\r\nlatin=\xE4\r\nnew=ä=b\r\n\r\n# about b\r\n[b]\r\n[broken\r\n"
              "empty=full\r\ny=2\r\n[c]\r\nz=3\r\n");
}

TEST_F(configFile, anyTextSurvivesAsSectionKeyAndValue) {
    const std::u16string texts[] = {u"",
                                    u" ",
                                    u" padded\t",
                                    u"a=b",
                                    u"one\r\n[two]\nx=y",
                                    u"; no comment",
                                    u"#",
                                    u"[a]",
                                    u"größe Ж😀",
                                    u"\"quoted\"",
                                    u"u\"\\u0041\"",
                                    u"u\"\"",
                                    u"C:\\u0041\\",
                                    u"\xD800 alone",
                                    u"nul\0inside"s,
                                    u"\xFEFF",
                                    u"\\u12\n"};
    const configFileC file = loaded();
    for (const std::u16string& each : texts) {
        const mzComStringC text(each);
        file.AddEntry(text, text, "replaced");
        file.AddEntry(text, text, text);
    }
    ASSERT_EQ(file.SaveConfig(), 1);
    const configFileC again = loaded();
    for (const std::u16string& each : texts) {
        const mzComStringC text(each);
        EXPECT_EQ(again.GetEntry(text, text, "missing"), text);
    }
}

TEST_F(configFile, aMalformedEscapeIsText) {
    write("[a]\nx=u\"\\uZZZZ \\u0041 \\u00\"\ny=u\"");
    EXPECT_EQ(loaded().GetEntry("a", "x"), "\\uZZZZ A \\u00");
    EXPECT_EQ(loaded().GetEntry("a", "y"), "u\"");
}

TEST_F(configFile, savingKeepsWhatWasNeverLoaded) {
    write("[a]\nx=1\n");
    const configFileC stale = loaded(), unloaded = createConfigFile();
    unloaded.SetConfigName(path);
    unloaded.AddEntry("a", "x", "2");
    unloaded.AddEntry("a", "y", "3");
    unloaded.SaveConfig();
    stale.AddEntry("a", "z", "4");
    stale.SaveConfig();
    EXPECT_EQ(bytes(), "[a]\nx=2\ny=3\nz=4\n");

    stale.SetConfigName(mzComStringC(folder / u"copy.cfg"));
    stale.SaveConfig();
    EXPECT_EQ(platform::readFile(folder / u"copy.cfg"), bytes());
}

TEST_F(configFile, threadsThatSaveAtOnceLoseNothing) {
    const auto keyOf = [](int32_t thread, int32_t i) { return mzComStringC::number(thread * 100 + i); };
    std::vector<std::thread> threads;
    for (int32_t thread = 0; thread < 4; ++thread)
        threads.emplace_back([&, thread] {
            for (int32_t i = 0; i < 10; ++i) {
                const configFileC file = loaded();
                file.AddEntry("a", keyOf(thread, i), "1");
                EXPECT_EQ(file.SaveConfig(), 1);
            }
        });
    for (std::thread& thread : threads) thread.join();
    const configFileC file = loaded();
    for (int32_t i = 0; i < 40; ++i) EXPECT_EQ(file.EntryExists("a", keyOf(i / 10, i % 10)), 1) << i;
}

TEST_F(configFile, aFailedSaveLeavesTheFileAndCanBeRepeated) {
    write("[a]\nx=1\n");
    const configFileC file = loaded();
    file.AddEntry("a", "x", "2");
    const auto expectRefused = [&] {
        EXPECT_EQ(file.SaveConfig(), 0);
        EXPECT_TRUE(getLastException());
        EXPECT_EQ(bytes(), "[a]\nx=1\n");
        EXPECT_EQ(std::distance(fs::directory_iterator(folder.path()), {}), 1);
    };
    play("write settings");
    expectRefused();
    play("write settings", mzOk);

    fs::permissions(folder / name, fs::perms::owner_read);
    expectRefused();
    fs::permissions(folder / name, fs::perms::owner_read | fs::perms::owner_write);

    const fs::perms before = fs::status(folder / name).permissions();
    EXPECT_EQ(file.SaveConfig(), 1);
    EXPECT_EQ(bytes(), "[a]\nx=2\n");
    EXPECT_EQ(fs::status(folder / name).permissions(), before);
}

TEST_F(configFile, aFileThatCannotBeLoadedIsNotSavedOver) {
    write(utf16File);
    const configFileC file = createConfigFile();
    EXPECT_EQ(file.LoadConfig(path), 0);
    EXPECT_TRUE(getLastException());
    file.AddEntry("a", "x", "1");
    EXPECT_EQ(file.SaveConfig(), 0);
    EXPECT_EQ(bytes(), utf16File);
}

TEST_F(persistentCounter, startsAtItsDefaultOnlyWhenThereIsNoEntry) {
    EXPECT_EQ(PersistentCounterC(path, "runs", "first", 7).getExecutionCounter(), 7);
    EXPECT_EQ(PersistentCounterC(path, "runs", "first", 0).getExecutionCounter(), 7);
    EXPECT_EQ(PersistentCounterC(path, "runs", "second", -3).getExecutionCounter(), -3);
    EXPECT_EQ(bytes(), "[runs]\nfirst=7\nsecond=-3\n");
}

TEST_F(persistentCounter, countsInTheFile) {
    PersistentCounterC counter(path, "runs", "n", 0);
    const PersistentCounterC copy = counter;
    counter = 4;
    counter++;
    EXPECT_EQ(bytes(), "[runs]\nn=5\n");
    EXPECT_TRUE(copy >= 5);
    EXPECT_FALSE(copy >= 6);

    EXPECT_TRUE(counter.setExecutionCounter(INT32_MAX));
    counter++;
    EXPECT_EQ(int32_t(copy), INT32_MAX);
}

TEST_F(persistentCounter, neverOverwritesACountThatItCouldNotRead) {
    write("[runs]\nn=41\n");
    play("call EntryExists");
    play("call GetEntry");
    PersistentCounterC counter(path, "runs", "n", 0);
    counter++;
    EXPECT_EQ(bytes(), "[runs]\nn=41\n");
}

TEST_F(persistentCounter, storesWhateverTheHostAnswersForSuccess) {
    play("result AddEntry");
    play("result SaveConfig");
    EXPECT_TRUE(PersistentCounterC(path, "runs", "n", 0).setExecutionCounter(50));
    EXPECT_EQ(bytes(), "[runs]\nn=50\n");
}

TEST_F(persistentCounter, countsWhateverTheHostAnswersForALoad) {
    write("[runs]\nn=41\n");
    play("result LoadConfig");
    ASSERT_EQ(createConfigFile().LoadConfig(path), 0);
    PersistentCounterC(path, "runs", "n", 0)++;
    PersistentCounterC(path, "runs", "other", 7)++;
    EXPECT_EQ(bytes(), "[runs]\nn=42\nother=8\n");
}

TEST_F(persistentCounter, logsItsConstructionFirst) {
    const lines trace = traceOf([&] { PersistentCounterC(path, "runs", "n", 0).getExecutionCounter(); });
    EXPECT_EQ(trace.at(0), "5000 PersistentCounterC CTOR");
}

TEST_F(persistentCounter, resolvesItsFileNameOnce) {
    const scopedVariableC variable(u"COUNTER_FOLDER", folder.path());
    PersistentCounterC counter("%COUNTER_FOLDER%/" + mzComStringC(name), "runs", "n", 1);
    variable.set(folder / u"elsewhere");
    counter++;
    EXPECT_EQ(bytes(), "[runs]\nn=2\n");
}

TEST_F(persistentCounter, tellsWhenItCouldNotStoreAndLeavesTheFile) {
    write("[other]\nx=1\n");
    for (const char* fault :
         {"call SetConfigName", "call LoadConfig", "call AddEntry", "write settings", "create tvxtools.config"}) {
        SCOPED_TRACE(fault);
        begin();
        play(fault);
        PersistentCounterC counter(path, "runs", "n", 5);
        EXPECT_TRUE(getLastException());
        EXPECT_EQ(counter.getExecutionCounter(), 0);
        EXPECT_FALSE(counter.setExecutionCounter(6));
        EXPECT_TRUE(getLastException());
        EXPECT_EQ(bytes(), "[other]\nx=1\n");
        EXPECT_EQ(complaints().logged.size(), 2u);
    }
}
