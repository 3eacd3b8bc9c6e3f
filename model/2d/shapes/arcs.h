// The arc, ARC(POINT POINT POINT), which runs from its start through a point on it to its end, and the circle,
// CIRCLE(POINT RAD). All else about an arc is derived from its points on every call; its angles are degrees.
#pragma once

#include "model/2d/shapes/shape.h"

// Without a circle through its points, its polyline and length follow the points themselves, and its centre is the
// origin. An arc that ends where it starts is that one point.
class mBaseArc2dC : public mBaseShape2dC, protected metaObjListPoint2dContainerC {
public:
    using mBaseShape2dC::mBaseShape2dC;
    static constexpr const char* classKey = "ARC";

    mObjPoint2dC getStartPointNode() { return getAt(0); }
    mObjPoint2dC getMidPointNode() { return getAt(1); }
    mObjPoint2dC getEndPointNode() { return getAt(2); }
    mVectorT<2> getStartPoint() { return getStartPointNode().getVector(); }
    mVectorT<2> getMidPoint() { return getMidPointNode().getVector(); }
    mVectorT<2> getEndPoint() { return getEndPointNode().getVector(); }

    mVectorT<2> getCenter();
    double getRadius();
    double getStartAngle();
    double getEndAngle();
    void getAngles(double& start, double& end);
    // Counter-clockwise from start to end, which is the larger: by a full turn when both are the same.
    void getOrderedAngles(double& start, double& end);
    bool isClockwise();
    // Below 360.
    double getSweepAngle();

    double length() override;
    // Of the polyline, so it may fall short between two samples.
    bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) override { return getPolylineBox(min, max); }
    bool transform(const mMatrixT<3>& matrix) override;
    int32_t getPolyline(mPolyline2dC& points, double step) override;
    bool scale(double factor) override;
    bool getEndPoints(mVectorT<2>& start, mVectorT<2>& end) override;
    // The mid point stays.
    bool setEndPoints(const mVectorT<2>& start, const mVectorT<2>& end) override;
    bool reverse() override;
};

class mBaseCircle2dC : public mBaseShape2dC {
public:
    using mBaseShape2dC::mBaseShape2dC;
    static constexpr const char* classKey = "CIRCLE";

    mObjPoint2dC getCenterNode() { return child<mObjPoint2dC>(); }
    mVectorT<2> getCenter() { return getCenterNode().getVector(); }
    double getRadius(bool* found = nullptr) const { return getNumber<"RAD">(found); }
    void setRadius(double radius) { setNumber<"RAD">(radius); }

    double length() override;
    bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) override;
    bool transform(const mMatrixT<3>& matrix) override;
    int32_t getPolyline(mPolyline2dC& points, double step) override;
    bool scale(double factor) override;
};
