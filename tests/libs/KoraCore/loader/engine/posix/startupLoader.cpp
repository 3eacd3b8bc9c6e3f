// On Windows the message box would wait for somebody to close it.
#include "tests/libs/KoraCore/loader/fixtures.h"

TEST(startupLoaderDeathTest, aFatalErrorIsShownOutsideABuild) {
    useFreshProcess();
    const scopedVariableC build(u"KORA_BUILD", std::nullopt);
    EXPECT_EXIT(requireEngineService("getNothing"), endedFatally,
                "^Fatal KORA Startup Error: Error Load Service:getNothing\n$");
}
