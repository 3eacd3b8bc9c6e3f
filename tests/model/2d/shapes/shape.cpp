/*
 * Checks the shapes of the plane through the view classes that share a tree: what they measure,
 * how they move, scale, reverse and turn into polylines. Shapes are grown from text, changed
 * through a view and then compared as text or point by point. The polyline serves as the common
 * yardstick, because a moved shape must yield the moved points of its old polyline. Later tests
 * take arcs, ellipses, intersection curves and whole lists in turn.
 */
#include "model/2d/shapes/arcs.h"
#include "model/2d/shapes/ellipses.h"
#include "model/2d/shapes/lines.h"
#include "tests/model/2d/plane.h"

namespace {

constexpr double halfTurn = std::numbers::pi;

// Each with attributes in front, which no operation may take for a point.
const char* const everyShape[] = {
    "SPOINT(EXTATTRLIST(7 8) POINT(3 -1))",
    "LINE(EXTATTRLIST(7 8) POINT(4 6) POINT(1 2))",
    "ARC(EXTATTRLIST(7 8) POINT(5 1) POINT(2 5) POINT(-1 0))",
    "ARC(EXTATTRLIST(7 8) POINT(0.1 0.3) POINT(10.1 30.3) POINT(70.1 210.3))",
    "ICRV2D(EXTATTRLIST(7 8) POINT(0 0) POINT(1 0) POINT(1 1))",
    "ELLIPSE(EXTATTRLIST(7 8) POINT(1 2) ANGLE(20) RAD1(2) RAD2(3))",
    "ELLIPSE(EXTATTRLIST(7 8) POINT(1 2) ANGLE(20) RAD1(0) RAD2(3))",
    "ELLIPSEARC(EXTATTRLIST(7 8) POINT(1 2) ANGLE(20) RAD1(3) RAD2(1) ANGLE1(272) ANGLE2(40))",
    "ELLIPSEARC(EXTATTRLIST(7 8) POINT(1 2) ANGLE(20) RAD1(-3) RAD2(-1) ANGLE1(12) ANGLE2(40))",
    "ELLIPSEARC(EXTATTRLIST(7 8) POINT(1 2) ANGLE(20) RAD1(3) RAD2(1) ANGLE1(10) ANGLE2(370))",
    "ELLIPSEARC(EXTATTRLIST(7 8) POINT(1 2) ANGLE(20) RAD1(3) RAD2(1) ANGLE1(390) ANGLE2(30))",
    "ELLIPSEARC(EXTATTRLIST(7 8) POINT(1 2) ANGLE(20) RAD1(-3) RAD2(0) ANGLE1(10) ANGLE2(82))",
    "ELLIPSEARC(EXTATTRLIST(7 8) POINT(1 2) ANGLE(20) RAD1(0) RAD2(2) ANGLE1(10) ANGLE2(82))",
    "ELLIPSEARC(EXTATTRLIST(7 8) POINT(1 2) ANGLE(20) RAD1(3) RAD2(1) ANGLE1(10) ANGLE2(100))",
    "ELLIPSEARC(EXTATTRLIST(7 8) POINT(100 200) ANGLE(20) RAD1(3) RAD2(1.8e-16) ANGLE1(10) ANGLE2(100))",
    "ELLIPSEARC(EXTATTRLIST(7 8) POINT(100 200) ANGLE(20) RAD1(-1.8e-16) RAD2(3) ANGLE1(10) ANGLE2(100))",
};

// Samples the shape before and after `change` and expects `image` to carry the old points onto the
// new ones. The old polyline has to be taken first, as `change` works on the shape in place. A
// failed ASSERT leaves only this helper, so the caller goes on with its next shape.
void expectImage(const char* tree, auto change, auto image, bool reversed = false) {
    auto shape = grow<mBaseShape2dC>(tree);
    const mPolyline2dC before = polylineOf(shape);
    EXPECT_TRUE(change(shape)) << tree;
    const mPolyline2dC after = polylineOf(shape);
    ASSERT_EQ(after.size(), before.size()) << tree;
    // With `reversed`, old point 0 is looked for at the end: of 37 points, 0 pairs with 36 and 1
    // with 35.
    for (std::size_t i = 0; i < before.size(); ++i)
        ASSERT_TRUE(isAt(after[reversed ? after.size() - 1 - i : i], image(before[i]))) << tree << ' ' << i;
    // The attribute numbers 7 and 8 must come through unscaled and unmoved.
    EXPECT_EQ(shapeOf(nodeOf(shape, "EXTATTRLIST")), "EXTATTRLIST(7 8)") << tree;
}

// The 3x3 matrix applied to a plane point includes the shift, so this covers turning, mirroring
// and moving at once.
void expectMapped(const char* tree, const mMatrixT<3>& matrix, bool reversed = false) {
    expectImage(
        tree, [&](mBaseShape2dC& shape) { return shape.transform(matrix); },
        [&](const mVectorT<2>& point) { return matrix * point; }, reversed);
}

} // namespace

