/*
 * Checks what the platform layer does with POSIX processes, environment variables, file locks and
 * resource limits. Several tests change state of the whole process and undo it before they end,
 * since the tests after them may run in the same process.
 */
#include "tests/libs/platform/fixtures.h"

#include <csignal>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

TEST(posix, forkedChildHasItsOwnThreadIdAndIsDeadBeforeItIsCollected) {
    const uint32_t parentThread = platform::threadId();
    const pid_t child = fork();
    // An id remembered from before the fork would still be the parent's. _exit skips the exit
    // handlers and buffers inherited from the parent.
    if (child == 0)
        _exit(platform::threadId() != parentThread && platform::threadId() == platform::processId() ? 0 : 1);

    // Until waitpid collects it, the ended child still has an entry in the process table, and yet
    // it must count as dead. Collecting it first would remove the case under test.
    EXPECT_TRUE(eventually([&] { return !platform::isProcessAlive(child); }));
    int status = -1;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0);
}

TEST(posix, variableOfTheExactNameGoesFirst) {
    setenv("kora_case", "lower", 1);
    setenv("KORA_CASE", "upper", 1);
    EXPECT_EQ(platform::environmentVariable(u"KORA_CASE"), u"upper");
    EXPECT_EQ(platform::environmentVariable(u"kora_case"), u"lower");
    unsetenv("kora_case");
    unsetenv("KORA_CASE");
}

TEST(posix, foldersFollowTheEnvironment) {
    const scopedVariableC temporary(u"TMPDIR", u"/var/scratch"), home(u"HOME", u"/home/ada");
    // An empty value counts as not set, so the folder falls back to .config under HOME.
    const scopedVariableC configuration(u"XDG_CONFIG_HOME", u"");
    EXPECT_EQ(platform::temporaryFolder(), u"/var/scratch/");
    EXPECT_EQ(platform::userDataFolder(), u"/home/ada/.config");
    configuration.set(u"/settings");
    EXPECT_EQ(platform::userDataFolder(), u"/settings");
}

TEST(posix, appendFailsWhileTheFileIsHeld) {
    const scratchFolderC folder;
    const auto file = folder.write(u"log", "");
    // flock belongs to the open file description, so this handle blocks a second one even within
    // the same process; closing it ends the lock.
    const int holder = open(platform::toUtf8(file).c_str(), O_RDONLY);
    flock(holder, LOCK_EX);
    EXPECT_FALSE(platform::appendExclusively(file, "lost"));
    close(holder);
    EXPECT_TRUE(platform::appendExclusively(file, "kept"));
    EXPECT_EQ(platform::readFile(file), "kept");
}

TEST(posix, commandLineIsUtf8) {
    const char* argv[] = {"host", "gr\xC3\xBCn"};
    EXPECT_EQ(platform::commandLine(2, argv), (std::vector<std::u16string>{u"host", u"grün"}));
}

TEST(posix, aWriteThatFailsHalfWayLeavesTheOldFileAndNothingElse) {
    const scratchFolderC folder;
    const std::u16string file = folder.write(u"data", "old");
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered, so that it can be raised again afterwards.
    const rlimit tight{4, before.rlim_max};
    // SIGXFSZ would end the process by default; when it is ignored, the write fails with an error
    // instead.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &tight);
    const bool replaced = platform::replaceFile(file, "more than four bytes");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);

    EXPECT_FALSE(replaced);
    EXPECT_EQ(platform::readFile(file), "old");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 1);
}
