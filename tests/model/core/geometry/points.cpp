/*
 * Checks points, directions and matrices that are stored as tree nodes, and the lists that hold
 * them. Nodes are grown from text, read or changed through typed views and compared as text again.
 * A node with the wrong children is read as a default value, and writing gives it its proper form.
 * The box at the end is plain geometry without a tree.
 */
#include "model/core/geometry/points.h"

#include "model/core/geometry/box.h"
#include "model/core/geometry/storedMatrix.h"
#include "tests/model/core/shapes.h"

using testing::ElementsAre;

namespace {

template<std::size_t N>
std::vector<double> numbersOf(const mVectorT<N>& vector) {
    return {vector.data(), vector.data() + N};
}

} // namespace

TEST(points, ofAnotherShapeReadAsZeroAndAreMendedByWriting) {
    mMatrixT<4> shift;
    shift.setIdentity();
    shift.setTranslation({10, 20, 30});
    for (const char* shape : {"P", "P(1 2)", "P(1 2 3 4)", "P(1 2 'x')"}) {
        auto point = grow<mObjPoint3dC>(shape);
        bool found = true;
        EXPECT_THAT(numbersOf(point.getVector(&found)), ElementsAre(0, 0, 0)) << shape;
        EXPECT_FALSE(found);
        // Starting from zero, x becomes 10, then 20, then 30, and the write replaces the unfitting
        // children.
        EXPECT_EQ(shapeOf(point.transform(shift).scale(2).transform(shift)), "P(30 60 90)") << shape;
    }
}

TEST(points, a2dListCreatesWhatIsAskedForAndA3dListDoesNot) {
    auto flat = grow<metaObjListPoint2dContainerC>("R(POINT(1 2) TEXT)");
    // Just one POINT exists, so asking for index 2 creates two more; TEXT isn't counted.
    flat.getAt(2).set({3, 4});
    EXPECT_EQ(shapeOf(flat), "R(POINT(1 2) TEXT POINT POINT(3 4))");
    EXPECT_THAT(numbersOf(flat.getLast().getVector()), ElementsAre(3, 4));

    const auto spatial = viewAs<metaObjListPoint3dContainerC>(flat);
    EXPECT_FALSE(spatial.getAt(0).isValid() || spatial.getLast().isValid() || isPoint3dNode(flat.getLast()));
}

TEST(points, aListChangesItsPointsAndNothingElse) {
    auto flat = grow<metaObjListPoint2dContainerC>("R(POINT(1 2) TEXT(5) POINT(1 2 3))");
    flat.append({3, 4});
    flat.setAt(0, {2, 1});
    // There are three points, so writing to index 3 changes nothing, unlike getAt, which would
    // create it.
    flat.setAt(3, {9, 9});
    EXPECT_FALSE(flat.getExistingAt(3).isValid());
    flat.scale(2);
    flat.transform(mMatrixT<3>().setIdentity().setTranslation({10, 0}));
    // The node with three numbers read as (0 0) when scaled, was written back as such and then
    // moved to (10 0).
    EXPECT_EQ(shapeOf(flat), "R(POINT(14 2) TEXT(5) POINT(10 0) POINT(16 8))");

    auto spatial = grow<mObjPoints3dC>("R(VEC3D(0 0 1))");
    const double xyz[] = {1, 2, 3, 4, 5, 6};
    // A null pointer adds nothing despite its count of 2; the last call doubles the list with its
    // own points.
    spatial.appendPoints(xyz, 2).appendPoints(nullptr, 2).appendPoints(spatial.getPoints());
    spatial.setAt(1, {0, 0, 0});
    spatial.transform(mMatrixT<4>().setIdentity().setTranslation({1, 0, 0}));
    EXPECT_EQ(shapeOf(spatial), "R(VEC3D(0 0 1) POINT3D(2 2 3) POINT3D(1 0 0) POINT3D(2 2 3) POINT3D(5 5 6))");
}

TEST(points, aDirectionTurnsButDoesNotMove) {
    auto direction = grow<mObjVec3dC>("VEC3D(0 0 1)");
    direction.transform(mMatrixT<4>().setIdentity().setZAxis({0, 2, 0}).setTranslation({5, 0, 0}));
    // The z axis maps to (0 2 0); the translation is left out, and the length isn't reduced to 1.
    EXPECT_EQ(shapeOf(direction), "VEC3D(0 2 0)");
}

TEST(storedMatrix, scalesItsTranslationAndReadsAnotherShapeAsTheIdentity) {
    auto matrix = grow<mObjMatrix4x4C>("MAT(1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16)");
    matrix.scale(2);
    EXPECT_EQ(shapeOf(matrix), "MAT(1 2 3 4 5 6 7 8 9 10 11 12 26 28 30 16)");

    // Fifteen numbers are no matrix, so the identity is returned and found becomes false.
    matrix.removeAt(0);
    bool found = true;
    EXPECT_TRUE(matrix.toMatrix4x4(&found).isEqual(mMatrixT<4>().setIdentity(), 0));
    EXPECT_FALSE(found);
}

TEST(box, stillEnclosesAllCornersWhenItIsTurned) {
    // Turning just low and high would put both at x = 0; the corners (1 -1) and (-1 1) are what
    // reach the square root of 2 there.
    const mBoxT<3> turned = mBoxT<3>{{-1, -1, 0}, {1, 1, 2}}.transformed(mMatrixT<4>(0, 0, 1, 45));
    EXPECT_TRUE(turned.low.isEqual({-std::sqrt(2), -std::sqrt(2), 0}, 1e-12));
    EXPECT_TRUE(turned.high.isEqual({std::sqrt(2), std::sqrt(2), 2}, 1e-12));
}
