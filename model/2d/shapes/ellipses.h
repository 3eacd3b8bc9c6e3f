// ELLIPSE(POINT ANGLE RAD1 RAD2): a centre, the direction of the first semi-axis and the lengths of both. An ELLIPSEARC
// also has ANGLE1 and ANGLE2, between which it runs counter-clockwise: eccentric angles, not polar ones. All are
// degrees.
#pragma once

#include "model/2d/shapes/shape.h"

class mBaseEllipseCore2dC : public mBaseShape2dC {
public:
    using mBaseShape2dC::mBaseShape2dC;

    mObjPoint2dC getCenterNode() { return child<mObjPoint2dC>(); }
    mVectorT<2> getCenter() { return getCenterNode().getVector(); }
    double getAngle(bool* found = nullptr) const { return getNumber<"ANGLE">(found); }
    void setAngle(double angle) { setNumber<"ANGLE">(angle); }
    double getRadius1(bool* found = nullptr) const { return getNumber<"RAD1">(found); }
    void setRadius1(double radius) { setNumber<"RAD1">(radius); }
    double getRadius2(bool* found = nullptr) const { return getNumber<"RAD2">(found); }
    void setRadius2(double radius) { setNumber<"RAD2">(radius); }

    void getAxisPoints(mVectorT<2>& end1, mVectorT<2>& end2);
    void getAxisVectors(mVectorT<2>& axis1, mVectorT<2>& axis2) const;
    double getRadiusRatio() const { return getRadius1() / getRadius2(); }

    bool scale(double factor) override;

protected:
    // Whether one radius is 0, or as good as that beside the other.
    bool isFlat() const;
    void transformFrame(const mMatrixT<3>& matrix);
    int32_t sample(mPolyline2dC& points, double fromDegrees, double sweepDegrees, double step);
};

class mBaseEllipse2dC : public mBaseEllipseCore2dC {
public:
    using mBaseEllipseCore2dC::mBaseEllipseCore2dC;
    static constexpr const char* classKey = "ELLIPSE";

    bool transform(const mMatrixT<3>& matrix) override;
    int32_t getPolyline(mPolyline2dC& points, double step) override { return sample(points, 0, 360, step); }
};

class mBaseEllipseArc2dC : public mBaseEllipseCore2dC {
public:
    using mBaseEllipseCore2dC::mBaseEllipseCore2dC;
    static constexpr const char* classKey = "ELLIPSEARC";

    double getAngle1(bool* found = nullptr) const { return getNumber<"ANGLE1">(found); }
    void setAngle1(double angle) { setNumber<"ANGLE1">(angle); }
    double getAngle2(bool* found = nullptr) const { return getNumber<"ANGLE2">(found); }
    void setAngle2(double angle) { setNumber<"ANGLE2">(angle); }

    void getArcEndPoints(mVectorT<2>& start, mVectorT<2>& end);
    // From 0 to 360, whatever is stored.
    double getSweepAngle() const;

    // A mirrored arc still runs counter-clockwise, so its start and end change places.
    bool transform(const mMatrixT<3>& matrix) override;
    int32_t getPolyline(mPolyline2dC& points, double step) override;
};
