/*
 * Grows mesh parts, patches and boxes from text shapes, changes them, and compares the resulting
 * tree with the expected text. A change of unit is checked in the same way: it rescales the
 * coordinates and replaces the stored number. Patch normals are compared as vectors within a
 * tolerance, while the numbers elsewhere are chosen to print exactly. The last tests check how
 * boxes merge, empty ones included, and how a list keeps a pair of points.
 */
#include "tests/model/mesh/meshes.h"

namespace {

const char* const threadedPart = "MESHPART(MESH3DPKS(POINT3D(1 2 3)) MESH3DNORS(POINT3D(1 0 0) POINT3D(0 0 0)) "
                                 "MESHPARTTHRS(MESHPARTTHR(MPTS(1 1 1) MPTE(1 1 5) MPTD(4))) "
                                 "MESHPARTPREFS(UNITBASE(2)) MESHSIZE(MINPK(1 1 1) MAXPK(2 3 5)))";

// The matrix takes (x, y, z) to (10 - y, x, z), so the point (1 2 3) lands at (8 1 3). Normals
// turn without the shift, and MPTD keeps its 4. The box corners land at (9 1 1) and (7 2 5) and
// must be sorted again on each axis.
TEST(meshPart, movesPointsNormalsThreadsAndBox) {
    auto part = grow<mMeshDocC>(threadedPart);
    part.transform(quarterTurnAndShift());
    EXPECT_EQ(shapeOf(part), "MESHPART(MESH3DPKS(POINT3D(8 1 3)) MESH3DNORS(POINT3D(0 1 0) POINT3D(0 0 0)) "
                             "MESHPARTTHRS(MESHPARTTHR(MPTS(9 1 1) MPTE(9 1 5) MPTD(4))) "
                             "MESHPARTPREFS(UNITBASE(2)) MESHSIZE(MINPK(7 1 1) MAXPK(9 2 5)))");
}

TEST(meshPart, scalesThroughTheOrigin) {
    auto part = grow<mMeshDocC>(threadedPart);
    // A negative factor flips the normals but keeps their length, doubles MPTD without a sign, and
    // swaps the box corners: 1 and 5 along z become -10 and -2.
    part.scale(-2);
    EXPECT_EQ(shapeOf(part), "MESHPART(MESH3DPKS(POINT3D(-2 -4 -6)) MESH3DNORS(POINT3D(-1 0 0) POINT3D(0 0 0)) "
                             "MESHPARTTHRS(MESHPARTTHR(MPTS(-2 -2 -2) MPTE(-2 -2 -10) MPTD(8))) "
                             "MESHPARTPREFS(UNITBASE(2)) MESHSIZE(MINPK(-4 -6 -10) MAXPK(-2 -2 -2)))");
    // Zero leaves no direction, so the normals stay as the previous scale left them.
    part.scale(0);
    EXPECT_EQ(shapeOf(nodeOf(part, "MESH3DNORS")), "MESH3DNORS(POINT3D(-1 0 0) POINT3D(0 0 0))");
}

TEST(meshPart, takesAMalformedPointForTheOriginAndInventsNoBoxOrThread) {
    auto part =
        grow<mMeshDocC>("MESHPART(MESH3DPKS(POINT3D(1 2) OTHER(1 2 3) POINT3D(1 2 3 4)) MESH3DNORS(POINT3D(1)))");
    // Only a point of exactly three numbers is read as written, so both malformed ones land at (5
    // 6 7). OTHER holds three and moves despite its tag. The short normal stays, and MESHSIZE
    // appears without corners.
    part.transform(shiftBy({5, 6, 7}));
    EXPECT_EQ(shapeOf(part),
              "MESHPART(MESH3DPKS(POINT3D(5 6 7) OTHER(6 8 10) POINT3D(5 6 7)) MESH3DNORS(POINT3D(1)) MESHSIZE)");
}

TEST(meshPart, keepsItsTrueSizeInAnotherUnit) {
    auto part = grow<mMeshDocC>(threadedPart);
    // The factor is the old unit over the new one, 2 / 0.5 = 4. MPTD follows it, the normals
    // don't.
    part.setUnitBase(0.5, false);
    EXPECT_EQ(shapeOf(part), "MESHPART(MESH3DPKS(POINT3D(4 8 12)) MESH3DNORS(POINT3D(1 0 0) POINT3D(0 0 0)) "
                             "MESHPARTTHRS(MESHPARTTHR(MPTS(4 4 4) MPTE(4 4 20) MPTD(16))) "
                             "MESHPARTPREFS(UNITBASE(0.5)) MESHSIZE(MINPK(4 4 4) MAXPK(8 12 20)))");
    part.setUnitBase(2, false);
    EXPECT_EQ(shapeOf(part), threadedPart);

    auto bare = grow<mMeshDocC>("MESHPART");
    bare.setUnitBase(1, false);
    EXPECT_EQ(shapeOf(bare), "MESHPART(MESHPARTPREFS)");
}

TEST(meshDocument, ignoresWhatIsNoUnit) {
    for (const char* shape : {threadedPart, "MESHASM(MESHMEMS(MESHMEM) MESHASMPREFS(UNITBASE(2)))"}) {
        auto document = grow<mMeshDocC>(shape);
        // 1e-308 is positive and finite, but the factor 2 / 1e-308 overflows to infinity, so it is
        // refused like the others.
        for (const double unit : {0.0, -1.0, HUGE_VAL, std::nan(""), 1e-308}) document.setUnitBase(unit, true);
        EXPECT_EQ(shapeOf(document), shape);
    }
}

TEST(meshDocument, doesNothingUnderAnotherTag) {
    auto document = grow<mMeshDocC>("PART(MESH3DPKS(POINT3D(1 2 3)))");
    document.scale(2);
    document.transform(diagonalTurn());
    document.setUnitBase(2, true);
    EXPECT_FALSE(document.getPreferences().isValid());
    EXPECT_EQ(shapeOf(document), "PART(MESH3DPKS(POINT3D(1 2 3)))");
}

TEST(meshPatch, facesTheSideOfItsFirstNormal) {
    // The first three corners give the plane: 5 1 2 has the edges (2 0 -5) and (0 3 -5), whose
    // cross product (15 10 6) has the length 19. The first normal picks the side, and stands in
    // for the result where the corners span no plane.
    const std::tuple<const char*, const char*, mVectorT<3>> cases[] = {
        {"0 1 2", "0", {0, 0, 1}},     {"0 2 1 3", "0 1", {0, 0, 1}},
        {"0 1 2", "1", {0, 0, -1}},    {"5 1 2", "0", {15 / 19.0, 10 / 19.0, 6 / 19.0}},
        {"0 2 1", "2", {0, 0, -1}}, // across the normal, the order of the corners decides
        {"-1 1 2", "9", {0, 0, 1}}, // what is missing lies at the origin
        {"0 1 1", "0", {0, 0.6, 0.8}}, {"0 3 4", "0", {0, 0.6, 0.8}}, // on one line but for rounding
    };
    auto part = grow<mMeshPartC>(
        "MESHPART(MESH3DPKS(POINT3D(0 0 0) POINT3D(2 0 0) POINT3D(0 3 0) POINT3D(0.1 0.2 0.3) "
        "POINT3D(0.3 0.6 0.9) POINT3D(0 0 5)) MESH3DNORS(POINT3D(0 0.6 0.8) POINT3D(0 0 -1) POINT3D(1 0 0)))");
    for (const auto& [corners, normals, expected] : cases) {
        const std::string shape = std::string("MESHPATCH(MPKNRS(") + corners + ") MNORNRS(" + normals + "))";
        // A patch holds only positions, so it must hang in the part before they lead to points and
        // normals.
        mMeshPatchC patch(part.getPatches().appendChild(grow(shape).getNode(), true));
        EXPECT_TRUE(patch.getNormal().isEqual(expected, 1e-15)) << shape;
    }
}

TEST(meshSize, enclosesAllCornersAfterATurn) {
    auto size = grow<mMeshSizeC>("MESHSIZE(MINPK(0 0 0) MAXPK(1 1 1))");
    // (x, y) goes to (x - y, x + y). The stored corners alone would give x from 0 to 0; the
    // corners (1, 0) and (0, 1) widen it to -1 and 1.
    size.transform(diagonalTurn());
    EXPECT_EQ(shapeOf(size), "MESHSIZE(MINPK(-1 0 0) MAXPK(1 2 1))");
    size.merge(grow<mMeshSizeC>("MESHSIZE(MINPK(3 1 1) MAXPK(0 -4 0))")); // stored after a turn
    EXPECT_EQ(shapeOf(size), "MESHSIZE(MINPK(-1 -4 0) MAXPK(3 2 1))");
}

TEST(meshSize, isEmptyWithoutTwoWholeCornersOrInsideOut) {
    const char* const whole = "MESHSIZE(MINPK(1 2 3) MAXPK(4 5 6))";
    for (const char* shape : {"MESHSIZE", "MESHSIZE(MINPK MAXPK)", "MESHSIZE(MINPK(-9 -9 -9) MAXPK(9 9))",
                              "MESHSIZE(MINPK(1e+10 1e+10 1e+10) MAXPK(-1e+10 -1e+10 -1e+10))",
                              "MESHSIZE(MINPK(3.9e+08 3.9e+08 3.9e+08) MAXPK(-3.9e+08 -3.9e+08 -3.9e+08))"}) {
        // A reversed pair this large counts as empty, whereas the small reversed pair merged in
        // the test above is a box whose corners need sorting.
        auto empty = grow<mMeshSizeC>(shape), full = grow<mMeshSizeC>(whole);
        empty.transform(quarterTurnAndShift());
        empty.merge(empty);
        full.merge(empty);
        EXPECT_EQ(shapeOf(empty), shape);
        // This also proves that merging the empty box left the full one as it was.
        empty.merge(full);
        EXPECT_EQ(shapeOf(empty), whole);
    }
}

TEST(pointPair, isTheFirstTwoPoints) {
    auto list = grow<metaObjListPoint3dContainerC>("L(OTHER)");
    setPointPair(list, {9, 9, 9}, {9, 9, 9});
    list.append({7, 8, 9});
    // The second call overwrites the two points in place. OTHER is not counted as a point, and the
    // third point stays.
    setPointPair(list, {1, 2, 3}, {4, 5, 6});
    EXPECT_EQ(shapeOf(list), "L(OTHER POINT3D(1 2 3) POINT3D(4 5 6) POINT3D(7 8 9))");

    mVectorT<3> first, second;
    getPointPair(list, first, second);
    EXPECT_TRUE(first.isEqual({1, 2, 3}, 0) && second.isEqual({4, 5, 6}, 0));
}

} // namespace
