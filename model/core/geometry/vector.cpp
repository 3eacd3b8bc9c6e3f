#include "model/core/geometry/vector.h"

#include <numbers>

namespace {

double crossOf(const mVectorT<2>& a, const mVectorT<2>& b) { return a.perpendicular().dot(b); }

} // namespace

bool intersectLines2d(const mVectorT<2>& a0, const mVectorT<2>& a1, const mVectorT<2>& b0, const mVectorT<2>& b1,
                      mVectorT<2>& point) {
    const mVectorT<2> alongA = a1 - a0, alongB = b1 - b0;
    const double denominator = crossOf(alongA, alongB);
    if (std::abs(denominator) < 1e-16) return false;
    point = a0 + alongA * (crossOf(b0 - a0, alongB) / denominator);
    return true;
}

double angleDeg2d(const mVectorT<2>& a, const mVectorT<2>& b) {
    const double angle = std::atan2(crossOf(a, b), a.dot(b)) * 180.0 / std::numbers::pi;
    // A tiny negative angle would round to the full turn.
    return angle < 0 ? std::min(angle + 360.0, std::nextafter(360.0, 0.0)) : angle;
}

bool circleCenter3Points(const mVectorT<2>& p1, const mVectorT<2>& p2, const mVectorT<2>& p3, mVectorT<2>& center) {
    const mVectorT<2> chord0 = p2 - p1, chord1 = p2 - p3;
    const mVectorT<2> middle0 = p1 + chord0 / 2.0, middle1 = p3 + chord1 / 2.0;
    return intersectLines2d(middle0, middle0 + chord0.perpendicular(), middle1, middle1 + chord1.perpendicular(),
                            center);
}

bool isOnCircle3Points(const mVectorT<2>& p0, const mVectorT<2>& p1, const mVectorT<2>& p2, const mVectorT<2>& q,
                       double tolerance) {
    if ((p1 - p0).setLength(1.0).dot((p2 - p0).setLength(1.0)) > parallelCosine) return false;
    mVectorT<2> center;
    return circleCenter3Points(p0, p1, p2, center) &&
           std::abs((q - center).length() - (p1 - center).length()) <= tolerance;
}
