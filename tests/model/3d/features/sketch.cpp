#include "tests/model/3d/fixtures.h"

namespace {

using sketch = partTestC;

m3dSketchC sketchWith(const std::string& content) { return grow<m3dSketchC>("SKETCH(" + content + ")"); }

// The start of each of its lines.
std::string cornersOf(const m3dLoopC& loop) {
    std::string corners;
    loop.forEachChild<mBaseLine2dC>(
        [&](mBaseLine2dC& line) { corners += testing::PrintToString(line.getStartPoint()); });
    return corners;
}

TEST_F(sketch, liesOnAFaceOrOnAPlane) {
    auto drawn = addSketchOnFace(items, "S", "E", makePlacement({1, 2, 3}));
    viewAs<m3dGeomOpBaseC>(drawn).scale(2);
    viewAs<m3dGeomOpBaseC>(drawn).transform(makePlacement({10, 0, 0}, {0, 1, 0}, {0, 0, 1}));
    EXPECT_THAT(drawn.getSketchOn().getFacePoint(), isCloseTo(mVectorT<3>(16, 2, 4)));
    EXPECT_THAT(drawn.getSketchOn().getFaceDirection(), isCloseTo(mVectorT<3>(1, 0, 0)));
    EXPECT_FALSE(drawn.hasShapeCollection());

    drawn.getSketchOn().setPlaneName("P");
    drawn.scale(2);
    drawn.transform(obliquePlacement());
    EXPECT_THAT(drawn.getSketchOn().getFacePoint(), isCloseTo(mVectorT<3>()));
    EXPECT_EQ(shapeOf(drawn.getSketchOn()), "SKETCHON(PLANE('P'))");
}

TEST_F(sketch, knowsTheOneItemThatIsBuiltOnIt) {
    const auto drawn = addSketch(items, "S", "P");
    EXPECT_FALSE(drawn.getUsingBodyFeature().isValid());
    addExtrusion(items, "BASE", "E", "S", 1);
    EXPECT_EQ(drawn.getUsingBodyFeature().getName(), "E");
    addSweep(items, "W", {"S"});
    EXPECT_FALSE(drawn.getUsingBodyFeature().isValid());

    auto hole = addDrilling(items, "D", "Own", "P", obliquePlacement(), 1, 1);
    EXPECT_FALSE(viewAs<m3dSketchC>(hole.getHistory().getAt(0)).getUsingBodyFeature().isValid());
}

TEST_F(sketch, movesItsShapesInItsPlaneAndInventsNoCenterLine) {
    const mMatrixT<3> shift = mMatrixT<3>().setIdentity().setTranslation({1, 2});
    auto bare = sketchWith("LOOP(SPOINT(POINT(0 0)))");
    bare.transformShapes(shift);
    EXPECT_EQ(shapeOf(bare), "SKETCH(LOOP(SPOINT(POINT(1 2))) SKETCHSHAPECOL)");

    auto full = sketchWith("CENTER(POINT(0 0) POINT(1 0)) SKETCHSHAPECOL(SPOINT(POINT(1 1))) LOOP(A B) LOOP(C)");
    full.transformShapes(shift);
    EXPECT_EQ(shapeOf(full),
              "SKETCH(CENTER(POINT(1 2) POINT(2 2)) SKETCHSHAPECOL(SPOINT(POINT(2 3))) LOOP(A B) LOOP(C))");

    metaBlockArrayT<mBaseShape2dC> shapes;
    EXPECT_EQ(bare.getAllShapes(shapes), 1);
    ASSERT_EQ(full.getAllShapes(shapes), 4);
    EXPECT_EQ(shapes[2].getKey() + shapes[3].getKey(), "CCENTER");
}

TEST_F(sketch, hasTheBoxOfThoseLoopsThatHaveOne) {
    mVectorT<2> low(7, 7), high(7, 7);
    auto drawn = sketchWith("LOOP LOOP(X) CENTER(POINT(0 0) POINT(99 0))");
    EXPECT_FALSE(drawn.getBoundingBox2d(low, high));
    EXPECT_THAT(low, isCloseTo(mVectorT<2>(7, 7)));

    addPolygonLoop(drawn, {{1, 2}, {5, 3}, {2, 4}});
    addPolygonLoop(drawn, {{3, 3}, {4, 9}});
    EXPECT_TRUE(drawn.getBoundingBox2d(low, high));
    EXPECT_THAT(low, isCloseTo(mVectorT<2>(1, 2)));
    EXPECT_THAT(high, isCloseTo(mVectorT<2>(5, 9)));
}

TEST_F(sketch, isASingleCircleWholeOrSplit) {
    auto drawn = sketchWith("LOOP(CIRCLE(POINT(1 2) RAD(5))) SKETCHSHAPECOL(LINE)");
    for (const int shapes : {1, 2}) {
        mVectorT<2> center;
        double radius = 0;
        EXPECT_EQ(drawn.getLoop(0).getChildCount(), shapes);
        EXPECT_TRUE(drawn.isSingleCircle(&center, &radius));
        EXPECT_THAT(center, isCloseTo(mVectorT<2>(1, 2)));
        EXPECT_NEAR(radius, 5, 1e-12);
        drawn.splitCircles();
    }

    const std::string upper = "ARC(POINT(1 0) POINT(0 1) POINT(-1 0))", flat = "ARC(POINT(1 0) POINT(0 0) POINT(-1 0))";
    const std::pair<std::string, bool> cases[] = {
        {upper + " ARC(POINT(-1 0) POINT(0 -1.0000005) POINT(1 0))", true},
        {upper + " ARC(POINT(-1 0) POINT(0 -1.000002) POINT(1 0))", false},
        {upper + " LINE(POINT(-1 0) POINT(0 -1) POINT(1 0))", false},
        {upper + " " + upper + " " + upper, false},
        {flat + " " + flat, false},
        {"CIRCLE) LOOP(CIRCLE", false},
    };
    for (const auto& [shapes, single] : cases)
        EXPECT_EQ(sketchWith("LOOP(" + shapes + ")").isSingleCircle(), single) << shapes;
}

TEST_F(sketch, mergesTheLinesOfEveryLoop) {
    auto drawn = addSketch(items, "S", "P");
    const m3dLoopC first = addPolygonLoop(drawn, {{0, 0}, {1, 0}, {2, 0}, {0, 2}});
    const m3dLoopC second = addPolygonLoop(drawn, {{5, 5}, {6, 5}, {6, 6}, {6, 7}});
    drawn.mergeCollinearLines();
    EXPECT_EQ(cornersOf(first) + cornersOf(second), "(0, 0)(2, 0)(0, 2)(5, 5)(6, 5)(6, 7)");
}

TEST_F(sketch, snapsItsLoopsToTheCenterLineAndStartsThemThere) {
    auto drawn = addSketch(items, "S", "P");
    const m3dLoopC near = addPolygonLoop(drawn, {{3, 4}, {1, 4}, {1, 0.25}, {3, -0.25}});
    const m3dLoopC twice = addPolygonLoop(drawn, {{5, 0}, {6, 0}, {7, 1}, {8, 0}, {9, 0}, {7, 5}});
    const m3dLoopC apart = addPolygonLoop(drawn, {{0, 9}, {0, 0.5}, {1, 0.5}});
    const auto tidy = [&] {
        drawn.snapToCenterLine(0.5);
        drawn.startLoopsAtCenterLine(0.5);
    };

    for (const bool withPointAsAxis : {false, true}) {
        if (withPointAsAxis) addCenterLine(drawn, {1, 0.25}, {1, 0.25});
        const mzComStringC before = drawn.getNode().treeText();
        tidy();
        EXPECT_TRUE(drawn.getLinesOnCenterLine().empty());
        EXPECT_EQ(drawn.getNode().treeText(), before);
    }

    drawn.getCenterLine().setEndPoints({-1, 0}, {0, 0});
    EXPECT_EQ(drawn.getLinesOnCenterLine().size(), 2u);
    tidy();
    EXPECT_EQ(cornersOf(near), "(1, 0)(3, 0)(3, 4)(1, 4)");
    EXPECT_EQ(cornersOf(twice), "(8, 0)(9, 0)(7, 5)(5, 0)(6, 0)(7, 1)");
    EXPECT_EQ(cornersOf(apart), "(0, 9)(0, 0.5)(1, 0.5)");
    EXPECT_EQ(drawn.getLinesOnCenterLine().size(), 3u);
    EXPECT_TRUE(drawn.isOnCenterLine(m3dLineC(near.getFirst())));
    EXPECT_FALSE(drawn.isOnCenterLine(m3dLineC(near.getChildAt(1))));
}

} // namespace
