/*
 * Exercises the platform layer through calls that name no particular system, from environment and
 * files to thread slots, modules and the clock. Files live in a scratch folder that is removed at
 * the end of a test, and the changed variable gets its former value back, so tests do not disturb
 * each other. Expected failures come back as false, null, nullopt or an empty text rather than as
 * exceptions.
 */
#include "tests/libs/platform/fixtures.h"

#include <ctime>
#include <thread>

using namespace std::literals;

namespace sample {
template<class T>
struct nestedT {};
} // namespace sample

TEST(environment, matchesNamesInAnyCaseAndKeepsValuesWhole) {
    // Long enough to outgrow a small fixed buffer, and with an equals sign that must not be taken
    // for the end of the name.
    const std::u16string longValue = std::u16string(5000, u'日') + u"=x";
    const scopedVariableC variable(u"Kora_Test", longValue);
    EXPECT_EQ(platform::environmentVariable(u"KORA_test"), longValue);
    EXPECT_EQ(platform::environmentVariable(u"Kora_Tes"), std::nullopt);
    EXPECT_EQ(platform::environmentVariable(u""), std::nullopt);

    variable.set(u"a=b");
    // The entry in the environment reads Kora_Test=a=b, so a search that merely compared
    // beginnings would find this name and return "b".
    EXPECT_EQ(platform::environmentVariable(u"Kora_Test=a"), std::nullopt);
    // Set to nothing and not set at all are different answers: an empty text here, nullopt after
    // the removal.
    variable.set(u"");
    EXPECT_EQ(platform::environmentVariable(u"Kora_Test"), u"");
    variable.set(std::nullopt);
    EXPECT_EQ(platform::environmentVariable(u"Kora_Test"), std::nullopt);
}

TEST(files, areAppendedToAndReadByteForByte) {
    const scratchFolderC folder;
    const std::u16string file = folder / u"größe日.log";
    // Carriage return, NUL and 0x1A are the bytes that text mode on Windows or C string handling
    // would change or stop at.
    const std::string bytes = "a\r\n\0\x1A"s + std::string(10000, 'x');
    EXPECT_FALSE(platform::pathExists(file));
    EXPECT_EQ(platform::readFile(file), std::nullopt);

    EXPECT_TRUE(platform::appendExclusively(file, bytes));
    // The backslash spelling must reach the same file, which the joined contents prove below.
    EXPECT_TRUE(platform::appendExclusively(folder.path() + u"\\größe日.log", "end"));
    EXPECT_EQ(platform::readFile(file), bytes + "end");

    EXPECT_TRUE(platform::pathExists(folder.path()));
    EXPECT_EQ(platform::readFile(folder.path()), std::nullopt);
    // Appending creates a missing file but not a missing folder.
    EXPECT_FALSE(platform::appendExclusively(folder / u"missing/file", "x"));
}

TEST(files, areReplacedUnderTheLongestNameAndLeaveTheirNeighboursAlone) {
    const scratchFolderC folder;
    // The name is shortened until the file system accepts it, and the successful attempt creates
    // the file with "old". A temporary name made by lengthening this one would therefore not fit.
    std::u16string name(255, u'n');
    while (!platform::appendExclusively(folder / name, "old")) name.pop_back();
    // It has the name that the new file would be given first, until it is whole.
    const std::string taken = std::to_string(platform::threadId()) + ".tmp";
    const std::u16string neighbour = folder.write(platform::fromUtf8(taken), "kept");

    EXPECT_TRUE(platform::replaceFile(folder / name, "new"));
    EXPECT_EQ(platform::readFile(folder / name), "new");
    EXPECT_EQ(platform::readFile(neighbour), "kept");
    EXPECT_TRUE(platform::replaceFile(neighbour, {}));
    EXPECT_EQ(platform::readFile(neighbour), "");
    // Only the two files remain, so no temporary one is left behind.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 2);
}

TEST(files, areNotReachedByAPathThatGoesOnAfterANul) {
    const scratchFolderC folder;
    // System calls that take C strings stop at the NUL and would reach "secret". Each function has
    // to refuse the longer path instead of acting on the shorter one.
    const std::u16string file = folder.write(u"secret", "x"), longer = file + u"\0.txt"s;
    EXPECT_EQ(platform::readFile(longer), std::nullopt);
    EXPECT_FALSE(platform::pathExists(longer));
    EXPECT_FALSE(platform::isSameFile(longer, file));
    EXPECT_FALSE(platform::appendExclusively(longer, "more"));
    EXPECT_EQ(platform::readFile(file), "x");
}

