// Plain geometry that sketches, features and documents share: placements, which are kept right-handed, and the distance
// from a line in a sketch's plane.
#pragma once

#include "model/core/geometry/storedMatrix.h"

// No axis is normalised.
constexpr mMatrixT<4> makePlacement(const mVectorT<3>& origin, const mVectorT<3>& xAxis = {1, 0, 0},
                                    const mVectorT<3>& yAxis = {0, 1, 0}) {
    return mMatrixT<4>()
        .setIdentity()
        .setXAxis(xAxis)
        .setYAxis(yAxis)
        .setZAxis(xAxis.cross(yAxis))
        .setTranslation(origin);
}

// Right-handed about the line through `point`.
inline mMatrixT<4> makeRotation(const mVectorT<3>& point, const mVectorT<3>& axis, double degrees) {
    return makePlacement(point) * mMatrixT<4>(axis.x(), axis.y(), axis.z(), degrees) * makePlacement(-point);
}

// True when it had to reverse the y axis. What is drawn in the placement's plane then needs `sketchMirror` to stay
// where it is.
constexpr bool makeRightHanded(mMatrixT<4>& placement) {
    if (!placement.isLeftHanded()) return false;
    placement.setYAxis(-placement.getYAxis());
    return true;
}

// Moves a stored placement, and answers as `makeRightHanded` does.
inline bool moveRightHanded(metaObjMatrix4x4C stored, const mMatrixT<4>& matrix) {
    mMatrixT<4> placement = matrix * stored.toMatrix4x4();
    const bool mirrored = makeRightHanded(placement);
    stored.set(placement);
    return mirrored;
}

inline constexpr mMatrixT<3> sketchMirror = mMatrixT<3>().setIdentity().setYAxis({0, -1});

// The line through `a` and `b` has no ends. Where the two are one point, the foot and the distance are NaN.
inline mVectorT<2> projectPointOnLine2d(const mVectorT<2>& point, const mVectorT<2>& a, const mVectorT<2>& b) {
    const mVectorT<2> along = (b - a).setLength(1.0);
    return a + along * (point - a).dot(along);
}

inline double pointLineDistance2d(const mVectorT<2>& point, const mVectorT<2>& a, const mVectorT<2>& b) {
    return (point - projectPointOnLine2d(point, a, b)).length();
}
