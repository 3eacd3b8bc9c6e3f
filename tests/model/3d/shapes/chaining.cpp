/*
 * Builds loops from loose lines, arcs and texts, has chainShapes order them in place, and checks
 * the outline that results. The line cases share one helper, which writes the chained lines as
 * text, so order, direction and added lines are compared in one string. The larger case compares
 * end points and total length instead.
 */
#include "model/3d/shapes/chaining.h"

#include "model/2d/shapes/polar.h"
#include "tests/model/3d/fixtures.h"

#include <array>
#include <numeric>
#include <random>

namespace {

// Each line is its start and its end.
std::string chainedLines(const std::vector<std::array<double, 4>>& lines) {
    auto shapes = metaObjectC::createNew<m3dLoopC>();
    for (const auto& line : lines) addShape(shapes, "LINE", {{line[0], line[1]}, {line[2], line[3]}});
    // The result is 1 for every list passed here, the empty one included.
    EXPECT_EQ(chainShapes(shapes), 1);
    std::ostringstream text;
    shapes.forEachChild<m3dLineC>([&](m3dLineC& line) {
        const mVectorT<2> start = line.getStartPoint(), end = line.getEndPoint();
        text << '(' << start.x() << ' ' << start.y() << ' ' << end.x() << ' ' << end.y() << ')';
    });
    return text.str();
}

TEST(chaining, ordersReversesBridgesAndCloses) {
    EXPECT_EQ(chainedLines({}), "");
    EXPECT_EQ(chainedLines({{0, 0, 1, 0}}), "(0 0 1 0)");
    // The second and third line are turned round to continue from (1 0), and a line from (0 1)
    // back to (0 0) closes the chain.
    EXPECT_EQ(chainedLines({{0, 0, 1, 0}, {1, 1, 1, 0}, {0, 1, 1, 1}}), "(0 0 1 0)(1 0 1 1)(1 1 0 1)(0 1 0 0)");
    // Input that is already closed comes back starting with its last line, and the closing line
    // has no length.
    EXPECT_EQ(chainedLines({{0, 0, 1, 0}, {1, 0, 1, 1}, {1, 1, 0, 1}, {0, 1, 0, 0}}),
              "(0 1 0 0)(0 0 1 0)(1 0 1 1)(1 1 0 1)(0 1 0 1)");
    EXPECT_EQ(chainedLines({{0, 0, 1, 0}, {5, 0, 6, 0}, {3, 0, 2, 0}}),
              "(0 0 1 0)(1 0 2 0)(2 0 3 0)(3 0 5 0)(5 0 6 0)(6 0 0 0)");
}

TEST(chaining, pointsMeetWithinTheToleranceAndPiecesAtAnyDistance) {
    // A gap of 1e-8 gets no bridge and both points keep their coordinates; 2e-8 gets a bridging
    // line.
    EXPECT_EQ(chainedLines({{0, 1, 0, 0}, {1e-8, 0, 1, 0}}), "(0 1 0 0)(1e-08 0 1 0)(1 0 0 1)");
    EXPECT_EQ(chainedLines({{0, 1, 0, 0}, {2e-8, 0, 1, 0}}), "(0 1 0 0)(0 0 2e-08 0)(2e-08 0 1 0)(1 0 0 1)");
    EXPECT_EQ(chainedLines({{0, 0, 1, 0}, {3e11, 0, 2e11, 0}}), "(0 0 1 0)(1 0 2e+11 0)(2e+11 0 3e+11 0)(3e+11 0 0 0)");
}

TEST(chaining, shuffledShapesBecomeTheirOutline) {
    const auto corner = [](double n) { return directionAtRadians(n * fullTurnRadians / 40) * 7; };
    std::mt19937 random(5);
    std::vector<int> sides(40);
    std::iota(sides.begin(), sides.end(), 0);
    std::shuffle(sides.begin(), sides.end(), random);
    auto shapes = metaObjectC::createNew<m3dLoopC>();
    double length = 0;
    for (const int n : sides) {
        auto shape = viewAs<mBaseShape2dC>(n % 3 ? addShape(shapes, "LINE", {corner(n), corner(n + 1)})
                                                 : addShape(shapes, "ARC", {corner(n), corner(n + .5), corner(n + 1)}));
        if (random() % 2) shape.reverse();
        length += shape.length();
    }

    chainShapes(shapes);
    mVectorT<2> start, end, reached;
    // Starting from the last shape's end makes the loop below check the closing joint as well.
    viewAs<mBaseShape2dC>(shapes.getShapeAt(shapes.count() - 1)).getEndPoints(start, reached);
    shapes.forEach([&](mBaseShape2dC& shape) {
        shape.getEndPoints(start, end);
        // The exchange returns the previous shape's end and stores this one's for the next round.
        EXPECT_THAT(start, isCloseTo(std::exchange(reached, end)));
        length -= shape.length();
    });
    EXPECT_NEAR(length, 0, 1e-9);
}

TEST(chaining, noLineLeadsToAShapeWithoutEnds) {
    auto shapes = grow<m3dLoopC>("LOOP(LINE(POINT(1 1) POINT(2 1)) TEXT LINE(POINT(2 1) POINT(2 2)))");
    chainShapes(shapes);
    EXPECT_EQ(shapeOf(shapes.getNode()),
              "LOOP(TEXT LINE(POINT(1 1) POINT(2 1)) LINE(POINT(2 1) POINT(2 2)) LINE(POINT(2 2) POINT(1 1)))");
}

} // namespace
