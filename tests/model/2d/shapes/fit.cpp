/*
 * Checks how a run of points becomes lines, arcs and circles, first through fitPolyline itself and
 * then through toLinesAndArcs of a circle, an arc and an ellipse. Results gather in a list that
 * starts as an empty "L" and are compared as text or by their geometry. The tolerance is 1e-5
 * throughout.
 */
#include "model/2d/shapes/fit.h"

#include "model/2d/shapes/arcs.h"
#include "tests/model/2d/plane.h"

namespace {

// Without the word POINT and the sign of a zero.
std::string fitted(const mPolyline2dC& points) {
    auto out = grow<mBaseShapes2dC>("L");
    const int32_t made = fitPolyline(points, 1e-5, &out);
    EXPECT_EQ(made, out.count());
    std::string text = shapeOf(out);
    for (std::size_t at = 0; (at = text.find("POINT")) != std::string::npos;) text.erase(at, 5);
    // This takes the minus from -0.5 as well, so an expected coordinate between -1 and 0 could not
    // show its sign.
    for (std::size_t at = 0; (at = text.find("-0")) != std::string::npos;) text.erase(at, 1);
    return text;
}

} // namespace

TEST(fit, findsLinesArcsAndCircles) {
    // Three points off a line always share a circle, so (5 0) (3 4) (0 5) stays two lines; a
    // fourth point at distance 5 makes an arc, written as its first, second and last point. The
    // corners of the 8 by 6 rectangle all lie 5 from (4 3), since 4 and 3 are the legs of a right
    // triangle with hypotenuse 5.
    const std::pair<mPolyline2dC, const char*> cases[] = {
        {{}, "L"},
        {{{1, 1}}, "L"},
        {{{5, 0}, {3, 4}, {0, 5}}, "L(LINE((5 0) (3 4)) LINE((3 4) (0 5)))"},
        {{{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}, {5, 0}}, "L(LINE((0 0) (3 0)) LINE((3 0) (4 0)) LINE((4 0) (5 0)))"},
        {{{0, 0}, {0, 0}, {2, 0}, {3, 0}, {4, 0}},
         "L(LINE((0 0) (0 0)) LINE((0 0) (2 0)) LINE((2 0) (3 0)) LINE((3 0) (4 0)))"},
        {{{5, 0}, {4, 3}, {3, 4}, {0, 5}}, "L(ARC((5 0) (4 3) (0 5)))"},
        {{{5, -9}, {5, -4}, {5, 0}, {4, 3}, {3, 4}, {0, 5}, {-3, 4}, {-9, 4}},
         "L(LINE((5 -9) (5 0)) ARC((5 0) (4 3) (-3 4)) LINE((-3 4) (-9 4)))"},
        // What comes back to its first point is a circle, and the fit goes on from there.
        {{{0, 0}, {8, 0}, {8, 6}, {0, 6}, {0, 0}}, "L(CIRCLE((4 3) RAD(5)))"},
        {{{0, 0}, {8, 0}, {8, 6}, {0, 6}, {0, 0}, {-1, -1}}, "L(CIRCLE((4 3) RAD(5)) LINE((0 0) (-1 -1)))"},
        {{{0, 0}, {8, 0}, {8, 6}, {0, 0}}, "L(CIRCLE((4 3) RAD(5)))"},
        {{{0, 0}, {8, 0}, {8, 6}, {0, 6}, {8, 0}, {0, 0}}, "L(CIRCLE((4 3) RAD(5)))"},
        // What turns back or rests is not round.
        {{{0, 0}, {8, 0}, {8, 6}, {8, 0}, {0, 0}},
         "L(LINE((0 0) (8 0)) LINE((8 0) (8 6)) LINE((8 6) (8 0)) LINE((8 0) (0 0)))"},
        {{{5, 0}, {4.8, 1.4}, {4, 3}, {3, 4}, {5, 0}}, "L(ARC((5 0) (4.8 1.4) (3 4)) LINE((3 4) (5 0)))"},
        {{{0, 0}, {8, 0}, {8, 6}, {8, 6.000000001}, {9, 6}},
         "L(LINE((0 0) (8 0)) LINE((8 0) (8 6)) LINE((8 6) (8 6)) LINE((8 6) (9 6)))"},
        {{{0, 1}, {0.01, 0.999998}, {0.3, 1}, {0.3, 1.000002}, {0.01, 1.000004}},
         "L(ARC((0 1) (0.01 0.999998) (0.3 1)) LINE((0.3 1) (0.01 1)))"},
        {{{5, 0}, {4, 3}, {0, 5}, {-5, 0}, {0, -5}, {4, -3}, {4.8, 1.4}, {3, 4}}, // more than a turn
         "L(ARC((5 0) (4 3) (4.8 1.4)) LINE((4.8 1.4) (3 4)))"},
        {{{1, 2}, {1, 2.000000001}, {6, 7}, {11, 2}}, "L(LINE((1 2) (1 2)) LINE((1 2) (6 7)) LINE((6 7) (11 2)))"},
    };
    for (const auto& [points, shapes] : cases) EXPECT_EQ(fitted(points), shapes);
}

TEST(fit, givesCirclesAndArcsBack) {
    for (const double step : {0.0, 0.01}) {
        auto out = grow<mBaseShapes2dC>("L");
        EXPECT_EQ(grow<mBaseShape2dC>("CIRCLE(POINT(2 3) RAD(10))").toLinesAndArcs(step, 1e-5, &out), 1);
        // Adds to the same list, so the arc is entry 1 below.
        EXPECT_EQ(grow<mBaseShape2dC>("ARC(POINT(0 5) POINT(3 4) POINT(5 0))").toLinesAndArcs(step, 1e-5, &out), 1);
        EXPECT_EQ(shapeOf(out.getAt(0)), "CIRCLE(POINT(2 3) RAD(10))");
        auto arc = viewAs<mBaseArc2dC>(out.getAt(1));
        // Ends, centre and direction are compared instead of the text, so the arc's middle point
        // may differ from (3 4).
        EXPECT_TRUE(isAt(arc.getStartPoint(), {0, 5}) && isAt(arc.getEndPoint(), {5, 0}));
        EXPECT_TRUE(isAt(arc.getCenter(), {0, 0}) && arc.isClockwise());
    }
}

TEST(fit, followsAnEllipseWithoutAGap) {
    auto out = grow<mBaseShapes2dC>("L");
    EXPECT_GT(grow<mBaseShape2dC>("ELLIPSE(POINT(0 0) RAD1(4) RAD2(2))").toLinesAndArcs(0.01, 1e-5, &out), 4);
    // Where the previous piece ended. The first one has to begin at angle 0, which is (4 0) for
    // RAD1(4).
    mVectorT<2> reached(4, 0);
    out.forEach([&](mBaseShape2dC& shape) {
        const mPolyline2dC points = polylineOf(shape, 0.01);
        EXPECT_TRUE(isAt(points[0], reached));
        // Dividing by the radii maps the ellipse onto the unit circle, so the 1e-3 is a share of
        // the radii, not a length.
        for (const mVectorT<2>& point : points) EXPECT_NEAR(std::hypot(point.x() / 4, point.y() / 2), 1, 1e-3);
        reached = points.back();
    });
    EXPECT_TRUE(isAt(reached, {4, 0}));
}
