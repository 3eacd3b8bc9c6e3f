/*
 * Checks how addresses are traced to the files of their modules, and that two copies of the
 * library in one process keep apart. otherModule loads the second module and fetches its exports,
 * through which the tests see that copy's counters and at-exit list. The module cache and the
 * lists outlive a single test, so tests compare counts with an earlier value or run in a fresh
 * process.
 */
#include "libs/KoraCadSystem/modules.h"

#include "libs/KoraCadSystem/atExit.h"
#include "libs/KoraCadSystem/threadLocal.h"
#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/libs/platform/fixtures.h"

namespace {

// Swaps the base name at the end of the host's path, so the module is expected beside the
// executable: dir/KoraCadSystemTests becomes dir/otherModule with the platform's suffix.
std::u16string otherModuleFile() {
    const std::u16string host = hostExecutableFileName();
    return host.substr(0, host.size() - hostExecutableBaseName().size())
        .append(u"otherModule")
        .append(platform::moduleSuffix());
}

template<class Function>
Function* otherModule(const char* name) {
    return reinterpret_cast<Function*>(platform::findSymbol(platform::loadModule(otherModuleFile()), name));
}

// Lends its address as one that lies in this module.
const int inThisModule = 0;

} // namespace

TEST(modules, eachCopyOfTheLibraryKnowsItsOwn) {
    concurrently(4, [] { EXPECT_EQ(thisModuleFileName(), hostExecutableFileName()); });
    EXPECT_TRUE(std::u16string_view(thisModuleBaseName()).starts_with(u"KoraCadSystemTests"));
    EXPECT_EQ(otherModule<const char16_t*()>("ownFileName")(), otherModuleFile());
    EXPECT_EQ(otherModule<void()>("noSuchExport"), nullptr);
}

TEST(modules, holdTheirBaseButNotTheirEndNorTheHeap) {
    for (const auto& image : platform::loadedModules()) {
        // The subtraction is unsigned, so an address below the base wraps to a huge number and one
        // comparison covers both ends.
        if (reinterpret_cast<uintptr_t>(&inThisModule) - image.base >= image.size) continue;
        const auto at = [&](std::size_t offset) {
            return moduleFileNameOf(reinterpret_cast<void*>(image.base + offset));
        };
        EXPECT_EQ(at(0), thisModuleFileName());
        EXPECT_EQ(at(image.size - 1), thisModuleFileName());
        EXPECT_NE(at(image.size), thisModuleFileName());
    }
    EXPECT_EQ(moduleFileNameOf(std::make_unique<int>().get()), u"");
    EXPECT_EQ(moduleFileNameOf(nullptr), u"");
}

TEST(modules, nameThatDoesNotFitLeavesTheEmptyText) {
    const std::u16string name = thisModuleFileName();
    // The filler shows that the first call writes its own terminator. The size counts that
    // terminator, so name.size() is one too few, and the text is then left empty rather than cut.
    std::vector<char16_t> buffer(name.size() + 1, u'?');
    moduleFileOfAddress(&inThisModule, buffer.data(), buffer.size());
    EXPECT_EQ(buffer.data(), name);
    moduleFileOfAddress(&inThisModule, buffer.data(), name.size());
    EXPECT_EQ(buffer[0], 0);
}

TEST(modules, baseNameFollowsTheLastSeparatorOfEitherKind) {
    for (const auto* path : {u"a/b\\c.dll", u"a\\b/c.dll", u"c.dll"}) EXPECT_TRUE(baseNameOf(path) == u"c.dll");
}

TEST(modules, cleanUpOfOneLeavesTheOthersAlone) {
    static int ownEntryRuns;
    int itsCleanups = ownEntryRuns = 0;
    const auto useCount = otherModule<int()>("useEverything");
    const int before = useCount();

    registerAtExit([] { ++ownEntryRuns; }, 0);
    // This function lies in the other module but is entered in this module's list, as is the
    // clean-up of the slot below.
    registerAtExit(otherModule<void()>("countAtExit"), 0);
    const int32_t itsSlot = allocThreadLocalSlot(otherModule<void(void*)>("countCleanup"));
    *threadLocalSlotValue(itsSlot) = &itsCleanups;
    mzThreadLocalStorageMgrT<int> own;
    own.value() = 1;

    // Any address in a module names it. Entries and slot values are chosen by where their function
    // lies.
    runAtExitForModule(reinterpret_cast<const void*>(useCount));
    // One comes from countAtExit and one from this very call of useCount.
    EXPECT_EQ(useCount(), before + 2);
    EXPECT_EQ(itsCleanups, 1);
    EXPECT_EQ(own.value(), 1);
    EXPECT_EQ(ownEntryRuns, 0);

    runAtExitList();
    EXPECT_EQ(useCount(), before + 3) << "its entry runs once";
    EXPECT_EQ(ownEntryRuns, 1);
    freeThreadLocalSlot(itsSlot);
}

TEST(modulesDeathTest, oneThatIsLoadedLaterIsFoundAfterARefresh) {
    useFreshProcess();
    const auto findLateModule = [] {
        // Makes the list of modules be read before the other one is loaded. A fresh process is
        // needed because an earlier test may have loaded it already.
        moduleFileNameOf(&inThisModule);
        const auto* address = reinterpret_cast<const void*>(otherModule<void()>("countAtExit"));
        // The exit code is 1 when the old list misses the address and the refreshed one finds it.
        std::_Exit(moduleInfoLookup(address, false).empty() && moduleInfoLookup(address, true) == otherModuleFile());
    };
    EXPECT_EXIT(findLateModule(), testing::ExitedWithCode(1), "");
}

TEST(modules, oneStillAnswersAfterItsAtExitListHasRun) {
    const auto useCount = otherModule<int()>("useEverything");
    ASSERT_GT(useCount(), 0);
    otherModule<void()>("runOwnAtExitList")();
    // The counter starts again with new singletons. A 0 would mean that start.env had not been
    // found again.
    EXPECT_EQ(useCount(), 1);
    EXPECT_EQ(useCount(), 2);
}
