#include "ifaces/teamcenter/libs/api/startUp.h"

#include "libs/KoraCadComm/lifeCycle.h"
#include "libs/KoraCore/loader/values/systemFunctions.h"
#include "tests/ifaces/teamcenter/api/fixtures.h"

namespace {

class startUp : public teamcenterTestC {
protected:
    // Gives the libraries that it logged.
    std::vector<std::string> startWith(const std::string& setting) {
        writeSettings("[DLLSETTINGS]\n" + setting);
        standIn().setVariable("TALVERO", mzComStringC(folder.path()));
        logFrom(logTrace);
        initCore();
        KoraCadComm::KoraCadCommTerm();
        return takeJournal("log 5000 LoadLibrary(");
    }

    ~startUp() override { standIn().setVariable("TALVERO", product); }

    const mzComStringC product = KoraCadSystem::resolveEnvironment("%TALVERO%");
    const std::u16string client = u"libs/x86/64/custom/teamcenter/112";
    const scopedVariableC path{u"PATH", u"before"};
};

} // namespace

TEST_F(startUp, putsTheClientFolderInFrontOfThePath) {
    startWith("");
    EXPECT_EQ(platform::nativePath(*platform::environmentVariable(u"PATH")),
              platform::nativePath(folder / client) + platform::pathListSeparator() + u"before");
}

TEST_F(startUp, takesTheConfiguredEncodingOrElseTheLocalOne) {
    const mzComStringC local = messageOf("cp", platform::localCodePage());
    const std::pair<const char*, mzComStringC> cases[] = {
        {"", local}, {"string_encoding=Shift_JIS", "Shift_JIS"}, {"string_encoding=", local}};
    for (const auto& [setting, encoding] : cases) {
        startWith(setting);
        EXPECT_EQ(getTcStringEncoding(), encoding);
        EXPECT_EQ(comToTcString("alice"), "alice");
    }
}

TEST_F(startUp, preloadsTheLibrariesOnRequestAndPassesOverBrokenOnes) {
    EXPECT_THAT(startWith("preload_teamcenter_dlls=1"), IsEmpty());

    const mzComStringC suffix(platform::moduleSuffix());
    for (const mzComStringC& name : {"a" + suffix, "b" + suffix.transformed(), "c" + suffix + ".txt"})
        folder.write(client + u"/" + name.toStdWString(), "no library");
    EXPECT_THAT(startWith(""), IsEmpty());
    EXPECT_THAT(startWith("preload_teamcenter_dlls=1"),
                ElementsAre(EndsWith(("a" + suffix + ")").toStdString()),
                            EndsWith(("b" + suffix.transformed() + ")").toStdString())));
}
