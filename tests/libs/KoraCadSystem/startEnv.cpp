/*
 * Covers the search for start.env upwards from a module, the reading of its sections and the
 * conditions in their headers. load writes a text into the scratch folder, empties the store,
 * reads the file as a module three folders below would, and returns the definitions in one line.
 * isActive builds on it to ask whether a header lets the definition below it count. Values are
 * stored unexpanded, so tests of their meaning go through expanded.
 */
#include "libs/KoraCadSystem/startEnv.h"

#include "tests/libs/KoraCadSystem/emptyStore.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

class startEnv : public emptyStoreC {
protected:
    // What a module three folders below a start.env of this text finds, as "name=value|" for each definition.
    std::string load(std::string_view text) const {
        // The file is read once per store, so a second load in the same test would otherwise still
        // show the first text.
        mzSysTables::teardown();
        folder_.write(u"start.env", text);
        loadStartEnv(folder_ / u"bin/x86/64/module.dll");
        std::u16string found;
        for (const auto& [name, value] : mzSysTables::instance()->startEnvValues) {
            // The reader adds this entry itself, and its value differs with each scratch folder.
            if (name != u"dirofthisfile") found += name + u'=' + value + u'|';
        }
        return platform::toUtf8(found);
    }

    bool isActive(const std::string& header) const { return load(header + "\na=1") == "a=1|"; }

    // Lives as long as one test, so other files written there stay for later loads.
    const scratchFolderC folder_;
    const std::string folderName_ = platform::toUtf8(folder_.path());
};

} // namespace

// A header or comment sign counts only in the first column, so " ;c=3" defines a name. Spaces
// around the equals sign are kept, a carriage return vanishes even inside a value, and \x1A ends
// the text. A byte order mark spoils the first header, leaving just b=2. Of a name defined twice
// the later value holds.
TEST_F(startEnv, readsDefinitionsAsWritten) {
    const std::string longValue(5000, 'v');
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"[ENVIRONS] rest\r\nA=$B\r\n\r\nb=x\ry", "a=$B|b=xy|"},
        {"[environs]\nA = b\na=b=c\n=e\nempty=", "a = b|a=b=c|=e|empty=|"},
        {"[environs]\n;a=1\n#b=2\n ;c=3\nno definition", " ;c=3|"},
        {"a=1\n [environs]\nb=2", ""},
        {"[environs]\na=1\n[other]\nb=2\n[environs]\nA=3", "a=3|"},
        {"\xEF\xBB\xBF[environs]\na=1\n[environs]\nb=2", "b=2|"},
        {"[environs]\na=1\x1A\nb=2", "a=1|"},
        {"[environs]\na=" + longValue + "\nb=2", "a=" + longValue + "|b=2|"},
    };
    for (const auto& [text, definitions] : cases) EXPECT_EQ(load(text), definitions) << text;
    // Beyond ASCII the file is taken to be in the system's local encoding.
    EXPECT_EQ(load(platform::toLocal(u"[environs]\na=90°")), "a=90°|");
}

TEST_F(startEnv, matchesPatternsAgainstTheProcessEnvironment) {
    // The asterisk inside the value shows that one in the middle of a pattern is an ordinary
    // character. It is a wildcard at either end, which is why nt*nt does not match.
    const scopedVariableC variable(u"Kora_Os", u"NT_Win*s_NT");
    // An unset variable is treated as empty, so an empty pattern and bare asterisks match it.
    for (const std::string condition : {"kora_os=nt_WIN*s_nt", "KORA_OS=*win*", "Kora_Os=nt*", "Kora_Os=*nt",
                                        "Kora_Os=*", "Kora_Unset=**", "Kora_Unset=", "Kora_Unset=*"})
        EXPECT_TRUE(isActive("[Environs(" + condition + ")] rest")) << condition;
    for (const std::string condition : {"Kora_Os=nt", "Kora_Os=win*", "Kora_Os=*win", "Kora_Os=*x*", "Kora_Os=nt*nt",
                                        "Kora_Os=", "Kora_Os", "=*", "", "DirOfThisFile=*kora*"})
        EXPECT_FALSE(isActive("[environs(" + condition + ")]")) << condition;
    EXPECT_FALSE(isActive("[environs(Kora_Os=*"));
}

TEST_F(startEnv, testsPathsAfterExpansion) {
    folder_.write(u"Sub/File", "");
    EXPECT_TRUE(isActive("[EXISTS($DirOfThisFile/Sub)]"));
    // The condition ends at the first ")]", and what follows is ignored. Were the last one taken,
    // no such path would exist.
    EXPECT_TRUE(isActive("[exists(%DirOfThisFile%\\Sub\\File)] )]"));
    // The last of these names an existing folder and fails merely for lack of the closing bracket.
    for (const auto* header : {"[exists($DirOfThisFile/none)]", "[exists()]", "[exists(", "[exists($DirOfThisFile)"})
        EXPECT_FALSE(isActive(header)) << header;
}

