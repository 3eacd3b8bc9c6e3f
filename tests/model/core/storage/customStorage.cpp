/*
 * Checks the hooks that storages in a tree get when it is written to text and read back: prepare,
 * replace and finish on writing, prepare, resolve and finish on reading. A spy class notes each
 * call with the ID of its node, and fields in that node make it add a storage, offer a replacement
 * or throw. The notes are static and shared by all spies, so the fixture clears them before each
 * test.
 */
#include "model/core/storage/customStorage.h"

#include "model/core/registry.h"
#include "tests/model/core/shapes.h"

namespace {

// Notes each call as the hook's letter and the node's "ID".
struct spyS : metaObjectCustomStorageC {
    static constexpr const char* classKey = "SPY";
    static inline std::string calls;
    static inline std::vector<uint32_t> passes;
    static inline metaNodeListC roots, replacements;

    int32_t note(char hook, uint32_t pass, metaTreePtrT root) {
        // The call is noted before anything can throw, so the hook that fails appears in the notes
        // too.
        calls += hook + std::to_string(getInt<"ID">());
        // Hooks of the same pass add its number just once, which lets a test count passes.
        if (passes.empty() || passes.back() != pass) passes.push_back(pass);
        // The new storage goes to the end of the root, where the hooks still to come can meet it.
        if (getString<"ADD">() == mzComStringC(&hook, 1)) grow("SPY(ID(9))").cloneNode().appendTo(root);
        if (roots.indexOf(root) < 0) roots.pushBack(root);
        if (getString<"THROW">() == mzComStringC(&hook, 1)) throw std::runtime_error("spy");
        return 1;
    }

    int32_t writePrepare(uint32_t pass, metaTreePtrT root) override {
        if (hasChild<"MARK">()) setInt<"MARK">(1);
        return note('P', pass, root);
    }
    metaTreePtrT writeReplace(uint32_t pass, metaTreePtrT root) override {
        note('R', pass, root);
        if (!hasChild<"WITH">()) return {};
        // The copy is also kept in the list, so that a test can see later whether it has been
        // deleted.
        return replacements.pushBackSlot() = findChild("WITH").copyNode();
    }
    int32_t writeFinish(uint32_t pass, metaTreePtrT root) override { return note('F', pass, root); }
    int32_t readPrepare(uint32_t pass, metaTreePtrT root) override { return note('p', pass, root); }
    int32_t readResolve(uint32_t pass, metaTreePtrT root) override { return note('r', pass, root); }
    int32_t readFinish(uint32_t pass, metaTreePtrT root) override { return note('f', pass, root); }
};

// Overrides no hook, so it stands for a storage that relies on the defaults.
struct idleS : metaObjectCustomStorageC {
    static constexpr const char* classKey = "IDLE";
};

const bool registered =
    registerClass<spyS, metaObjectCustomStorageC>() && registerClass<idleS, metaObjectCustomStorageC>();

class customStorage : public testing::Test {
    void SetUp() override {
        ASSERT_TRUE(registered);
        spyS::calls.clear();
        spyS::passes.clear();
        spyS::roots.clear();
        spyS::replacements.clear();
    }
};

} // namespace

TEST_F(customStorage, hooksRunInTheirOrderAroundTextAndOnTheTreeThatIsReturned) {
    const auto tree = grow("R(SPY(ID(1) A(SPY(ID(2) MARK))) IDLE(_ 'x') SPY(ID(3)))");
    const mzComStringC text = tree.toString();
    // Prepare and finish reach an inner storage before the one around it. Replace goes the other
    // way, since a replaced outer storage takes its inner ones with it.
    EXPECT_EQ(std::exchange(spyS::calls, ""), "P2P1P3R1R2R3F2F1F3");
    // Prepare works on the tree itself, so the mark set there remains after the write.
    EXPECT_EQ(shapeOf(tree), "R(SPY(ID(1) A(SPY(ID(2) MARK(1)))) IDLE(_ 'x') SPY(ID(3)))");

    // The last argument turns the hooks off.
    metaObjectC::readFromString(text, true, false);
    EXPECT_EQ(spyS::calls, "");
    metaObjectC read;
    read = metaObjectC::readFromString(text);
    EXPECT_EQ(spyS::calls, "p2p1p3r2r1r3f2f1f3");
    EXPECT_EQ(shapeOf(read), shapeOf(tree));

    // The three roots are the tree itself, a temporary copy made for writing, which is gone by
    // now, and the tree that was read.
    ASSERT_EQ(spyS::roots.count(), 3);
    EXPECT_EQ(spyS::roots[0], tree.getNode());
    EXPECT_EQ(shapeOf(spyS::roots[1]), "none");
    EXPECT_EQ(spyS::roots[2], read.getNode());
}

