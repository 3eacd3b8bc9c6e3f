// Only here does the box of a start-up error not wait for a user.
#include "libs/KoraCadSystem/environment.h"
#include "model/core/view.h"
#include "tests/libs/platform/fixtures.h"

TEST(treeServiceDeathTest, withoutTheServiceItReportsOnceAndAnswersNoNode) {
    useFreshProcess();
    const scopedVariableC build(u"KORA_BUILD", std::nullopt);
    const auto run = [] {
        setProgramVariable(u"TALVERO", u"nowhere");
        const metaObjectC view(createNumberNode(1), true);
        const bool answered = view.isValid() || view.getChildCount() > 0 || createEmptyNode() || getMetaTreeApi();
        std::exit(answered);
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "^Fatal KORA Startup Error: Error Load Service:getIMetaTreeApi\n$");
}