TEST(shape2d, anUnknownTagGetsTheDefaults) {
    // The second tree is a bare value without a tag or children, which must behave like the
    // unknown tag.
    for (const char* tree : {"OTHER(POINT(1 2))", "5"}) {
        auto shape = grow<mBaseShape2dC>(tree);
        auto out = grow<mBaseShapes2dC>("L");
        mVectorT<2> a(7, 7), b(8, 8);
        EXPECT_EQ(shape.length(), 0);
        EXPECT_FALSE(shape.getBoundingBox(a, b) || shape.getEndPoints(a, b));
        // Calls that return false leave their output arguments as they were.
        EXPECT_TRUE(isAt(a, {7, 7}) && isAt(b, {8, 8}));
        EXPECT_FALSE(shape.transform(planeShift(1, 1)) || shape.setEndPoints(a, b) || shape.reverse());
        // Scaling reports success although nothing changes, unlike transform, which reports false.
        EXPECT_TRUE(shape.scale(2));
        EXPECT_EQ(shape.toLinesAndArcs(0, 1e-5, &out), 0);
        EXPECT_EQ(shapeOf(shape), tree);
    }
}

TEST(shape2d, measuresAsTheClassOfItsTag) {
    // The default step is 5 degrees, so a half turn gives 180 / 5 + 1 = 37 points and a circle 73.
    // The full ellipse has 74 points, thus 73 steps of about 4.93 degrees; none lands on 180, and
    // its box ends at -2 * cos(2.466 degrees) = -1.99815 instead of -2. An arc whose points lie on
    // one line is measured along them: 1 to 4 and back to 3 is 4 long. The x of 2e10 lies beyond
    // the 1e10 at which the search for a minimum starts, so that start remains in the box.
    const struct {
        const char* tree;
        double length;
        const char* box;
        int32_t points;
    } cases[] = {
        {"SPOINT(POINT(3 -1))", 0, "3 -1 3 -1", 1},
        {"LINE(POINT(4 2) POINT(1 6))", 5, "1 2 4 6", 2},
        {"LINE", 0, "0 0 0 0", 2},
        {"ARC(POINT(2 0) POINT(0 2) POINT(-2 0))", 2 * halfTurn, "-2 0 2 2", 37},
        {"ARC(POINT(1 0) POINT(0 -1) POINT(-1 0))", halfTurn, "-1 -1 1 0", 37},
        {"ARC(POINT(3 4) POINT(5 5) POINT(3 4))", 0, "3 4 3 4", 1},
        {"ARC(POINT(1 1) POINT(4 1) POINT(3 1))", 4, "1 1 4 1", 3},
        {"ARC(POINT(1 1) POINT(1 1) POINT(3 1))", 2, "1 1 3 1", 3},
        {"CIRCLE(POINT(2 3) RAD(5))", 10 * halfTurn, "-3 -2 7 8", 73},
        {"CIRCLE(POINT(2 3))", 0, "2 3 2 3", 73},
        {"ELLIPSE(POINT(0 0) RAD1(2) RAD2(1))", 0, "-1.99815 -0.999769 2 0.999769", 74},
        {"ELLIPSEARC(POINT(0 0) ANGLE(90) RAD1(2) RAD2(1) ANGLE1(0) ANGLE2(90))", 0, "-1 0 0 2", 20},
        {"ELLIPSEARC(RAD1(2) RAD2(1) ANGLE1(90) ANGLE2(90))", 0, "0 1 0 1", 1},
        {"ICRV2D(POINT(0 0) OTHER(9 9) POINT(1 2))", 0, "0 0 1 2", 2},
        {"ICRV2D(POINT(2e10 0))", 0, "1e+10 0 2e+10 0", 1},
        {"ICRV2D", 0, "none", 0},
    };
    for (const auto& each : cases) {
        auto shape = grow<mBaseShape2dC>(each.tree);
        EXPECT_NEAR(shape.length(), each.length, 1e-12) << each.tree;
        EXPECT_EQ(boxOf(shape), each.box) << each.tree;
        // The list already holds a point, which must not be part of the returned count.
        mPolyline2dC points{{9, 9}};
        EXPECT_EQ(shape.getPolyline(points, 0), each.points) << each.tree;
    }
}

