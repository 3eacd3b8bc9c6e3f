/*
 * Checks vectors, matrices and the circle and angle functions against values worked out by hand.
 * Computed results are mostly compared within 1e-12, while tolerances, ties and signs are tested
 * exactly at their limits. Matrices act on column vectors, so the matrix tests fix both the
 * storage order and the order of the factors.
 */
#include "model/core/geometry/matrix.h"
#include "tests/model/core/matchers.h"

#include <gtest/gtest.h>

namespace {

using vector2 = mVectorT<2>;
using vector3 = mVectorT<3>;
using placement = mMatrixT<4>;

// Three doubles without padding let a vector be read as plain numbers, and a matrix can be copied
// byte by byte.
static_assert(sizeof(vector3) == 3 * sizeof(double) && std::is_trivially_copyable_v<placement>);

template<class Value>
testing::AssertionResult near(const Value& actual, const Value& expected) {
    return isAt(actual, expected, 1e-12);
}

TEST(vector, isMadeOfZerosAFillOrAnotherVector) {
    EXPECT_TRUE(near(vector3(), {0, 0, 0}));
    // A bool gives zeros, not a fill with 1, unlike the double below.
    EXPECT_TRUE(near(vector3(true), {0, 0, 0}));
    EXPECT_TRUE(near(vector3(2.0), {2, 2, 2}));
    EXPECT_TRUE(near(vector2(vector3(1, 2, 3)), {1, 2}));
    EXPECT_TRUE(near(vector3(vector2(1, 2)), {1, 2, 0}));

    const double values[] = {5, 6, 7, 8};
    // Too few values leave the remaining components alone; surplus ones are ignored.
    EXPECT_TRUE(near(vector3(1.0).assign(values, 2), {5, 6, 1}));
    EXPECT_TRUE(near(vector3(1.0).assign(values, 4), {5, 6, 7}));
}

TEST(vector, computes) {
    const vector3 a(1, 2, 3), b(-4, 5, 6);
    EXPECT_TRUE(near(-(a + b * 2 - a / 2), {7.5, -11, -13.5}));
    EXPECT_EQ(dot(a, b), 24);
    EXPECT_TRUE(near(a.cross(b), {-3, -18, 13}));
    EXPECT_TRUE(near(vector2(3, 4).setLength(10).perpendicular(), {-8, 6}));
}

TEST(vector, comparesUpToAndWithTheTolerance) {
    // The difference is exactly 0.5, and the limit itself still counts as equal.
    EXPECT_TRUE(vector2(1, 2).isEqual({1, 2.5}, 0.5));
    EXPECT_FALSE(vector2(1, 2).isEqual({1, 2.5}, 0.49));
    EXPECT_TRUE(vector3(1, 2, 3).isParallel({-2, -4, -6}));
    EXPECT_FALSE(vector3(1, 2, 3).isParallel({1, 2, 3.001}));
}

TEST(vector, withoutLengthHasNoDirection) {
    EXPECT_FALSE(vector3().isParallel({1, 0, 0}));
    EXPECT_FALSE(vector2(1, 0).isParallel({}));
    const vector2 direction = vector2().setLength(1);
    // It doesn't even equal itself within 1e9, as is the case with components that are NaN.
    EXPECT_FALSE(direction.isEqual(direction, 1e9));
}

// For equal zeros maxOf returns its second argument and minOf its first, which the sign of zero
// reveals. A NaN gives way to the number.
TEST(vector, minimumAndMaximumSettleTies) {
    EXPECT_TRUE(std::signbit(maxOf(0.0, -0.0)));
    EXPECT_FALSE(std::signbit(minOf(0.0, -0.0)));
    EXPECT_EQ(maxOf(NAN, 1), 1);
    EXPECT_EQ(minOf(1, NAN), 1);
}

TEST(vector, anglesRunCounterClockwiseAndStayBelowTheFullTurn) {
    const std::pair<vector2, double> cases[] = {{{2, 0}, 0}, {{0, 1}, 90}, {{-1, 0}, 180}, {{0, -1}, 270}};
    for (const auto& [to, degrees] : cases) EXPECT_DOUBLE_EQ(angleDeg2d({1, 0}, to), degrees);
    // The angle is so slightly negative that adding 360 in double precision gives exactly 360,
    // which must not be returned.
    EXPECT_LT(angleDeg2d({1, 0}, {1, -1e-20}), 360);
}

TEST(vector, threePointsMakeACircleUnlessTheyAreInLine) {
    vector2 center;
    EXPECT_TRUE(circleCenter3Points({0, 0}, {1, 1}, {2, 0}, center));
    EXPECT_FALSE(circleCenter3Points({0, 0}, {1, 1}, {2, 2}, center));
    EXPECT_FALSE(circleCenter3Points({0, 0}, {0, 0}, {2, 0}, center));
    // The two failed calls have left the center of the first one in place.
    EXPECT_TRUE(near(center, {1, 0}));

    // The circle has center (1 0) and radius 1; the point is 1.5 from the center, so 0.5 off.
    EXPECT_TRUE(isOnCircle3Points({0, 0}, {1, 1}, {2, 0}, {1, -1.5}, 0.5));
    EXPECT_FALSE(isOnCircle3Points({0, 0}, {1, 1}, {2, 0}, {1, -1.5}, 0.4));
    // These points are nearly in line and count as no circle, so not even one of them lies on it.
    EXPECT_FALSE(isOnCircle3Points({0, 0}, {1, 0}, {2, 1e-6}, {0, 0}, 1));
}

TEST(matrix, liesColumnByColumn) {
    const double values[16] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
    placement matrix(values);
    EXPECT_TRUE(near(matrix.getYAxis(), {4, 5, 6}));
    // With true the values are read row by row, so the translation comes from places 3, 7 and 11.
    EXPECT_TRUE(near(placement(values, true).getTranslation(), {3, 7, 11}));
    // The translation is added, as for x: 0*1 + 4*10 + 8*100 + 12 = 852. A 2d point has z = 0,
    // which leaves 52.
    EXPECT_TRUE(near(matrix * vector3(1, 10, 100), {852, 964, 1076}));
    EXPECT_TRUE(near(matrix.transformPoint2d({1, 10}), {52, 64, 76}));

    // Element (2, 1) is column 2, row 1, so place 9; setValues overwrites just the first two
    // places.
    matrix.scaleTranslation(2).setElement(2, 1, -1).setValues(values + 14, 2);
    const double changed[16] = {14, 15, 2, 3, 4, 5, 6, 7, 8, -1, 10, 11, 24, 26, 28, 15};
    EXPECT_TRUE(near(matrix, placement(changed)));
    EXPECT_EQ(matrix.scaleElement(), 15);
}

TEST(matrix, theRightFactorActsFirst) {
    const placement turn(0, 0, 2, 90), shift = placement(7.0).setIdentity().setTranslation({1, 0, 0});
    // The shift leads to (2 0 5), which the quarter turn takes to (0 2 5). The axis needs no unit
    // length.
    EXPECT_TRUE(near(turn * shift * vector3(1, 0, 5), {0, 2, 5}));
    EXPECT_TRUE(near(shift * turn * vector3(1, 0, 5), {1, 1, 5}));
    EXPECT_TRUE(near(placement(1, 1, 1, 120) * vector3(1, 2, 3), {3, 1, 2}));
}

TEST(matrix, invertsARigidPlacement) {
    const placement rigid = placement(1, -2, 3, 37).setTranslation({4, 5, -6});
    EXPECT_TRUE(near(rigid * rigid.getInverse(), placement().setIdentity()));
    EXPECT_FALSE(rigid.isLeftHanded());
    // Reversing one axis turns the right-handed system into a left-handed one.
    EXPECT_TRUE(placement(rigid).setZAxis(-rigid.getZAxis()).isLeftHanded());
}

TEST(matrix, transformsThePlane) {
    const auto mirror = mMatrixT<3>().setIdentity().setColumn(1, vector3(0, -1, 0)).setTranslation({10, 20});
    EXPECT_TRUE(near(mirror * vector2(1, 2), {11, 18}));
    const double identity[] = {1, 0, 0, 1};
    EXPECT_TRUE(near(mMatrixT<2>(3.0).setIdentity(), mMatrixT<2>(identity)));
}

} // namespace
