#include "libs/KoraCore/loader/engine/startupLoader.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/modules.h"
#include "tests/libs/KoraCore/loader/fixtures.h"

TEST(startupLoader, findsAnExportWithOrWithoutTheSuffixAndKeepsTheCurrentFolder) {
    const std::u16string folder = platform::currentFolder();
    void *plain = nullptr, *suffixed = nullptr, *missing = nullptr;
    EXPECT_TRUE(lookupExport("getStringService", &plain));
    EXPECT_TRUE(lookupModuleExport((u"KoraCore"s += platform::moduleSuffix()).c_str(), "getStringService", &suffixed));
    EXPECT_EQ(plain, suffixed);
    EXPECT_TRUE(lookupModuleExport(u"KoraCore", nullptr, nullptr));

    EXPECT_FALSE(lookupExport("noSuchExport", &missing));
    EXPECT_FALSE(lookupModuleExport(u"no", "getStringService", &missing));
    EXPECT_FALSE(lookupModuleExport(u"no", nullptr, nullptr));
    EXPECT_EQ(missing, nullptr);
    EXPECT_EQ(platform::currentFolder(), folder);
}

TEST(startupLoader, leavesASetSlotAlone) {
    void* slot = &slot;
    EXPECT_TRUE(lookupExport("getStringService", &slot));
    EXPECT_TRUE(lookupModuleExport(u"no", "getStringService", &slot));
    EXPECT_EQ(slot, &slot);
}

TEST(startupLoaderDeathTest, doesNotTryAgainWhatFailedToLoad) {
    useFreshProcess();
    const auto run = [] {
        const scratchFolderC product;
        setProgramVariable(u"TALVERO", product.path().c_str());
        mzComPtrT<mzIComEngine> engine;
        const mzResult before = getEngine(engine);

        const std::u16string name = u"/bin/x86/64/KoraCore"s += platform::moduleSuffix();
        const auto tests = std::filesystem::path(hostExecutableFileName()).parent_path();
        product.write(name, platform::readFile(tests.parent_path().u16string() + name).value());
        const mzResult after = getEngine(engine);
        std::fprintf(stderr, "%u %u", before, after);
    };
    EXPECT_EXIT((run(), std::exit(0)), testing::ExitedWithCode(0), "^1 1$");
}

TEST(startupLoaderDeathTest, aMissingEngineIsFatalAtTheFirstText) {
    const auto run = [] {
        setProgramVariable(u"TALVERO", u"nowhere");
        const mzComStringC text = "first";
    };
    EXPECT_EQ(lastWordsOf(run), "Error Load Service:getStringService");
}

TEST(startupLoaderDeathTest, aMissingServiceIsFatalAndRunsNoCleanUp) {
    const auto run = [] {
        std::atexit([] { std::_Exit(0); });
        play("getVariantService");
        const mzComVariantC value = 1;
    };
    EXPECT_EQ(lastWordsOf(run), "Error Load Service:getVariantService");
}
