/*
 * Checks the searches through a tree of nodes and the enumeration of a node's children. Searches
 * start at a node, go on along its siblings and enter children only down to the given depth, with
 * a predicate deciding on each node. The enumeration is tested mainly while the loop body changes
 * the list it runs over, in its tracking and its frozen form.
 */
#include "model/core/search.h"

#include "model/core/enumeration.h"
#include "tests/model/core/shapes.h"

#include <cmath>

namespace {

// What a loop over the enumeration is handed; `body` gets each node.
std::string walked(metaObjEnumC each, auto body) {
    std::string keys;
    // The limit of 20 keys ends a walk that would otherwise go on forever because of what the body
    // does to the list.
    for (bool more = each.isValid(); more && keys.size() < 20; more = each.next()) {
        // The key has to be taken before the body runs, as the body may destroy the node.
        keys += each.getCurrent().getKey().toStdString();
        body(each.getCurrent());
    }
    return keys;
}

} // namespace

TEST(search, goesDepthFirstInBothDirections) {
    const auto tree = grow("R(A(B(X(1)) X(2)) X(3 X(4)) Y X(5))");
    const metaTreePtrT first = tree.getChildAt(0), y = nodeOf(tree, "Y");
    // With the default depth only A and its siblings are looked at. Depth 1 also enters A and
    // finds X(2) there, and depth 2 reaches X(1) below B, which comes before X(2).
    EXPECT_EQ(shapeOf(findNodeByKey(first, "X")), "X(3 X(4))");
    EXPECT_EQ(shapeOf(findNodeByKey(first, "X", 1)), "X(2)");
    EXPECT_EQ(shapeOf(findNodeByKey(first, "X", 2)), "X(1)");
    // Both directions leave out the start node and what is below it, so X(4) is not found here.
    // Going back, a node is still met before its own children, and those are met last to first.
    EXPECT_EQ(shapeOf(findNextNodeByKey(tree.getChildAt(1), "X", 1)), "X(5)");
    EXPECT_EQ(shapeOf(findPreviousNodeByKey(y, "X", 1)), "X(3 X(4))");
    EXPECT_EQ(shapeOf(findPreviousNodeByKey(tree.getChildAt(1), "X", 1)), "X(2)");
    EXPECT_FALSE(findPreviousNodeByKey(y, "Y") || findNodeByKey({}, "X", 1));

    metaNodeCompareKeyC isX("X");
    // Depth 0 counts the two siblings with the key; depth 1 adds X(2) and X(4), but not X(1),
    // which lies one level deeper.
    EXPECT_EQ(countNodes(first, isX), 2);
    EXPECT_EQ(countNodes(first, isX, 1), 4);
    EXPECT_EQ(countNodes({}, isX), 0);
}

TEST(search, eachPredicateFindsItsNode) {
    const auto tree = grow("R(_ 'abc' 'b' 0 2 KEY(1) KEY('b') KEY(2) 9)");
    const auto position = [&](auto predicate) {
        const metaTreePtrT found = findNode(tree.getChildAt(0), predicate);
        // The list length counts from the found node to the end, so the difference is its index
        // from zero. With nine children, a length of 2 means index 7.
        return found ? tree.getChildCount() - int32_t(found.listLength()) : -1;
    };
    // NaN equals nothing, itself included, so the search for it below must fail although the node
    // is there.
    tree.getChildAt(8).setDouble(NAN);
    // A node without a key does not count as one with an empty key.
    EXPECT_EQ(position(metaNodeCompareKeyC("")), -1);
    EXPECT_EQ(position(metaNodeCompareKeyC("key")), -1);
    // The number counts matches from zero: the keys at 5, 6 and 7 are 0, 1 and 2.
    EXPECT_EQ(position(metaNodeCompareKeyNrC("KEY", 2)), 7);
    EXPECT_EQ(position(metaNodeCompareKeyNrC("KEY", 3)), -1);
    EXPECT_EQ(position(metaNodeCompareKeySubstrC("E")), 5);
    EXPECT_EQ(position(metaNodeCompareStrC("b")), 2);
    EXPECT_EQ(position(metaNodeCompareStrSubstrC("b")), 1);
    // Neither the empty node nor the texts before it pass for the number 0.
    EXPECT_EQ(position(metaNodeCompareNumC(0)), 3);
    EXPECT_EQ(position(metaNodeCompareNumC(NAN)), -1);
    EXPECT_EQ(position(metaNodeCompareKeyStrC("KEY", "b")), 6);
    EXPECT_EQ(position(metaNodeCompareKeyNumC("KEY", 2)), 7);
}

TEST(enumeration, staysOnTheLastNodeAtTheEnd) {
    const auto tree = grow("R(A B C)");
    metaObjEnumC each = tree.getChildEnum();
    EXPECT_TRUE(each.next() && each.hasNext() && each.currentHasKey("B"));
    EXPECT_EQ(each.count(), 3);
    // The current node is included: B and C remain.
    EXPECT_EQ(each.remaining(), 2);
    metaObjEnumC assigned;
    EXPECT_FALSE(assigned.isValid() || assigned.next());
    // The copy keeps its own position, so it still starts at B after the other one has moved on.
    assigned = each;

    EXPECT_TRUE(each.next());
    EXPECT_FALSE(each.next());
    EXPECT_TRUE(each.currentHasKey("C"));
    each.rewind();
    EXPECT_EQ(walked(each, [](auto) {}), "ABC");
    EXPECT_EQ(walked(assigned, [](auto) {}), "BC");
}

TEST(enumeration, handsOutEachChildOnceWhateverTheBodyChanges) {
    struct caseS {
        void (*body)(metaTreePtrT);
        const char* tracking;
        const char* frozen;
    };
    // Moving a node to the end makes the frozen form stop after A, since nothing follows A any
    // more, while the tracking form still finds B and C and hands out none twice. In the last case
    // N is put in front of A during B's turn; only the tracking form picks it up, before C.
    const caseS cases[] = {
        {[](auto node) { node.createChild("X"); }, "ABC", "ABC"},
        {[](auto node) { node.destroy(); }, "ABC", "A"},
        {[](auto node) { node.nextSibling().destroy(); }, "AC", "AC"},
        {[](auto node) { node.getParent().deleteChildren(); }, "A", "A"},
        {[](auto node) { metaObjectC(node.getParent()).appendChild(node); }, "ABC", "A"},
        {[](auto node) {
             if (node.getKey() == "B") node.getParent().createChild("N", 0);
         },
         "ABNC", "ABC"},
    };
    for (const caseS& each : cases) {
        // The temporary tree lives until the end of the whole statement, so it outlasts the walk.
        EXPECT_EQ(walked(grow("R(A B C)").getChildEnum(), each.body), each.tracking);
        EXPECT_EQ(walked({grow("R(A B C)").getChildEnum(), true}, each.body), each.frozen);
    }
}

TEST(enumeration, replacesADeletedCurrentNodeByTheFirstThatIsNew) {
    auto tree = grow("R(A B C)");
    metaObjEnumC each = tree.getChildEnum();
    each.next();
    tree.getNode().createChild("N", 0);
    EXPECT_TRUE(each.currentHasKey("B"));
    tree.removeChild("B");
    // N comes first in the list and has not been handed out yet, so it takes the place of B ahead
    // of C.
    EXPECT_TRUE(each.currentHasKey("N"));
}
