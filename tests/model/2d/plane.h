// Matrices of the plane, and a comparison of points that shows them.
#pragma once

#include "model/2d/shapes/polar.h"
#include "model/2d/shapes/shape.h"
#include "tests/model/core/shapes.h"

inline mMatrixT<3> planeMotion(double degrees, const mVectorT<2>& shift = {}) {
    const mVectorT<2> along = directionAtRadians(degreesToRadians(degrees));
    return mMatrixT<3>().setIdentity().setXAxis(along).setYAxis(along.perpendicular()).setTranslation(shift);
}

inline mMatrixT<3> planeShift(double x, double y) { return planeMotion(0, {x, y}); }
inline mMatrixT<3> planeMirror() { return planeMotion(30, {1, 2}) * planeMotion(0).setXAxis({-1, 0}); }

inline testing::AssertionResult isAt(const mVectorT<2>& point, const mVectorT<2>& wanted) {
    if (point.isEqual(wanted, 1e-9)) return testing::AssertionSuccess();
    return testing::AssertionFailure() << point.x() << ' ' << point.y() << " for " << wanted.x() << ' ' << wanted.y();
}

inline mPolyline2dC polylineOf(const metaObjectVirtualDataBaseC& shape, double step = 0) {
    mPolyline2dC points;
    const int32_t count = viewAs<mBaseShape2dC>(shape).getPolyline(points, step);
    EXPECT_EQ(count, points.count());
    return points;
}

// "minX minY maxX maxY", or "none".
inline std::string boxOf(auto&& view) {
    mVectorT<2> min, max;
    if (!view.getBoundingBox(min, max)) return "none";
    std::ostringstream out;
    for (const double number : {min.x(), min.y(), max.x(), max.y()}) out << ' ' << std::round(number * 1e6) / 1e6 + 0.0;
    return out.str().substr(1);
}