TEST(shape2d, goesWhereItsPointsGo) {
    for (const char* tree : everyShape) {
        expectMapped(tree, planeMotion(130, {10, 20}));
        // The negative factor also turns the shape by half about the origin, while its points keep
        // their order.
        for (const double factor : {2.5, -1 / 25.4})
            expectImage(
                tree, [&](mBaseShape2dC& shape) { return shape.scale(factor); },
                [&](const mVectorT<2>& point) { return point * factor; });
    }
}

TEST(shape2d, aMirroredArcIsNotItsComplement) {
    // The numbers here and below are positions in everyShape, so a shape inserted there shifts
    // them.
    expectMapped(everyShape[2], planeMirror());
    // A mirror flips the sense of rotation, but these arcs are stored as a start and an end angle.
    // The same points therefore come out from the other end.
    for (const int elliptic : {7, 13}) expectMapped(everyShape[elliptic], planeMirror(), true);
    // With one radius zero or next to it the arc collapses onto a straight stroke, and here the
    // order of its points has to survive the mirror.
    for (const int flat : {11, 12, 14, 15}) expectMapped(everyShape[flat], planeMirror());
}

TEST(shape2d, onlyScalingChangesARadius) {
    auto shapes = grow<mBaseShapes2dC>("L(CIRCLE(POINT(1 2) RAD(3)) ELLIPSE(POINT(1 2) ANGLE(30) RAD1(2) RAD2(1)))");
    // The matrix doubles both axes, so the centre goes from (1 2) to (2 4), yet RAD stays 3. Only
    // scale(2) below takes it to 6.
    shapes.transform(planeMotion(0).setXAxis({2, 0}).setYAxis({0, 2}));
    EXPECT_EQ(shapeOf(shapes), "L(CIRCLE(POINT(2 4) RAD(3)) ELLIPSE(POINT(2 4) ANGLE(30) RAD1(2) RAD2(1)))");
    shapes.scale(2);
    // A factor of 0 leaves the shapes as they are instead of collapsing them.
    shapes.scale(0);
    EXPECT_EQ(shapeOf(shapes), "L(CIRCLE(POINT(4 8) RAD(6)) ELLIPSE(POINT(4 8) ANGLE(30) RAD1(4) RAD2(2)))");
}

TEST(shape2d, aMovedPointAndAScaledArcGainNoPoints) {
    auto point = grow<mBaseShape2dC>("SPOINT"), arc = grow<mBaseShape2dC>("ARC(POINT(1 2))");
    // Both calls succeed on shapes that lack points. The missing ones are not written as zeros,
    // and only the arc's one point is doubled.
    EXPECT_TRUE(point.transform(planeShift(1, 1)) && arc.scale(2));
    EXPECT_EQ(shapeOf(point) + shapeOf(arc), "SPOINTARC(POINT(2 4))");
}

TEST(shape2d, onlyLinesAndArcsTakeNewEndPoints) {
    // The second text is the shape after new ends (1 2) and (3 4) and then a reversal, hence (3 4)
    // first; the arc keeps its middle point. A nullptr means that both calls refuse and the tree
    // stays unchanged.
    const std::pair<const char*, const char*> cases[] = {
        {"LINE", "LINE(POINT(3 4) POINT(1 2))"},
        {"ARC(POINT(1 0) POINT(0 1) POINT(-1 0))", "ARC(POINT(3 4) POINT(0 1) POINT(1 2))"},
        {"CIRCLE(POINT(0 0) RAD(1))", nullptr},
        {"ICRV2D(POINT(0 0) POINT(1 1))", nullptr},
    };
    for (const auto& [tree, changed] : cases) {
        auto shape = grow<mBaseShape2dC>(tree);
        EXPECT_EQ(shape.setEndPoints({1, 2}, {3, 4}), changed != nullptr);
        EXPECT_EQ(shape.reverse(), changed != nullptr);
        EXPECT_EQ(shapeOf(shape), changed ? changed : tree);

        mVectorT<2> start, end;
        // Circles and curves do report end points, though they refuse new ones.
        EXPECT_TRUE(shape.getEndPoints(start, end));
        EXPECT_TRUE(isAt(start, polylineOf(shape)[0]) && isAt(end, polylineOf(shape).back())) << tree;
    }
    mVectorT<2> start, end;
    EXPECT_FALSE(grow<mBaseShape2dC>("SPOINT(POINT(1 1))").getEndPoints(start, end));
}

