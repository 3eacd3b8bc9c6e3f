/*
 * Checks what loops do with their shapes: merging lines, splitting circles, scaling, and stepping
 * to a neighbour. Loops are built from corners or grown from text, changed in place and compared
 * as text. The start corner and the order of the shapes therefore count, not just the outline.
 */
#include "model/3d/shapes/loops.h"
#include "tests/model/core/shapes.h"

namespace {

using loopCornersC = std::vector<mVectorT<2>>;

m3dLoopC loopThrough(const loopCornersC& corners) {
    auto loop = metaObjectC::createNew<m3dLoopC>();
    for (std::size_t i = 0; i < corners.size(); ++i)
        loop.addShape(m3dLineC::create(corners[i], corners[(i + 1) % corners.size()], false));
    return loop;
}

// The lines on either side of the loop's start merge too: from (1 0), the last line (0 0)-(1 0)
// joins the first, and the loop then starts at (0 0). Where everything cancels out, one line
// without length remains at the first corner.
TEST(loops, mergingLinesKeepsTheOutline) {
    const loopCornersC square{{0, 0}, {2, 0}, {2, 2}, {0, 2}};
    const struct {
        const char* what;
        loopCornersC before, after;
    } cases[] = {
        {"nothing to merge", square, square},
        {"a side in three pieces", {{0, 0}, {0.5, 0}, {1, 0}, {2, 0}, {2, 2}, {0, 2}}, square},
        {"a side split by the loop's start", {{1, 0}, {2, 0}, {2, 2}, {0, 2}, {0, 0}}, square},
        {"no length at corners", {{0, 0}, {0, 0}, {2, 0}, {2, 0}, {2, 2}, {0, 2}, {0, 0}}, square},
        {"no length within a side", {{0, 0}, {1, 0}, {1, 0}, {2, 0}, {2, 2}, {0, 2}}, square},
        {"there and back within a side", {{0, 0}, {1, 0}, {1, -1}, {1, 0}, {2, 0}, {2, 2}, {0, 2}}, square},
        {"there and back at the start", {{1, -1}, {1, 0}, {2, 0}, {2, 2}, {0, 2}, {0, 0}, {1, 0}}, square},
        {"nothing but there and back", {{1, 1}, {2, 1}}, {{1, 1}}},
        {"nothing but a point", {{1, 1}, {1, 1}, {1, 1}}, {{1, 1}}},
    };
    for (const auto& each : cases) {
        m3dLoopC loop = loopThrough(each.before);
        loop.mergeCollinearLines();
        EXPECT_EQ(shapeOf(loop), shapeOf(loopThrough(each.after))) << each.what;
    }
}

// The created shapes are temporaries that end with their statements, so the loop must hold what it
// needs itself, with or without the false argument.
TEST(loops, keepAShapeWhoeverOwnsIt) {
    auto loop = metaObjectC::createNew<m3dLoopC>();
    loop.addShape(m3dLineC::create({1, 2}, {3, 5}));
    loop.addShape(m3dArcC::create({3, 5}, {4, 7}, {0, 6}));
    loop.addShape(m3dLineC::create({0, 6}, {1, 2}, false));
    EXPECT_EQ(shapeOf(loop), "LOOP(LINE(POINT(1 2) POINT(3 5)) ARC(POINT(3 5) POINT(4 7) POINT(0 6)) "
                             "LINE(POINT(0 6) POINT(1 2)))");
}

// The lines at y=0 and y=2 are parallel, but they don't touch, as an arc lies between them on both
// sides.
TEST(loops, anArcKeepsParallelLinesApart) {
    const char* slot = "LOOP(LINE(POINT(0 0) POINT(4 0)) ARC(POINT(4 0) POINT(5 1) POINT(4 2)) "
                       "LINE(POINT(4 2) POINT(0 2)) ARC(POINT(0 2) POINT(-1 1) POINT(0 0)))";
    auto loop = grow<m3dLoopC>(slot);
    loop.mergeCollinearLines();
    EXPECT_EQ(shapeOf(loop), slot);
}

TEST(loops, onlyACircleThatIsAloneIsSplit) {
    auto loops = grow<m3dLoopsC>("SKETCH(LOOP(CIRCLE(POINT(1 2) RAD(5))) NAME('a') LOOP(CIRCLE CIRCLE) LOOP(LINE))");
    // The circle of radius 5 around (1 2) becomes two half circles, starting at (6 2) and running
    // through (1 7). Two circles in one loop stay whole.
    EXPECT_EQ(loops.splitCircles(), 1);
    EXPECT_EQ(shapeOf(loops), "SKETCH(LOOP(ARC(POINT(6 2) POINT(1 7) POINT(-4 2)) ARC(POINT(-4 2) POINT(1 -3) "
                              "POINT(6 2))) NAME('a') LOOP(CIRCLE CIRCLE) LOOP(LINE))");
    // Two arcs, two circles and one line; the NAME between the loops doesn't count.
    EXPECT_EQ(loops.getTotalShapeCount(), 5);
}

TEST(loops, theFirstShapeFollowsTheLast) {
    const auto loop = grow<m3dLoopC>("LOOP(A B C)"), other = grow<m3dLoopC>("LOOP(D E F)");
    std::string next, previous;
    // The fourth shape, E, belongs to the other loop. A shape that isn't found is followed by the
    // first, A, and preceded by the last, C, whatever its own position.
    for (const m3dShapeBaseC& shape :
         {loop.getShapeAt(0), loop.getShapeAt(1), loop.getShapeAt(2), other.getShapeAt(1)}) {
        next += shapeOf(loop.getNextShape(shape));
        previous += shapeOf(loop.getPreviousShape(shape));
    }
    EXPECT_EQ(next, "BCAA");
    EXPECT_EQ(previous, "CABC");
}

TEST(loops, aCentreLineIsScaledLikeALineButIsNone) {
    auto loops = grow<m3dLoopsC>("SKETCH(LOOP(CENTER(POINT(1 2) POINT(3 4))))");
    loops.scale(2);
    EXPECT_EQ(shapeOf(loops), "SKETCH(LOOP(CENTER(POINT(2 4) POINT(6 8))))");
    EXPECT_FALSE(isLineShape(nodeOf(loops, "CENTER")));
}

} // namespace
