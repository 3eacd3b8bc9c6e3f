/*
 * Implements the shapes that store nothing but points, so moving or scaling one means doing that
 * to its child points. Nothing here is curved, so the polylines are exact and ignore the step. The
 * intersection curve hands its stored points to `fitPolyline` to become lines and arcs.
 */
#include "model/2d/shapes/lines.h"

#include "model/2d/shapes/fit.h"
#include "model/core/registry.h"

namespace {

// The initialiser does the work, at start-up: it registers the classes so that a plain shape view
// can find them by tag. `mBaseIntCrvC` is left out because it is no shape and has no key.
const bool linesRegistered = registerClasses<mBaseShape2dC, mBasePoint2dC, mBaseLine2dC, mBaseIntCrv2dC>();

// Serves plane and space points alike. The size is tested first because an empty list has no
// `points[0]`, and a single point doesn't count as closed.
bool endsWhereItStarts(const auto& points) {
    return points.size() >= 2 && points[0].isEqual(points.back(), negligibleLength);
}

} // namespace

bool mBasePoint2dC::getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) {
    min = max = getPoint().getVector();
    return true;
}

bool mBasePoint2dC::transform(const mMatrixT<3>& matrix) {
    findChild<mObjPoint2dC>().transform(matrix);
    return true;
}

// One point makes no segment, so the inherited `getEndPoints` declines and `toLinesAndArcs` makes
// nothing of it.
int32_t mBasePoint2dC::getPolyline(mPolyline2dC& points, double) {
    points = {getPoint().getVector()};
    return points.count();
}

bool mBasePoint2dC::scale(double factor) {
    getPoint().scale(factor);
    return true;
}

double mBaseLine2dC::length() { return (getEndPoint() - getStartPoint()).length(); }

bool mBaseLine2dC::getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) {
    const mVectorT<2> start = getStartPoint();
    // Starting from a point of the line needs no empty box: (5, 1) to (2, 3) gives (2, 1) and (5,
    // 3).
    mBoxT<2> box{start, start};
    box.enclose(getEndPoint());
    min = box.low;
    max = box.high;
    return true;
}

bool mBaseLine2dC::transform(const mMatrixT<3>& matrix) {
    getStartPointObj().transform(matrix);
    getEndPointObj().transform(matrix);
    return true;
}

int32_t mBaseLine2dC::getPolyline(mPolyline2dC& points, double) {
    points = {getStartPoint(), getEndPoint()};
    return points.count();
}

bool mBaseLine2dC::scale(double factor) {
    getStartPointObj().scale(factor);
    getEndPointObj().scale(factor);
    return true;
}

bool mBaseLine2dC::getEndPoints(mVectorT<2>& start, mVectorT<2>& end) {
    start = getStartPoint();
    end = getEndPoint();
    return true;
}

bool mBaseLine2dC::setEndPoints(const mVectorT<2>& start, const mVectorT<2>& end) {
    getStartPointObj().set(start);
    getEndPointObj().set(end);
    return true;
}

// Both points are read as values before either is written, so neither overwrites the other.
bool mBaseLine2dC::reverse() { return setEndPoints(getEndPoint(), getStartPoint()); }

bool mBaseIntCrvC::isClosed3d() const { return endsWhereItStarts(getPoints3d().getPoints()); }

bool mBaseIntCrv2dC::isClosed() const { return endsWhereItStarts(getPoints2d().getPoints()); }

int32_t mBaseIntCrv2dC::fitLinesAndArcs(double tolerance, mBaseShapes2dC* out) const {
    return fitPolyline(getPoints2d().getPoints(), tolerance, out);
}

bool mBaseIntCrv2dC::transform(const mMatrixT<3>& matrix) {
    getPoints2d().transform(matrix);
    return true;
}

int32_t mBaseIntCrv2dC::getPolyline(mPolyline2dC& points, double) {
    points = getPoints2d().getPoints();
    return points.count();
}

bool mBaseIntCrv2dC::scale(double factor) {
    getPoints2d().scale(factor);
    return true;
}

int32_t mBaseIntCrv2dC::toLinesAndArcs(double, double tolerance, mBaseShapes2dC* out) {
    return fitLinesAndArcs(tolerance, out);
}
