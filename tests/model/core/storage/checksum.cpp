/*
 * Checks the checksum that a MOCRC node keeps over a part of its tree. Writing the tree as text
 * renews the stored value, in memory too, and checkCRC compares it with the present state. The
 * part covered is the target of the node's reference or, without one, its parent.
 */
#include "model/core/storage/checksum.h"

#include "model/core/storage/crc32.h"
#include "model/core/storage/reference.h"
#include "tests/model/core/shapes.h"

namespace {

metaObjectCRCC guardOf(const metaObjectC& tree) { return metaObjectCRCC(nodeOf(tree, "MOCRC")); }

TEST(checksum, coversKeysAndTextsButNeitherNumbersNorStoragesNorSiblings) {
    const metaObjectC tree = grow("TOP(R(A(5) MOREF(X('y')) B('text' _) MOCRC(CRCVALUE(1))) NEXT)");
    // A number adds the letters VAL whatever its value, and an empty node adds nothing. This
    // leaves R, A, VAL, B and text, ten characters in all, with both storages skipped.
    EXPECT_EQ(subtreeCrc(nodeOf(tree, "R")), crc32("RAVALBtext", 10));
    EXPECT_EQ(subtreeCrc(nodeOf(tree, "MOREF")), 0u);
}

TEST(checksum, isRenewedByEveryWriteAndValidAfterTheRead) {
    metaObjectC tree = grow("R(MOCRC A(5) B('old'))");
    EXPECT_FALSE(guardOf(tree).checkCRC());
    bool sawUpperHalf = false;
    for (int32_t round = 0; round < 8; ++round) {
        tree.setString<"B">(mzComStringC::number(round));
        EXPECT_FALSE(guardOf(tree).checkCRC());
        const metaObjectC again = writtenAndRead(tree);
        EXPECT_TRUE(guardOf(again).checkCRC());
        EXPECT_TRUE(again.compareTree(tree));
        // The value of a number is not covered, so the checksum stays valid after this change.
        tree.setNumber<"A">(round);
        EXPECT_TRUE(guardOf(tree).checkCRC());

        const uint32_t checksum = subtreeCrc(tree.getNode());
        // A checksum above INT32_MAX does not fit a signed integer. At least one round has to
        // produce one, or the check of the unsigned form would prove nothing.
        sawUpperHalf = sawUpperHalf || checksum > INT32_MAX;
        guardOf(tree).setNumber<"CRCVALUE">(checksum);
        EXPECT_TRUE(guardOf(tree).checkCRC());
    }
    EXPECT_TRUE(sawUpperHalf);
    EXPECT_EQ(shapeOf(nodeOf(tree, "CRCTYPE")), "CRCTYPE(0)");
    // Far outside any integer type, so it must be rejected and not converted.
    guardOf(tree).setNumber<"CRCVALUE">(1e300);
    EXPECT_FALSE(guardOf(tree).checkCRC());
}

TEST(checksum, guardsTheTargetOfItsReferenceOrElseItsParent) {
    const metaObjectC tree = grow("R(MOCRC GUARDED(A) FREE)");
    guardOf(tree).child<metaObjectRefC>().storeTargetPointer(nodeOf(tree, "GUARDED"));
    metaObjectC again = writtenAndRead(tree);
    nodeOf(again, "FREE").setKey("CHANGED");
    EXPECT_TRUE(guardOf(again).checkCRC());
    nodeOf(again, "A").setKey("B");
    EXPECT_FALSE(guardOf(again).checkCRC());

    again.removeChild("GUARDED");
    again.toString();
    // With the target gone, the write falls back to the parent, now R with the single other child
    // CHANGED.
    EXPECT_EQ(uint32_t(guardOf(again).getInt<"CRCVALUE">()), crc32("RCHANGED", 8));
}

TEST(checksum, withNothingToGuardItDoesNothing) {
    // As the root it has no parent, and it holds no reference either.
    auto alone = grow<metaObjectCRCC>("MOCRC");
    EXPECT_EQ(alone.writePrepare(1, {}), 0);
    EXPECT_EQ(shapeOf(alone), "MOCRC");
    EXPECT_FALSE(alone.checkCRC());
    EXPECT_FALSE(metaObjectCRCC().checkCRC());
}

} // namespace