TEST_F(startEnv, includesAFileWhereItsHeaderStands) {
    folder_.write(u"Sub/More.env", "[environs]\na=included\nb=$DirOfThisFile");
    // The header is expanded with what has been read so far, here $sub. The included a replaces
    // the value but keeps its place.
    EXPECT_EQ(load("[environs]\nsub=$DirOfThisFile/Sub\na=top\n[include($sub/More.env)]"),
              "sub=$DirOfThisFile/Sub|a=included|b=$DirOfThisFile|");
    // DirOfThisFile is the including file's again once the include is over, and b is expanded
    // after that.
    EXPECT_EQ(expanded("$b", fromStartEnv), folderName_);
    // A header that cannot be followed still ends the section before it, so b and c are dropped.
    EXPECT_EQ(load("[environs]\na=1\n[include($DirOfThisFile/none)]\nb=2\n[include($DirOfThisFile)]\nc=3"), "a=1|");
}

TEST_F(startEnv, skipsOnlyAFileThatIsBeingRead) {
    // The detour through "./" shows that a file is recognised even when its path is spelled
    // differently.
    folder_.write(u"ring.env", "[environs]\na=ring\n[include($DirOfThisFile/./start.env)]\n"
                               "[include($DirOfThisFile/ring.env)]");
    const std::string includeRing = "\n[include($DirOfThisFile/ring.env)]\n";
    EXPECT_EQ(load("[environs]\na=top" + includeRing), "a=ring|");
    // The ring file has been read to its end by the second include and is read again. If it were
    // skipped for good, a would stay "top".
    EXPECT_EQ(load(includeRing + "[environs]\na=top" + includeRing), "a=ring|");
}

TEST_F(startEnv, readsOnlyTheNearestFileAndOnlyOnce) {
    folder_.write(u"bin/start.env", "[environs]\nnear=1");
    EXPECT_EQ(load("[environs]\nfar=1"), "near=1|");
    // This would find the farther file, but the store has already been loaded and keeps the nearer
    // one.
    loadStartEnv(folder_ / u"module.dll");
    EXPECT_EQ(expanded("$far $DirOfThisFile", fromStartEnv), "$far " + folderName_ + "/bin");
}

TEST_F(startEnv, searchesAgainFromTheInstallationFolder) {
    folder_.write(u"apps/start.env", "[environs]\na=parent");
    folder_.write(u"apps/inst/start.env", "[environs]\na=installation");
    const std::string first = "[environs]\na=first\nlib=$DirOfThisFile/lib\nTALVERO_INSTALLDIR=" + folderName_;
    // The last part of the path is dropped like a module's file name. With the closing slash the
    // search starts in inst, without it in apps.
    load(first + "/apps/inst/");
    // The definition of lib from the first file survives, but DirOfThisFile is now the folder of
    // the second.
    EXPECT_EQ(expanded("$a $lib", fromStartEnv), "installation " + folderName_ + "/apps/inst/lib");
    load(first + "/apps/inst");
    EXPECT_EQ(expanded("$a", fromStartEnv), "parent");
}

TEST_F(startEnv, isSwitchedOffByTheNumberOne) {
    // The number at the start of the value decides: " 01x" reads as 1, while "10" is ten and "yes"
    // is no number.
    for (const auto& [value, isRead] : {std::pair(u"1", false), {u" 01x", false}, {u"10", true}, {u"yes", true}}) {
        const scopedVariableC variable(u"TALVERO_NOSTARTENV", value);
        EXPECT_EQ(isActive("[environs]"), isRead) << platform::toUtf8(value);
    }
}

// The last part counts as the file, even in \\srv\share, which leaves no folder to search.
// Backslashes become slashes except the two that open a share, and the walk ends at the drive, the
// root or the share.
TEST_F(startEnv, walksUpToTheRootOrTheShare) {
    EXPECT_THAT(startEnvFolders(uR"(C:\p/bin\m.dll)"), ElementsAre(u"C:/p/bin", u"C:/p", u"C:"));
    EXPECT_THAT(startEnvFolders(u"/p/"), ElementsAre(u"/p", u""));
    EXPECT_THAT(startEnvFolders(uR"(\\srv\share\dir\m.dll)"), ElementsAre(uR"(\\srv/share/dir)", uR"(\\srv/share)"));
    for (const auto* path : {u"", u"m.dll", uR"(\\)", uR"(\\srv\share)"}) EXPECT_TRUE(startEnvFolders(path).empty());
}

TEST_F(startEnv, firstLookupFindsTheProductAboveThisModule) {
    // Nothing has called loadStartEnv here; the lookup itself has to start the search from this
    // module.
    const mzSysStringC product = expandLocked(u"$TALVERO", fromStartEnv);
    EXPECT_TRUE(platform::hostExecutable().starts_with(platform::nativePath(product + u"/tests/")));
}