TEST(files, tellWhenTheyWereWrittenInLocalTime) {
    const scratchFolderC folder;
    const std::u16string file = folder.write(u"größe日.prt", "x");
    // Stays open to the end of the test, so the time must be readable while another handle can
    // write to the file.
    const std::ofstream writer(std::filesystem::path(file), std::ios::app);
    const int64_t now = platform::wallClockMilliseconds();

    const auto time = platform::modificationTime(file);
    ASSERT_TRUE(time);
    std::tm parts{};
    // std::tm counts years from 1900 and months from 0.
    std::tie(parts.tm_year, parts.tm_mon, parts.tm_mday) = std::tuple(time->year - 1900, time->month - 1, time->day);
    std::tie(parts.tm_hour, parts.tm_min, parts.tm_sec) = std::tie(time->hour, time->minute, time->second);
    // A negative value lets mktime find out whether daylight saving time applies, as the fields
    // are in local time.
    parts.tm_isdst = -1;
    EXPECT_NEAR(double(std::mktime(&parts) * 1000 + time->milliseconds), double(now), 30'000);

    EXPECT_FALSE(platform::modificationTime(folder / u"missing"));
    EXPECT_FALSE(platform::modificationTime(folder.path()));
}

TEST(files, areTheSameUnderAnySpelling) {
    const scratchFolderC folder;
    const auto file = folder.write(u"sub/a", "same");
    EXPECT_TRUE(platform::isSameFile(file, folder / u"sub/../sub/./a"));
    EXPECT_FALSE(platform::isSameFile(file, folder.write(u"sub/b", "same")));
    // A missing file is not even the same as itself, since there is nothing to compare.
    EXPECT_FALSE(platform::isSameFile(folder / u"missing", folder / u"missing"));
}

TEST(folders, currentOneChangesOnlyToOneThatExists) {
    const scratchFolderC folder;
    // The current folder belongs to the whole process, so it is put back for the tests that
    // follow.
    const std::u16string before = platform::currentFolder();
    EXPECT_TRUE(platform::setCurrentFolder(folder.path()));
    EXPECT_FALSE(platform::setCurrentFolder(folder / u"missing"));
    EXPECT_EQ(platform::currentFolder(), platform::nativePath(folder.path()));
    EXPECT_TRUE(platform::setCurrentFolder(before));
}

TEST(folders, temporaryOneExistsAndEndsInASeparator) {
    EXPECT_TRUE(platform::pathExists(platform::temporaryFolder()));
    EXPECT_TRUE(platform::temporaryFolder().ends_with(platform::nativePath(u"/")));
}

TEST(threadSlots, holdOneValueForEachThreadAndStartEmptyWhenReused) {
    int value = 0;
    platform::threadSlot slot = platform::allocateThreadSlot();
    platform::setThreadSlotValue(slot, &value);
    std::thread([&] { EXPECT_EQ(platform::threadSlotValue(slot), nullptr); }).join();
    EXPECT_EQ(platform::threadSlotValue(slot), &value);

    // The slot is freed while it still holds &value. If the same slot is handed out again, the old
    // pointer must not show through.
    platform::freeThreadSlot(slot);
    slot = platform::allocateThreadSlot();
    EXPECT_EQ(platform::threadSlotValue(slot), nullptr);
    platform::freeThreadSlot(slot);
}

TEST(modules, hostIsFoundByItsAddresses) {
    // A static object lies inside the image of the program, one on the stack lies in no module.
    static const int inHost = 0;
    const int onStack = 0;
    EXPECT_TRUE(platform::pathExists(platform::hostExecutable()));
    EXPECT_EQ(platform::moduleFileName(&inHost), platform::hostExecutable());
    EXPECT_EQ(platform::moduleFileName(&onStack), u"");
    EXPECT_EQ(platform::moduleFileName(nullptr), u"");
}

TEST(modules, missingOrBrokenOneIsNull) {
    const scratchFolderC folder;
    EXPECT_EQ(platform::loadModule(folder / u"missing.dll"), nullptr);
    EXPECT_EQ(platform::loadModule(folder.write(u"broken.dll", "no module")), nullptr);
    // On Linux a null handle makes dlsym search the whole process, which would find malloc; here
    // null has to mean no module.
    EXPECT_EQ(platform::findSymbol(nullptr, "malloc"), nullptr);
}

TEST(wallClock, countsMillisecondsSince1970) {
    EXPECT_NEAR(static_cast<double>(platform::wallClockMilliseconds() / 1000), static_cast<double>(std::time(nullptr)),
                60);
}

TEST(typeNames, readAsInSourceCode) {
    // Compilers name the type differently, mangled or with a leading "struct", and neither may
    // show.
    EXPECT_EQ(platform::readableTypeName(typeid(sample::nestedT<int>)), "sample::nestedT<int>");
}
