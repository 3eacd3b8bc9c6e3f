// Marks on a 3D part: a point, an edge or a face, each by a POINT3D on it, and a face also by its direction VEC3D.
// What an annotation stands for is told by FACD, the text form of a runtime-class instance.
#pragma once

#include "model/3d/base/geomOp.h"
#include "model/core/geometry/points.h"

class mRCClassInstanceC;

class m3dAnnotationC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    mzComStringC getFacd(bool* found = nullptr) const { return getString<"FACD">(found); }
    void setFacd(const mzComStringC& text) { setString<"FACD">(text); }
    // Read from that text into a tree of its own; unbound when there is none or it can't be read.
    mRCClassInstanceC readRecord() const;
};

// An object whose geometry is one point.
template<class Base, class Point = mObjPoint3dC>
class m3dPointHolderT : public Base {
public:
    using Base::Base;

    Point getPoint() { return this->template child<Point>(); }

    int scale(double factor) override {
        getPoint().scale(factor);
        return 1;
    }
    int transform(const mMatrixT<4>& matrix) override {
        getPoint().transform(matrix);
        return 1;
    }
};

class m3dAnnotationPointC : public m3dPointHolderT<m3dAnnotationC> {
public:
    using m3dPointHolderT::m3dPointHolderT;
    static constexpr const char* classKey = "ANNOTATIONPOINT";
};

class m3dAnnotationEdgeC : public m3dPointHolderT<m3dAnnotationC> {
public:
    using m3dPointHolderT::m3dPointHolderT;
    static constexpr const char* classKey = "ANNOTATIONEDGE";
};

class m3dAnnotationFaceC : public m3dPointHolderT<m3dAnnotationC> {
public:
    using m3dPointHolderT::m3dPointHolderT;
    static constexpr const char* classKey = "ANNOTATIONFACE";

    mObjVec3dC getDirection() { return child<mObjVec3dC>(); }

    int transform(const mMatrixT<4>& matrix) override;
};

// It speaks of a whole feature and has no geometry.
class m3dAnnotationFeatureC : public m3dAnnotationC {
public:
    using m3dAnnotationC::m3dAnnotationC;
    static constexpr const char* classKey = "ANNOTATIONFEAT";
};
