/*
 * Checks scaling and moving on small trees of geometry nodes, and the helpers that classify
 * cylinders and measure against lines. The tree tests grow their input from text, run an operation
 * and compare both the number it returns and the text of the tree, so a node that must stay as it
 * is gets checked along with one that must change.
 */
#include "model/3d/base/boundingBox.h"
#include "model/3d/base/cylinderInfo.h"
#include "model/3d/base/placement.h"
#include "tests/model/core/shapes.h"

namespace {

TEST(geomOp, aNodeWithoutAClassAnswers0AndStaysAsItIs) {
    for (const char* shape : {"DRAWING(POINT3D(1 2 3))", "_(POINT3D(1 2 3))"}) {
        auto object = grow<m3dGeomOpBaseC>(shape);
        EXPECT_EQ(object.scale(2), 0);
        EXPECT_EQ(object.transform(makePlacement({1, 1, 1})), 0);
        EXPECT_EQ(shapeOf(object), shape);
    }
    EXPECT_EQ(m3dGeomOpBaseC().scale(2), 0);
}

TEST(geomOp, aListPassesOnToAllItsChildrenOrToThoseOfOneTag) {
    const auto list = grow("A(BBOX3D(POINTS3D(POINT3D(1 2 3))) 'text' ANNOTATIONPOINT(POINT3D(1 2 3)) B(BBOX3D))");
    EXPECT_EQ(viewAs<m3dGeomOpListT<metaObjListContainerC>>(list).scale(2), 1);
    // The scaling above reached both points and made them 2 4 6. This list passes the shift on to
    // the annotation point alone, which becomes 3 5 7.
    auto points = viewAs<m3dGeomOpListT<metaObjListContainerC, "ANNOTATIONPOINT">>(list);
    EXPECT_EQ(points.transform(makePlacement({1, 1, 1})), 1);
    EXPECT_EQ(shapeOf(list), "A(BBOX3D(POINTS3D(POINT3D(2 4 6))) 'text' ANNOTATIONPOINT(POINT3D(3 5 7)) B(BBOX3D))");
}

TEST(boundingBox, stillEnclosesTheModelAfterATurn) {
    // Moving only the two stored points would not do. The turned base rectangle has its corners at
    // (10, 0), (10.6, 0.8), (9.2, 0.6) and (9.8, 1.4), so the new extremes come from four
    // different corners. The vector between the points is no corner and keeps its numbers.
    auto box = grow<m3dGeomOpBaseC>("BBOX3D(POINTS3D(POINT3D(0 0 0) VEC3D(9 9 9) POINT3D(1 1 3)))");
    EXPECT_EQ(box.transform(makePlacement({10, 0, 0}, {0.6, 0.8, 0}, {-0.8, 0.6, 0})), 1);
    EXPECT_EQ(shapeOf(box), "BBOX3D(POINTS3D(POINT3D(9.2 0 0) VEC3D(9 9 9) POINT3D(10.6 1.4 3)))");
}

TEST(boundingBox, gainsNoCorners) {
    auto box = grow<m3dGeomOpBaseC>("BBOX3D");
    EXPECT_EQ(box.transform(makePlacement({1, 0, 0})), 1);
    EXPECT_EQ(shapeOf(box), "BBOX3D");
    EXPECT_EQ(box.scale(2), 1);
    // Scaling adds the empty list of points, moving does not.
    EXPECT_EQ(shapeOf(box), "BBOX3D(POINTS3D)");
}

TEST(cylinderInfo, isClassifiedAgainstTheZAxisOfAView) {
    const mMatrixT<4> alongX = makePlacement({}, {0, 1, 0}, {0, 0, 1});
    // The z axis of the view is the model's x axis. A cylinder along it gives 1, even when it
    // points backwards, one square to it gives 2, and an oblique one or one of no length gives 0.
    const std::pair<mVectorT<3>, int> cases[] = {{{-4, 1, 1}, 1}, {{1, 5, 7}, 2}, {{2, 2, 1}, 0}, {{1, 1, 1}, 0}};
    for (const auto& [end, orientation] : cases) {
        m3dCylinderInfoS cylinder({1, 1, 1}, end, 2);
        EXPECT_EQ(cylinder.classifyAxis(alongX), orientation != 0);
        EXPECT_EQ(cylinder.orientation, orientation);
    }
}

TEST(placement, aLineHasNoEnds) {
    // The line runs along y = 1 and the foot of the point lies at x = 12, beyond the second point
    // at x = 10. Two equal points give no direction, hence the NaN below.
    EXPECT_TRUE(projectPointOnLine2d({12, 4}, {0, 1}, {10, 1}).isEqual({12, 1}, 1e-12));
    EXPECT_DOUBLE_EQ(pointLineDistance2d({12, 4}, {0, 1}, {10, 1}), 3);
    EXPECT_TRUE(std::isnan(pointLineDistance2d({12, 4}, {0, 1}, {0, 1})));
}

} // namespace
