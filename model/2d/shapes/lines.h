// The shapes that are nothing but their points: SPOINT(POINT), LINE(POINT POINT) from start to end, and the
// intersection curve ICRV2D(POINT ...). A point or a line that lacks a point gains an empty one when that is read.
#pragma once

#include "model/2d/shapes/shape.h"

class mBasePoint2dC : public mBaseShape2dC {
public:
    using mBaseShape2dC::mBaseShape2dC;
    static constexpr const char* classKey = "SPOINT";

    mObjPoint2dC getPoint() { return child<mObjPoint2dC>(); }

    double length() override { return 0; }
    bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) override;
    bool transform(const mMatrixT<3>& matrix) override;
    int32_t getPolyline(mPolyline2dC& points, double step) override;
    bool scale(double factor) override;
};

class mBaseLine2dC : public mBaseShape2dC, public metaObjListPoint2dContainerC {
public:
    using mBaseShape2dC::mBaseShape2dC;
    static constexpr const char* classKey = "LINE";

    mObjPoint2dC getStartPointObj() { return getAt(0); }
    mObjPoint2dC getEndPointObj() { return getAt(1); }
    mVectorT<2> getStartPoint() { return getStartPointObj().getVector(); }
    mVectorT<2> getEndPoint() { return getEndPointObj().getVector(); }

    double length() override;
    bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) override;
    bool transform(const mMatrixT<3>& matrix) override;
    int32_t getPolyline(mPolyline2dC& points, double step) override;
    bool scale(double factor) override;
    bool getEndPoints(mVectorT<2>& start, mVectorT<2>& end) override;
    bool setEndPoints(const mVectorT<2>& start, const mVectorT<2>& end) override;
    bool reverse() override;
};

// An intersection curve, whose points are children of its own node.
class mBaseIntCrvC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    metaObjListPoint3dContainerC getPoints3d() const { return viewAs<metaObjListPoint3dContainerC>(*this); }
    bool isClosed3d() const;
};

// Its points are its polyline, at any step.
class mBaseIntCrv2dC : public mBaseShape2dC, public mBaseIntCrvC {
public:
    using mBaseShape2dC::mBaseShape2dC;
    static constexpr const char* classKey = "ICRV2D";

    metaObjListPoint2dContainerC getPoints2d() const { return viewAs<metaObjListPoint2dContainerC>(*this); }
    void appendPoint(const mVectorT<2>& point) { getPoints2d().append(point); }
    bool isClosed() const;
    int32_t fitLinesAndArcs(double tolerance, mBaseShapes2dC* out) const;

    bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) override { return getPolylineBox(min, max); }
    bool transform(const mMatrixT<3>& matrix) override;
    int32_t getPolyline(mPolyline2dC& points, double step) override;
    bool scale(double factor) override;
    int32_t toLinesAndArcs(double step, double tolerance, mBaseShapes2dC* out) override;
};
