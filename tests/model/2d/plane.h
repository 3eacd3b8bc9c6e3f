// Matrices of the plane, and a shape's polyline and box as tests compare them.
#pragma once

#include "model/2d/shapes/polar.h"
#include "model/2d/shapes/shape.h"
#include "tests/model/core/matchers.h"
#include "tests/model/core/shapes.h"

// Builds 3x3 matrices that turn and shift points of the plane, and reads a shape back as a
// polyline or a box. planeMirror negates x before it turns and shifts, so it also flips the sense
// of rotation.
inline mMatrixT<3> planeMotion(double degrees, const mVectorT<2>& shift = {}) {
    const mVectorT<2> along = directionAtRadians(degreesToRadians(degrees));
    return mMatrixT<3>().setIdentity().setXAxis(along).setYAxis(along.perpendicular()).setTranslation(shift);
}

inline mMatrixT<3> planeShift(double x, double y) { return planeMotion(0, {x, y}); }
inline mMatrixT<3> planeMirror() { return planeMotion(30, {1, 2}) * planeMotion(0).setXAxis({-1, 0}); }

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
    // Rounding to six decimals hides noise, and adding 0.0 turns -0 into 0, so -1e-9 prints as 0.
    // Each number brings a leading space, and substr(1) drops the first.
    for (const double number : {min.x(), min.y(), max.x(), max.y()}) out << ' ' << std::round(number * 1e6) / 1e6 + 0.0;
    return out.str().substr(1);
}
