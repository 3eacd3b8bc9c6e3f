/*
 * Checks the list views over a tree node: by position, by key, and as texts or numbers. A list has
 * to reflect the tree's present state even when the tree is changed through another view, the list
 * is attached elsewhere, or several threads read it at once. Reading beyond the end yields an
 * invalid or empty result, while the add, append and ensure calls extend the tree.
 */
#include "model/core/lists.h"

#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/model/core/shapes.h"

using testing::ElementsAre, testing::IsEmpty;

namespace {

// Joins a list to another view class, so that attaching, copying and assigning the whole object
// must carry the list part along.
class listDocumentC : public diamondC, public metaObjListContainerC {
public:
    using diamondC::diamondC;
};

} // namespace

TEST(lists, answerForTheTreeAsItIsNow) {
    auto list = grow<metaObjListObjectCommonBaseTemplateC<metaObjIntC>>("R(A(1) B(2) C(3))");
    bool found = true;
    // The call comes first and clears found before it is read, as || evaluates from left to right.
    EXPECT_FALSE(list.getAt(5, &found).isValid() || found || list.getAt(-1).isValid());
    EXPECT_EQ(list.getAt(1, &found).getValue(), 2);
    EXPECT_TRUE(found);
    EXPECT_EQ(list.count(), 3);

    // The removal bypasses the list, which was counted just before, so a remembered count would
    // now be wrong.
    viewAs<metaObjectC>(list).removeChild("A");
    list.add("D") = 4;
    list.setKeyAt(0, "E");
    EXPECT_EQ(shapeOf(list), "R(E(2) C(3) D(4))");
    EXPECT_EQ(list.getKeyAt(1), "C");
    EXPECT_EQ(list.indexOf(list.getLast()), 2);
    EXPECT_EQ(list.indexOf(list.getNode()), -1);
}

// No tree changes between these counts, so a list that noticed just tree changes would still
// answer for the previous node.
TEST(lists, followTheViewToAnotherNodeWithoutAnyChange) {
    const auto tree = grow("R(A(1 2) B(3) C)");
    listDocumentC list(nodeOf(tree, "A"));
    EXPECT_EQ(list.count(), 2);
    list.attach(nodeOf(tree, "B"));
    EXPECT_EQ(list.count(), 1);
    EXPECT_EQ(listDocumentC(list).count(), 1);
    list = listDocumentC(nodeOf(tree, "C"));
    EXPECT_FALSE(list.getLast());
    EXPECT_EQ((list = {}).count(), 0);
}

TEST(lists, aKeyedOneSeesOnlyTheKeyThatItIsAskedFor) {
    auto list = grow<metaObjKeyContainerC>("R(X K(1) Y K(2) X(3))");
    EXPECT_EQ(shapeOf(list.getAtByKey(1, "K")), "K(2)");
    EXPECT_EQ(shapeOf(list.getAtByKey(1, "X")), "X(3)");
    EXPECT_EQ(list.countByKey("Y"), 1);
    EXPECT_EQ(list.indexOfByKey("K", list.getLastByKey("K")), 1);
    EXPECT_EQ(list.indexOfByKey("K", list.getFirstByKey("Y")), -1);
    metaNodeListC all{list.getNode()};
    // The node that was in the vector before is gone: the result replaces the contents.
    EXPECT_EQ(list.getAllByKey("K", all), 2);
    EXPECT_THAT(all, ElementsAre(list.getChildAt(1), list.getChildAt(3)));

    list.ensureCountByKey("Y", 3);
    // The count is a minimum, so asking for 2 removes none of the 3; a negative index creates
    // nothing.
    list.ensureCountByKey("Y", 2);
    EXPECT_FALSE(list.getOrCreateAtByKey(-1, "Z"));
    EXPECT_EQ(shapeOf(list), "R(X K(1) Y K(2) X(3) Y Y)");
    EXPECT_EQ(list.removeAllByKey("Y"), 3);
    EXPECT_TRUE(list.removeAtByKey(1, "K"));
    EXPECT_EQ(shapeOf(list), "R(X K(1) X(3))");
}

TEST(lists, oneContainerServesSeveralThreads) {
    // The list is filled before the threads start and is just read by them; each thread writes to
    // its own tree.
    auto list = grow<metaObjListValContainerT<int32_t>>("R");
    for (int32_t i = 0; i < 100; ++i) list.append(i);
    concurrently(4, [&] {
        // Another tree changes meanwhile, which drops the cache too.
        auto own = grow("OWN");
        for (int32_t i = 0; i < list.count(); ++i) {
            own.setInt<"I">(i);
            EXPECT_EQ(list.getAt(i), i);
        }
    });
}

TEST(lists, ofTexts) {
    auto list = grow<metaObjListStrContainerC>("R('old')");
    list.setAll({"a", "b"});
    list.ensureCount(4, "c");
    list.ensureCount(1, "d");
    bool found = true;
    // Index 4 is one past the end: found becomes false and the list doesn't grow.
    list.setAt(4, "e", &found);
    EXPECT_FALSE(found);
    list.setAt(0, "f");
    EXPECT_THAT(list.getAll(), ElementsAre("f", "b", "c", "c"));
    EXPECT_EQ(list.getAt(4), "");
    EXPECT_EQ(list.indexOf("c"), 2);
    EXPECT_EQ(list.indexOf("a"), -1);
}

TEST(lists, ofNumbersKeepTheirNodesWhileTheLengthStays) {
    auto list = grow<metaObjListValContainerT<double>>("R(7 8)");
    const metaTreePtrT first = list.getFirst();
    const double values[] = {1, 2, 3};
    // Two values for two nodes are written into the existing nodes, so first stays valid through
    // appending and scaling as well.
    list.setValues(values, 2);
    list.appendValues(values + 1, 2);
    list.scaleValues(1.5);
    EXPECT_THAT(list.getValues(), ElementsAre(1.5, 3, 3, 4.5));
    // Read as integers, the numbers lose their fraction: 1.5 gives 1 and 4.5 gives 4.
    EXPECT_THAT(viewAs<metaObjListValContainerT<int32_t>>(list).getValues(), ElementsAre(1, 3, 3, 4));
    EXPECT_EQ(list.getFirst(), first);

    list.setValues(values, 3);
    EXPECT_EQ(shapeOf(list), "R(1 2 3)");
    // Going from four values to three replaced the nodes, so the old first one is gone.
    EXPECT_EQ(shapeOf(first), "none");
    list.setValues(values, 0);
    EXPECT_THAT(list.getValues(), IsEmpty());
}