TEST(shape2d, aStepThatIsNoPositiveNumberIsTheDefault) {
    const auto circle = grow("CIRCLE(POINT(0 0) RAD(1))");
    // The step is in radians: 10 degrees give 360 / 10 + 1 = 37 points, half as many steps as the
    // default.
    EXPECT_EQ(polylineOf(circle, degreesToRadians(10)).size(), 37u);
    for (const double step : {-1.0, double(NAN), double(INFINITY)}) {
        EXPECT_EQ(polylineOf(circle, step).size(), 73u);
        for (const char* tree : everyShape)
            EXPECT_EQ(polylineOf(grow(tree), step).size(), polylineOf(grow(tree)).size()) << tree;
    }
    // A positive but tiny step must not be taken literally, or one degree of arc would ask for
    // about 1e298 points.
    EXPECT_LT(polylineOf(grow("ELLIPSEARC(RAD1(1) RAD2(1) ANGLE2(1))"), 1e-300).size(), 20000u);
}

TEST(arc2d, derivesItsCircleFromItsPoints) {
    // Seen from the centre (1 1) the points lie at 0, 180 and 270 degrees, so the arc runs
    // counterclockwise over 270 degrees with radius 2.
    auto arc = grow<mBaseArc2dC>("ARC(POINT(3 1) POINT(-1 1) POINT(1 -1))");
    double start = 0, end = 0;
    for (const bool clockwise : {false, true}) {
        EXPECT_TRUE(isAt(arc.getCenter(), {1, 1}));
        EXPECT_EQ(arc.getRadius(), 2);
        EXPECT_EQ(arc.isClockwise(), clockwise);
        EXPECT_EQ(arc.getSweepAngle(), 270);
        arc.getAngles(start, end);
        EXPECT_TRUE(isAt({start, end}, clockwise ? mVectorT<2>(270, 0) : mVectorT<2>(0, 270)));
        // Ordered angles are the same in both directions, whereas getAngles swaps start and end
        // with the reversal.
        arc.getOrderedAngles(start, end);
        EXPECT_TRUE(isAt({start, end}, {0, 270}));
        // Prepares the clockwise pass; the second reversal restores the first direction.
        arc.reverse();
    }

    // Equal ends leave no circle to derive: the centre falls back to (0 0), and the ordered angles
    // span 0 to 360 while the sweep is 0.
    arc.setEndPoints({3, 0}, {3, 0});
    arc.getOrderedAngles(start, end);
    EXPECT_TRUE(isAt({start, end}, {0, 360}));
    EXPECT_EQ(arc.getSweepAngle(), 0);
    EXPECT_TRUE(isAt(arc.getCenter(), {0, 0}));
}

TEST(ellipse2d, hasAxesAndASweepOfAtMostOneTurn) {
    auto arc = grow<mBaseEllipseArc2dC>("ELLIPSEARC(POINT(1 1) ANGLE(90) RAD1(2) RAD2(1))");
    mVectorT<2> first, second;
    arc.getAxisPoints(first, second);
    // ANGLE(90) points the first axis upward, from (1 1) by 2 to (1 3), and the second to the
    // left, by 1 to (0 1).
    EXPECT_TRUE(isAt(first, {1, 3}) && isAt(second, {0, 1}));
    EXPECT_EQ(arc.getRadiusRatio(), 2);

    // Start angle, end angle and expected sweep. 1000 is 280 after two full turns, and from there
    // to 10 it is 90 degrees. From 0 to 360 is a full turn but from 360 to 0 an empty one, and an
    // end that is huge or no number gives a full turn.
    const double cases[][3] = {{270, 90, 180},  {0, 360, 360},      {360, 0, 0},  {1000, 10, 90},
                               {0, 1e300, 360}, {INFINITY, 0, 360}, {0, NAN, 360}};
    for (const auto& each : cases) {
        arc.setAngle1(each[0]);
        arc.setAngle2(each[1]);
        EXPECT_EQ(arc.getSweepAngle(), each[2]) << each[0];
        // Allows one point more than the plain count: 180 degrees may give 37 or 38.
        EXPECT_NEAR(polylineOf(arc).count(), each[2] / 5 + 1.5, 0.5) << each[0];
    }
    arc.setAngle1(1e300);
    arc.setAngle2(0);
    EXPECT_LE(polylineOf(arc).size(), 74u);
}

