#include "model/2d/shapes/ellipses.h"

#include "model/2d/shapes/polar.h"
#include "model/core/registry.h"

namespace {

const bool ellipsesRegistered = registerClasses<mBaseShape2dC, mBaseEllipse2dC, mBaseEllipseArc2dC>();

// In degrees. Stored angles can miss a whole turn by rounding: 512.3 - 152.3 is less than 360.
constexpr double angleNoise = 1e-9;

// Whole turns are dropped, or a step added to a huge angle would be lost in rounding.
double radiansWithinTurn(double degrees) { return degreesToRadians(std::fmod(degrees, 360.0)); }

// An ellipse's numbers, read once.
struct ellipseFrameS {
    explicit ellipseFrameS(mBaseEllipseCore2dC& ellipse)
        : center(ellipse.getCenter()), along(directionAtRadians(radiansWithinTurn(ellipse.getAngle()))),
          radius1(ellipse.getRadius1()), radius2(ellipse.getRadius2()) {}

    mVectorT<2> pointAt(double radians) const {
        return center + (along * (radius1 * std::cos(radians)) + along.perpendicular() * (radius2 * std::sin(radians)));
    }
    double degreesAt(const mVectorT<2>& point) const {
        const mVectorT<2> offset = point - center;
        return degreesOfDirection({offset.dot(along) / radius1, offset.dot(along.perpendicular()) / radius2});
    }

    mVectorT<2> center, along;
    double radius1, radius2;
};

// Whether it is 0 but for rounding, so that nothing may be divided by it.
bool isNegligible(double radius, double otherRadius) { return std::abs(radius) <= 1e-8 * std::abs(otherRadius); }

bool mirrorsPlane(const mMatrixT<3>& matrix) { return matrix.getXAxis().perpendicular().dot(matrix.getYAxis()) < 0; }

} // namespace

void mBaseEllipseCore2dC::getAxisVectors(mVectorT<2>& axis1, mVectorT<2>& axis2) const {
    const mVectorT<2> along = directionAtRadians(radiansWithinTurn(getAngle()));
    axis1 = along * getRadius1();
    axis2 = along.perpendicular() * getRadius2();
}

void mBaseEllipseCore2dC::getAxisPoints(mVectorT<2>& end1, mVectorT<2>& end2) {
    const mVectorT<2> center = getCenter();
    getAxisVectors(end1, end2);
    end1 = center + end1;
    end2 = center + end2;
}

bool mBaseEllipseCore2dC::scale(double factor) {
    getCenterNode().scale(factor);
    setRadius1(getRadius1() * factor);
    setRadius2(getRadius2() * factor);
    return true;
}

bool mBaseEllipseCore2dC::isFlat() const {
    const double radius1 = getRadius1(), radius2 = getRadius2();
    return isNegligible(radius1, radius2) || isNegligible(radius2, radius1);
}

void mBaseEllipseCore2dC::transformFrame(const mMatrixT<3>& matrix) {
    const ellipseFrameS frame(*this);
    // A flat ellipse follows the axis that it has left.
    const mVectorT<2> along = isNegligible(frame.radius1, frame.radius2)
                                  ? -matrix.transformDirection(frame.along.perpendicular()).perpendicular()
                                  : matrix.transformDirection(isFlat() ? frame.along : frame.along * frame.radius1);
    getCenterNode().transform(matrix);
    if (const double angle = degreesOfDirection(along); std::isfinite(angle)) setAngle(angle);
}

int32_t mBaseEllipseCore2dC::sample(mPolyline2dC& points, double fromDegrees, double sweepDegrees, double step) {
    const ellipseFrameS frame(*this);
    const double from = radiansWithinTurn(fromDegrees), sweep = degreesToRadians(sweepDegrees);
    // Rounding must not take a step from a quarter turn: its samples, and so its box, would change when it is moved.
    const int32_t segments = toInteger(sweep / usableStep(step) * (1 + 1e-9)) + 1;
    points.clear();
    for (int32_t i = 0; i < segments; ++i) points.pushBack(frame.pointAt(from + i * (sweep / segments)));
    if (sweep > 0) points.pushBack(frame.pointAt(from + sweep));
    return points.count();
}

bool mBaseEllipse2dC::transform(const mMatrixT<3>& matrix) {
    transformFrame(matrix);
    return true;
}

void mBaseEllipseArc2dC::getArcEndPoints(mVectorT<2>& start, mVectorT<2>& end) {
    const ellipseFrameS frame(*this);
    start = frame.pointAt(radiansWithinTurn(getAngle1()));
    end = frame.pointAt(radiansWithinTurn(getAngle2()));
}

double mBaseEllipseArc2dC::getSweepAngle() const {
    double sweep = getAngle2() - getAngle1();
    if (sweep < 0) sweep = std::fmod(sweep, 360.0);
    if (sweep < 0) sweep += 360.0;
    return sweep <= 360.0 ? sweep : 360.0;
}

bool mBaseEllipseArc2dC::transform(const mMatrixT<3>& matrix) {
    mVectorT<2> start, end;
    getArcEndPoints(start, end);
    transformFrame(matrix);
    // The end points of a full turn can't be told from those of no turn, nor can a flat ellipse tell their angles.
    const double sweep = getSweepAngle();
    if (sweep > 360.0 - angleNoise || isFlat()) return true;

    if (sweep < angleNoise) end = start;
    if (mirrorsPlane(matrix)) std::swap(start, end);
    const ellipseFrameS moved(*this);
    const double angle1 = moved.degreesAt(matrix * start), angle2 = moved.degreesAt(matrix * end);
    if (std::isfinite(angle1) && std::isfinite(angle2)) {
        setAngle1(angle1);
        setAngle2(angle2);
    }
    return true;
}

int32_t mBaseEllipseArc2dC::getPolyline(mPolyline2dC& points, double step) {
    return sample(points, getAngle1(), getSweepAngle(), step);
}
