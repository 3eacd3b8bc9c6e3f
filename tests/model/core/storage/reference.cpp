/*
 * Checks references from one node to another within a tree. In memory a reference holds the
 * identity of its target; in text it holds a position, which is turned back into an identity after
 * reading. A target is only given out while it can be reached from the reference within certain
 * levels of the tree, so moving, deleting or copying nodes decides whether it is found.
 */
#include "model/core/storage/reference.h"

#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/model/core/shapes.h"

namespace {

// The reference of the node with that key.
metaObjectRefC referenceOf(const metaObjectC& tree, const char* key) {
    return metaObjectC(nodeOf(tree, key)).child<metaObjectRefC>();
}

void refer(const metaObjectC& tree, const char* from, const char* to) {
    referenceOf(tree, from).storeTargetPointer(nodeOf(tree, to));
}

// Without the step after reading, the references keep the positions as they stand in the text.
metaObjectC readBack(const metaObjectC& tree, bool afterRead = true) {
    return metaObjectC::readFromString(tree.toString(), true, afterRead);
}

TEST(reference, isWrittenAsAPositionAndKeepsItsIdentityInMemory) {
    const metaObjectC tree = grow("R(A(5) B X Y)");
    refer(tree, "X", "R");
    refer(tree, "Y", "B");
    const std::string before = shapeOf(tree);
    EXPECT_EQ(shapeOf(readBack(tree, false)), "R(A(5) B X(MOREF(REFTRGPTR(CODE(0) SIZE(4) DATA('0g0000')))) "
                                              "Y(MOREF(REFTRGPTR(CODE(0) SIZE(4) DATA('100000')))))");
    // The positions belong to the written text alone; the tree in memory keeps its identities.
    EXPECT_EQ(shapeOf(tree), before);
    EXPECT_EQ(referenceOf(tree, "Y").getTargetNode(), nodeOf(tree, "B"));
}

TEST(reference, pointsAtTheNewNodeAfterAWriteAndARead) {
    // References that hold nothing, or something of another shape, must not shift the nodes behind them.
    const metaObjectC tree = grow("R(A(B) N(MOREF) O(MOREF(REFTRGPTR(SIZE(0) _ _ _ _ _ _))) X(Y) Z C(D))");
    // The links point forwards, backwards, to the root and to their own node, and two share one
    // target. Storing them adds nodes to the tree, so the positions must be counted on the
    // finished tree.
    const std::pair<const char*, const char*> links[] = {{"X", "D"}, {"Y", "D"}, {"Z", "B"}, {"D", "R"}, {"A", "A"}};
    for (const auto& [from, to] : links) refer(tree, from, to);

    // The second round starts from references that were themselves read, which shows that their
    // identities were really renewed.
    const metaObjectC again = readBack(readBack(tree));
    for (const auto& [from, to] : links) EXPECT_EQ(referenceOf(again, from).getTargetNode(), nodeOf(again, to)) << from;
    EXPECT_FALSE(referenceOf(again, "N").getTargetNode());
    EXPECT_FALSE(referenceOf(again, "O").getTargetNode());
}

TEST(reference, losesATargetThatIsNotWrittenWithIt) {
    const metaObjectC tree = grow("R(BEFORE PART(X Y) AFTER)");
    refer(tree, "X", "BEFORE");
    refer(tree, "Y", "AFTER");
    const metaObjectC part(nodeOf(tree, "PART")), alone = readBack(part);
    EXPECT_FALSE(referenceOf(alone, "X").getTargetNode());
    EXPECT_FALSE(referenceOf(alone, "Y").getTargetNode());

    // With false the siblings behind PART are written too, so AFTER is now part of the text and is
    // found again. The view that reads it does not own the nodes, since the chain takes them over.
    const metaNodeChainC list(metaObjectC::readFromString(part.toString(false), false).getNode());
    EXPECT_EQ(referenceOf(metaObjectC(list.first()), "Y").getTargetNode(), list.first().nextSibling());
}

TEST(reference, followsItsTargetThroughChangesAndCreatesNothingByReading) {
    const metaObjectC tree = grow("R(T X(MOREF) ELSEWHERE)"), other = grow("OTHER");
    const metaObjectRefC reference = referenceOf(tree, "X");
    EXPECT_FALSE(reference.getTargetNode());
    EXPECT_EQ(shapeOf(reference), "MOREF");

    metaTreePtrT target = nodeOf(tree, "T");
    refer(tree, "X", "T");
    EXPECT_EQ(reference.getTargetNode(), target);
    const metaObjectRefC copied(reference.cloneNode(), true);
    // The copy stands alone, without the tree that contains the target.
    EXPECT_FALSE(copied.getTargetNode());
    EXPECT_EQ(reference.getTargetNode(), target);

    target.detach().appendTo(other.getNode());
    // The target still exists but in another tree; back in its own tree it is found again, even at
    // a new place.
    EXPECT_FALSE(reference.getTargetNode());
    target.detach().appendTo(nodeOf(tree, "ELSEWHERE"));
    EXPECT_EQ(reference.getTargetNode(), target);
    target.destroy();
    // A new node with the same key must not be taken for the old target, because the identity
    // counts and not the key.
    nodeOf(tree, "ELSEWHERE").createChild("T");
    EXPECT_FALSE(reference.getTargetNode());
}

TEST(reference, searchesOnlyWithinItsBounds) {
    const metaObjectC tree = grow("R(P(Q(S(T))) X(SIBLING))");
    // Levels count from the reference itself: X is at -1 and R at -2, and from R downwards P is at
    // -1, Q at 0, S at 1 and T at 2. So T needs a start at -2 and a highest level of at least 2.
    // The extreme values must not overflow.
    const std::tuple<const char*, int32_t, int32_t, bool> cases[] = {
        {"R", -2, 0, true},       {"R", 2, 0, true},    {"R", -1, 9, false},
        {"T", -2, 2, true},       {"T", -2, 1, false},  {"T", -1, 2, false},
        {"SIBLING", -1, 0, true}, {"X", -1, -1, false}, {"T", INT32_MIN, INT32_MAX, true},
    };
    for (const auto& [target, lowest, highest, found] : cases) {
        refer(tree, "X", target);
        EXPECT_EQ(referenceOf(tree, "X").getTargetNodeInRange(lowest, highest).isValid(), found)
            << target << ' ' << lowest << ' ' << highest;
    }

    metaTreePtrT deep = referenceOf(tree, "X").getNode();
    // The chain hangs below the reference itself. A target 1000 levels down is still found by the
    // plain search, and one level more is too deep.
    for (int level = 1; level <= 1001; ++level) {
        deep = deep.createChild("N");
        if (level < 1000) continue;
        referenceOf(tree, "X").storeTargetPointer(deep);
        EXPECT_EQ(referenceOf(tree, "X").getTargetNode().isValid(), level == 1000);
    }
}

TEST(reference, doesNotTakeANotedNodeThatHasGoneOutOfReach) {
    const metaObjectC tree = grow("R(T X)");
    const metaTreePtrT target = nodeOf(tree, "T");
    refer(tree, "X", "T");
    const metaObjectRefC reference = referenceOf(tree, "X");
    // This first look-up succeeds, so a result kept from it could be wrongly given out after the
    // move below.
    EXPECT_EQ(reference.getTargetNode(), target);

    metaTreePtrT deep = reference.getNode();
    for (int level = 1; level <= 1000; ++level) deep = deep.createChild("N");
    // The target becomes a child of level 1000 and so ends up at level 1001, just out of reach.
    target.detach().appendTo(deep);
    EXPECT_FALSE(reference.getTargetNode());
}

TEST(reference, survivesTheMoveOfItsOwnerIntoAnArray) {
    metaObjectC tree = grow("R(T X)");
    refer(tree, "X", "T");
    metaBlockArrayT<metaObjectC> owners;
    owners.pushBack(std::move(tree));
    // Inserting and erasing at the front shifts the owner in memory, which must not disturb its
    // nodes or the reference among them.
    owners.insert(0, grow("OTHER"));
    owners.erase(0);
    EXPECT_EQ(referenceOf(owners[0], "X").getTargetNode(), nodeOf(owners[0], "T"));
}

TEST(reference, threadsWriteAndReadSideBySide) {
    // Each thread has a tree of its own, so only state shared inside writing and reading could mix
    // up the targets.
    concurrently(4, [] {
        metaObjectC tree = grow("R(X T)");
        refer(tree, "X", "T");
        for (int round = 0; round < 100; ++round) {
            tree = readBack(tree);
            ASSERT_EQ(referenceOf(tree, "X").getTargetNode(), nodeOf(tree, "T"));
        }
    });
}

} // namespace