TEST(ellipse2d, keepsAFullOrAnEmptyTurnThatRoundingHasMissed) {
    // The same two angles in either order mean a sweep of 360 or of 0. After a turn the ends
    // coincide but for rounding, and a tiny error must not swap one sweep for the other.
    for (const char* angles : {"ANGLE1(152.3) ANGLE2(512.3)", "ANGLE1(512.3) ANGLE2(152.3)"}) {
        for (int degrees = 0; degrees < 360; degrees += 10) {
            auto arc = grow<mBaseEllipseArc2dC>(std::string("ELLIPSEARC(POINT(1 2) RAD1(3) RAD2(1) ") + angles + ")");
            const double sweep = arc.getSweepAngle();
            arc.transform(planeMotion(degrees, {1000, 20}));
            ASSERT_NEAR(arc.getSweepAngle(), sweep, 1e-9) << angles << ' ' << degrees;
        }
    }
}

TEST(intersectionCurve, isClosedWhenItsLastPointRepeatsTheFirst) {
    // Ends 1e-9 apart count as the same point, and the VEC3D behind the last point is not taken
    // for one.
    const std::pair<const char*, bool> cases[] = {
        {"C(POINT3D(1 2 3))", false},
        {"C(POINT3D(1 2 3) POINT3D(0 0 0) POINT3D(1 2 3.000000001) VEC3D(0 0 1))", true},
        {"C(POINT3D(1 2 3) POINT3D(1 2 3.0000001))", false},
    };
    for (const auto& [shape, closed] : cases) EXPECT_EQ(grow<mBaseIntCrvC>(shape).isClosed3d(), closed) << shape;

    auto curve = grow<mBaseIntCrv2dC>("ICRV2D(POINT(0 0) POINT(1 0))");
    EXPECT_FALSE(curve.isClosed());
    curve.appendPoint({0, 1e-9});
    EXPECT_TRUE(curve.isClosed());
}

TEST(shapes2d, areBoundedByThoseThatHaveABox) {
    // The circle counts with the size of its radius, so it spans -1 to 3 and 1 to 5; joined with
    // the line this gives -1 1 4 6.
    EXPECT_EQ(boxOf(grow<mBaseShapes2dC>("L(LINE(POINT(1 2) POINT(4 6)) OTHER CIRCLE(POINT(1 3) RAD(-2)))")),
              "-1 1 4 6");
    mVectorT<2> min, max;
    EXPECT_FALSE(grow<mBaseShapes2dC>("L(OTHER)").getBoundingBox(min, max));
    // Unlike a single shape without a box, an empty result overwrites the arguments, with a
    // minimum above the maximum.
    EXPECT_TRUE(isAt(min, {1e10, 1e10}) && isAt(max, {-1e10, -1e10}));
}

TEST(shapes2d, convertTheChosenTagsAndCopyTheRestInOrder) {
    const auto shapes = grow<mBaseShapes2dC>("L(SPOINT(POINT(1 1)) ICRV2D(POINT(0 0) POINT(1 0)) LINE(A))");
    // Mode, expected count and result. Mode 0 converts the named tag and copies the rest, mode 1
    // does the reverse, and mode 2 copies all three. The count covers converted shapes only, and a
    // converted SPOINT yields nothing. X shows that earlier entries stay.
    const std::tuple<int32_t, int32_t, const char*> cases[] = {
        {0, 1, "O(X SPOINT(POINT(1 1)) LINE(POINT(0 0) POINT(1 0)) LINE(A))"},
        {2, 0, "O(X SPOINT(POINT(1 1)) ICRV2D(POINT(0 0) POINT(1 0)) LINE(A))"},
        {1, 1, "O(X ICRV2D(POINT(0 0) POINT(1 0)) LINE(POINT(0 0) POINT(0 0)))"},
    };
    for (const auto& [mode, made, tree] : cases) {
        auto out = grow<mBaseShapes2dC>("O(X)");
        EXPECT_EQ(shapes.toLinesAndArcs(mode, {"ICRV2D"}, 0, 1e-5, &out), made);
        EXPECT_EQ(shapeOf(out), tree);
    }
}
