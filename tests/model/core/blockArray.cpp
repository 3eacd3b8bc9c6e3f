/*
 * Checks an array that stores its elements in blocks: their addresses, shifting and copying, and
 * who deletes the trees that its elements refer to.
 */
#include "model/core/blockArray.h"

#include "tests/model/core/shapes.h"

using testing::ElementsAre, testing::IsEmpty;

TEST(blockArray, growsByBlocksWhoseElementsNeverMove) {
    metaBlockArrayT<int> array{0, 1, 2, 3, 4, 5, 6, 7};
    const int* first = &array.at(0);
    EXPECT_EQ(array.blockCount(), 1u);
    for (int i = 8; i < 1000; ++i) array.pushBack(array.back() + 1);
    // At 8 elements a block, 1000 elements fill 125 blocks.
    EXPECT_EQ(array.blockCount(), 125u);
    EXPECT_EQ(array[999], 999);
    EXPECT_EQ(array.blockAt(1)[1], 9);

    array.clear();
    // Clearing keeps blocks and values, so the first slot is reused at its old address and
    // resizing brings 0, 1, 2 back.
    EXPECT_EQ(&array.pushBackSlot(), first);
    array.resize(3);
    EXPECT_THAT(array, ElementsAre(0, 1, 2));
    EXPECT_EQ(array.blockCount(), 125u);
}

TEST(blockArray, shiftsItsElementsAndCopiesAreIndependent) {
    metaBlockArrayT<std::string, 2> array{"a", "b", "c"};
    const auto before = array;
    array.erase(0);
    // Two elements are left, so index 2 removes nothing.
    array.erase(2);
    // The inserted value lies in the array that is being shifted, as does the source of appendAll.
    array.insert(1, array[0]);
    array.appendAll(array);
    EXPECT_THAT(array, ElementsAre("b", "b", "c", "b", "b", "c"));
    EXPECT_EQ(array.indexOf("c"), 2);
    EXPECT_EQ(array.indexOf("a"), -1);

    array = before;
    array.removeLast();
    EXPECT_THAT(array, ElementsAre("a", "b"));
    array.removeLast(3);
    EXPECT_THAT(array, IsEmpty());
    EXPECT_THAT(before, ElementsAre("a", "b", "c"));
}

TEST(blockArray, ofViewsDeletesOnlyWhatItsElementsOwn) {
    const auto tree = grow("R(A)");
    metaTreePtrT copy;
    {
        const metaBlockArrayT<metaObjectC> views{metaObjectC(nodeOf(tree, "A")), tree};
        copy = views.back().getNode();
        EXPECT_EQ(shapeOf(copy), "R(A)");
    }
    // The array's copy of the tree went with it; the view of A deleted nothing.
    EXPECT_EQ(shapeOf(copy), "none");
    EXPECT_EQ(shapeOf(tree), "R(A)");
}
