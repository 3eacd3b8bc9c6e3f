/*
 * Checks the parts of the platform layer that rest on Windows: registry values, known folders,
 * file sharing, the command line and the busy window. Values and windows are set up or inspected
 * through the Windows API directly, so the layer is compared with the system and not just with
 * itself.
 */
#include "tests/libs/platform/fixtures.h"

#include <windows.h>

using namespace std::literals;

TEST(windows, readsTheRegistry) {
    constexpr const wchar_t* key = L"Software\\KoraPlatformTests";
    // The size is given in bytes, two for each wchar_t, and data includes its terminating NUL.
    // Reading uses another case for the key, which the registry ignores.
    const auto stored = [&](const wchar_t* name, DWORD type, std::wstring_view data) {
        RegSetKeyValueW(HKEY_CURRENT_USER, key, name, type, data.data(), static_cast<DWORD>(2 * data.size()));
        const std::u16string valueName(name, name + wcslen(name));
        return platform::readSetting(platform::settingRootE::user, u"software\\koraplatformtests", valueName);
    };
    // Terminating NULs are dropped from text, even two of them, while binary data keeps its own.
    // References such as %PATH% come back unexpanded.
    EXPECT_EQ(stored(L"", REG_SZ, L"default\0\0"sv), u"default");
    EXPECT_EQ(stored(L"empty", REG_SZ, L"\0"sv), u"");
    EXPECT_EQ(stored(L"reference", REG_EXPAND_SZ, L"%PATH%\0"sv), u"%PATH%");
    EXPECT_EQ(stored(L"binary", REG_BINARY, L"ab\0"sv), u"ab\0"s);
    EXPECT_EQ(stored(L"long", REG_SZ, std::wstring(5000, L'x') + L'\0'), std::u16string(5000, u'x'));

    EXPECT_EQ(platform::readSetting(platform::settingRootE::user, u"Software\\KoraPlatformTests", u"no"), std::nullopt);
    EXPECT_EQ(platform::readSetting(platform::settingRootE::machine, u"Software\\KoraPlatformTests", u""),
              std::nullopt);
    RegDeleteKeyW(HKEY_CURRENT_USER, key);
}

TEST(windows, knowsItsFolders) {
    EXPECT_TRUE(platform::pathExists(platform::systemFolder() + u"/system32"));
    EXPECT_TRUE(platform::pathExists(platform::userDataFolder()));
}

TEST(windows, appendFailsWhileTheFileIsOpen) {
    const scratchFolderC folder;
    const auto file = folder.write(u"log", "");
    // Even a handle that only reads is enough to make the append fail.
    std::ifstream holder{std::filesystem::path(file)};
    EXPECT_FALSE(platform::appendExclusively(file, "lost"));
    holder.close();
    EXPECT_TRUE(platform::appendExclusively(file, "kept"));
    EXPECT_EQ(platform::readFile(file), "kept");
}

TEST(windows, commandLineComesFromTheSystem) {
    // Passing no arguments shows that the answer does not depend on those of main.
    const auto arguments = platform::commandLine(0, nullptr);
    ASSERT_FALSE(arguments.empty());
    EXPECT_NE(arguments[0].find(u"platformTests"), std::u16string::npos);
}

TEST(windows, busyWindowStandsWhereItWasPutAndShowsItsText) {
    // The numbers are left, top, right and bottom, not a size: the window is 150 wide and 40 high.
    const platform::windowHandle window = platform::createBusyWindow(u"Brixaro", {425, 80, 575, 120});
    ASSERT_NE(window, nullptr);
    EXPECT_EQ(platform::busyWindowText(window), u"Brixaro");
    platform::setBusyWindowText(window, u"Brixaro.");
    EXPECT_EQ(platform::busyWindowText(window), u"Brixaro.");

    RECT place{};
    GetWindowRect(static_cast<HWND>(window), &place);
    EXPECT_EQ(std::tuple(place.left, place.top, place.right, place.bottom), std::tuple(425, 80, 575, 120));
    // What is in the foreground depends on the machine, so only a positive width is expected.
    EXPECT_GT(platform::foregroundRectangle().right, platform::foregroundRectangle().left);

    platform::destroyBusyWindow(window);
    EXPECT_FALSE(IsWindow(static_cast<HWND>(window)));
}
