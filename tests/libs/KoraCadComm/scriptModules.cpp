/*
 * Checks loading script modules and evaluating expressions, with Lua scripts written to a scratch
 * folder. A module is loaded under a name and then fetched by it, so a failed load must not pass
 * off an earlier module as the new one.
 */
#include "libs/KoraCadComm/scriptModules.h"

#include "libs/KoraCore/loader/calls/typedCalls.h"
#include "tests/libs/KoraCadComm/host.h"
#include "tests/libs/platform/fixtures.h"

namespace {

struct scriptModules : cadCommTestC {
    // Every script goes to the same file, so a new one overwrites the last. Modules loaded before
    // keep what they had.
    mzComStringC script(std::string_view text) { return mzComStringC(folder.write(u"module.lua", text)); }

    const scratchFolderC folder;
};

} // namespace

TEST_F(scriptModules, areLoadedFoundAndCalled) {
    EXPECT_FALSE(getVBSModule("sums"));
    takeJournal();
    const mzComStringC file = script("function add(a, b) return a + b end");
    const mzIDispatchC module = loadVBSModule("sums", file);
    EXPECT_EQ(hostCalls(), inContext({"Load(sums, " + file.toStdString() + ")", "Item(sums)"}));
    EXPECT_EQ(invokeWithArgsT(module, "add", 2, 3), 5);
    EXPECT_EQ(getVBSModule("sums").object(), module.object());
}

TEST_F(scriptModules, aFailedLoadNeverGivesTheOlderModuleOfThatName) {
    const mzComStringC file = script("version = 1");
    ASSERT_TRUE(loadVBSModule("m", file));
    for (const char* fault : {"call Load", "call Modules", "create tvxtools.scriptmanager"}) {
        play(fault);
        EXPECT_FALSE(loadVBSModule("m", file)) << fault;
        // Lifts the fault again, so that each round fails for its own reason only.
        play(fault, mzOk);
    }
    EXPECT_FALSE(loadVBSModule("m", script("this is no Lua")));
    EXPECT_THAT(complaints().shown, IsEmpty());
    // The failed loads gave nothing back, but the older module is still there under its name.
    EXPECT_EQ(getVBSModule("m").getProperty("version"), 1);

    EXPECT_EQ(loadVBSModule("m", script("version = 2")).getProperty("version"), 2);
}

TEST_F(scriptModules, theLogTellsWhyOneDidNotLoad) {
    EXPECT_FALSE(loadVBSModule("m", script("error('broken')")));
    EXPECT_THAT(complaints().logged, ElementsAre(testing::HasSubstr("broken")));
}

TEST_F(scriptModules, anExpressionThatFailsLeavesTheResultAlone) {
    mzComVariantC result;
    EXPECT_EQ(evalVBSExpression("6 * 7", result), 1);
    EXPECT_EQ(result, 42);

    EXPECT_EQ(evalVBSExpression("error('broken')", result), 0);
    EXPECT_THAT(complaints().shown, ElementsAre(testing::HasSubstr("broken")));
    // Without the service even the valid expression "1" fails, this time without any complaint,
    // and the 42 from above stays.
    play("lookup iface.commservice");
    EXPECT_EQ(evalVBSExpression("1", result), 0);
    EXPECT_EQ(complaints(), complaintsS{});
    EXPECT_EQ(result, 42);
}