TEST_F(customStorage, aReplacementStandsForTheWholeSubtree) {
    const auto tree = grow("R(SPY(ID(1) SPY(ID(2)) WITH(SPY(ID(3)))) B)");
    const metaObjectC copy(beforeWritePass(tree.getNode(), true), true);
    EXPECT_EQ(shapeOf(copy), "R(WITH(SPY(ID(3))) B)");
    // Storages 2 and 3 are prepared while they are still inside 1. Once 1 is replaced, 2 no longer
    // exists, and 3 lives on in the replacement, where it gets the finish but no replace of its
    // own.
    EXPECT_EQ(spyS::calls, "P2P3P1R1F3");
}

TEST_F(customStorage, aStorageThatAHookAddsIsMetByTheLaterHooks) {
    const mzComStringC text = grow("R(SPY(ID(1) ADD('P')) SPY(ID(2) ADD('p')))").toString();
    // Storage 9 arrives during prepare, too late for that hook but in time for replace and finish.
    EXPECT_EQ(std::exchange(spyS::calls, ""), "P1P2R1R2R9F1F2F9");
    metaObjectC::readFromString(text);
    // The text already contains one storage 9, and reading adds another during prepare, so the
    // later hooks meet two.
    EXPECT_EQ(spyS::calls, "p1p2p9r1r2r9r9f1f2f9f9");
}

TEST_F(customStorage, onlyAPassThatMeetsAStorageRunsAndCounts) {
    const auto tree = grow("R(A(B) SPY(ID(1) WITH))");
    const metaObjectC first(nodeOf(tree, "A"));
    tree.toString();
    // There is no storage below A, so neither this nor the read pass that follows may run a hook
    // or use up a pass number.
    EXPECT_FALSE(beforeWritePass(first.getNode(), true) || beforeWritePass({}, false));
    afterReadPass(first.getNode(), true);

    // With false the siblings after A are written as well, which brings in the storage and starts
    // the second pass.
    const metaNodeChainC read(parseTree(first.toString(false)));
    EXPECT_EQ(shapeOf(read.first()) + shapeOf(read.first().nextSibling()), "A(B)WITH");
    EXPECT_EQ(shapeOf(spyS::replacements.back()), "none");
    EXPECT_EQ(spyS::calls, "P1R1P1R1");
    ASSERT_EQ(spyS::passes.size(), 2u);
    EXPECT_EQ(spyS::passes[1], spyS::passes[0] + 1);
}

TEST_F(customStorage, aHookThatThrowsLeavesNoNodesBehind) {
    // The first storage has its replacement by the time the second one throws, so that copy has to
    // be cleaned up on the way out.
    for (const std::string hook : {"R", "F"}) {
        const auto tree = grow("R(A(SPY(WITH) B(SPY(THROW('" + hook + "')))))");
        EXPECT_THROW(tree.toString(), std::runtime_error);
        EXPECT_EQ(shapeOf(spyS::replacements.back()), "none") << hook;
    }
    // The lower-case letter matches only a hook of reading, so the write before it succeeds.
    EXPECT_THROW(metaObjectC::readFromString(grow("R(SPY(THROW('r')))").toString()), std::runtime_error);
    EXPECT_EQ(shapeOf(spyS::roots.back()), "none");
}

TEST_F(customStorage, aPlainViewActsAsTheStorageOfItsTag) {
    // The spy answers 1 and the default 0, which tells whose hook ran.
    EXPECT_EQ(grow<metaObjectCustomStorageC>("SPY").readFinish(7, {}), 1);
    EXPECT_EQ(grow<metaObjectCustomStorageC>("IDLE").readFinish(7, {}), 0);
    EXPECT_EQ(grow<metaObjectCustomStorageC>("OTHER").readFinish(7, {}), 0);
}

TEST_F(customStorage, theDepthOfATreeIsNotLimitedByTheStack) {
    auto tree = grow("SPY(ID(1))");
    for (int depth = 0; depth < 50000; ++depth) {
        const metaTreePtrT above = createKeyedNode("A");
        tree.getNode().appendTo(above);
        // The old top now belongs to the node above it, so the view gives up ownership before it
        // takes on the new top.
        tree.setOwner(false);
        tree.attach(above, true);
    }
    const metaObjectC read = metaObjectC::readFromString(tree.toString());
    EXPECT_EQ(spyS::calls, "P1R1F1p1r1f1");
    // Only the found node is turned into text, because shapeOf calls itself for each level.
    EXPECT_EQ(shapeOf(nodeOf(read, "SPY")), "SPY(ID(1))");
}
