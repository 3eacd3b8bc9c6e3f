#include "libs/KoraCore/loader/engine/startupLoader.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

// On Windows the message box would wait for somebody to close it.
TEST(startupLoaderDeathTest, aFatalErrorIsShownOutsideABuild) {
    useFreshProcess();
    const scopedVariableC build(u"KORA_BUILD", std::nullopt);
    EXPECT_EXIT(requireEngineService("getNothing"), endedFatally,
                "^Fatal KORA Startup Error: Error Load Service:getNothing\n$");
}

TEST(startupLoader, returnsToAFolderOfAnyName) {
    namespace fs = std::filesystem;
    const fs::path home = fs::current_path();
    const scratchFolderC scratch;
    for (const char* name : {"back\\slash", "gr\xF6\xDF"}) {
        const fs::path odd = fs::path(scratch.path()) / name;
        fs::create_directory(odd);
        fs::current_path(odd);
        EXPECT_TRUE(lookupModuleExport(u"KoraCore", nullptr, nullptr));
        EXPECT_TRUE(fs::equivalent(".", odd)) << name;
    }
    fs::current_path(home);
}
