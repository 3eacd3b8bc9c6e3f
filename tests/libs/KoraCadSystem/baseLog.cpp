/*
 * Checks the log file that the variable ENABLE_BASELOG names. Each test points the variable at a
 * file in a scratch folder, triggers log lines and reads them back through messages(). That also
 * checks the prefix of every line, so tests compare only what follows it.
 */
#include "libs/KoraCadSystem/baseLog.h"

#include "libs/KoraCadSystem/modules.h"
#include "libs/KoraCadSystem/singleton.h"
#include "tests/libs/platform/fixtures.h"

#include <gmock/gmock.h>

#include <cstring>
#include <sstream>
#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// -2147483647 has 11 characters and so fills the whole number column of the log.
struct loggedS : singletonT<loggedS, INT32_MIN + 1> {
    static constexpr const char* typeName = "struct loggedS";
};

// The members build on each other in this order: the folder, the file in it, the variable that
// names the file.
class baseLog : public testing::Test {
protected:
    // The messages, once each line is seen to begin with this process and thread.
    std::vector<std::string> messages() const {
        const std::string bytes = platform::readFile(file_).value_or("");
        // The file holds UTF-16, two bytes for each unit. A missing file gives an empty text and
        // so no messages.
        std::u16string text(bytes.size() / 2, 0);
        std::memcpy(text.data(), bytes.data(), 2 * text.size());
        char writer[32];
        // Two numbers of ten places in brackets and a space make 12 + 12 + 1 = 25 characters, the
        // length cut off below.
        std::snprintf(writer, sizeof writer, "[%10u][%10u] ", platform::processId(), platform::threadId());

        std::vector<std::string> found;
        std::istringstream lines(platform::toUtf8(text));
        for (std::string line; std::getline(lines, line);) {
            EXPECT_EQ(line.substr(0, 25), writer);
            found.push_back(line.substr(25));
        }
        return found;
    }

    const scratchFolderC folder_;
    const std::u16string file_ = folder_ / u"logs/base.log";
    const scopedVariableC switch_{u"ENABLE_BASELOG", file_};

    void SetUp() override { std::filesystem::create_directory(folder_ / u"logs"); }
};

} // namespace

TEST_F(baseLog, followsItsVariableFromCallToCall) {
    EXPECT_TRUE(baselog_enabled());
    // Unset and empty both switch the log off.
    for (const auto& off : {std::optional<std::u16string>(), std::optional<std::u16string>(u"")}) {
        switch_.set(off);
        EXPECT_FALSE(baselog_enabled());
        baselog_message(u"unheard");
    }
    EXPECT_FALSE(platform::pathExists(file_));
}

TEST_F(baseLog, recordsTheLifeOfASingletonAndAModulesCleanUp) {
    loggedS::teardown();
    loggedS::instance();
    // The second call finds the instance and writes no line, nor does the teardown before the
    // first.
    loggedS::instance();
    loggedS::teardown();
    baselog_global_cleanup(u"C:\\größe.dll");

    const std::string who =
        platform::toUtf8(u"struct loggedS [" + hostExecutableFileName() + u", " + hostExecutableBaseName() + u"]");
    EXPECT_THAT(messages(),
                ElementsAre("[-2147483647] SINGLETON INSTANTIATED " + who, "[-2147483647] SINGLETON DESTROYING " + who,
                            "[-2147483647] SINGLETON DESTROYED    " + who,
                            "[           ] GLOBAL CLEANUP OF      C:\\größe.dll"));
}

TEST_F(baseLog, replacesALongMessageAndAnnouncesALongName) {
    const std::string typeName(2048, 't');
    // 4070 characters are the most that fit; with the prefix that is a line of 4095. One more and
    // the failure line replaces the message, whereas a long type or module name is still written
    // after its failure line.
    baselog_message(std::u16string(4070, u'x'));
    baselog_message(std::u16string(4071, u'x'));
    baselog_singleton_changed(typeName.c_str(), nullptr, 5, singletonEventE::instantiated);
    baselog_global_cleanup(std::u16string(260, u'm'));
    EXPECT_THAT(messages(), ElementsAre(std::string(4070, 'x'), "baselog_message(): LOG FAILURE",
                                        "baselog_singleton_changed(): LOG FAILURE",
                                        HasSubstr("[          5] SINGLETON INSTANTIATED " + typeName),
                                        "baselog_global_cleanup(): LOG FAILURE", HasSubstr(std::string(260, 'm'))));
}

TEST_F(baseLog, triesAgainForAWhileAndThenLosesTheLine) {
    std::filesystem::remove(folder_ / u"logs");
    baselog_message(u"lost");
    // Must not start before "lost" has been given up, or that line could still find the folder.
    // The next message is tried for longer than the 50 ms and gets through.
    const std::jthread mender([&] {
        platform::sleep(50);
        std::filesystem::create_directory(folder_ / u"logs");
    });
    baselog_message(u"late");
    EXPECT_THAT(messages(), ElementsAre("late"));
}
