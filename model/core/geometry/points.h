// Points and directions, each stored as a list of two or three numbers, and lists of points. A point of any other
// shape reads as the zero vector, and writing mends it.
#pragma once

#include "model/core/geometry/matrix.h"
#include "model/core/lists.h"

template<class Self, std::size_t N>
class metaObjPointT : public metaObjListValContainerT<double> {
public:
    using metaObjListValContainerT::metaObjListValContainerT;

    mVectorT<N> getVector(bool* found = nullptr) const {
        mVectorT<N> vector;
        const bool wellFormed = readValues(vector.data(), N);
        if (found) *found = wellFormed;
        return wellFormed ? vector : mVectorT<N>();
    }
    void set(const mVectorT<N>& vector) { setValues(vector.data(), N); }
    Self& scale(double factor) {
        scaleValues(factor);
        return static_cast<Self&>(*this);
    }
};

class metaObjPoint2dC : public metaObjPointT<metaObjPoint2dC, 2> {
public:
    using metaObjPointT::metaObjPointT;
};

class metaObjPoint3dC : public metaObjPointT<metaObjPoint3dC, 3> {
public:
    using metaObjPointT::metaObjPointT;

    metaObjPoint3dC& transform(const mMatrixT<4>& matrix) {
        set(matrix * getVector());
        return *this;
    }
};

class mObjPoint2dC : public metaObjPoint2dC {
public:
    using metaObjPoint2dC::metaObjPoint2dC;
    static constexpr const char* classKey = "POINT";
};

class mObjPoint3dC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "POINT3D";
};

class mObjVec3dC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "VEC3D";
};

inline bool isPoint3dNode(metaTreePtrT node) { return carriesKey(node, classKeyOf<mObjPoint3dC>()); }
inline bool isPoint3dNode(const metaObjectVirtualDataBaseC& view) { return isPoint3dNode(view.getNode()); }

class metaObjListPoint2dContainerC : public metaObjKeyContainerTemplateC<mObjPoint2dC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;

    // Creates the points that are missing up to this one.
    mObjPoint2dC getAt(int32_t index) { return getOrCreateAt(index); }
};

class metaObjListPoint3dContainerC : public metaObjKeyContainerTemplateC<mObjPoint3dC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
};

// An intersection curve, whose points are children of its own node.
class mBaseIntCrvC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    metaObjListPoint3dContainerC getPoints3d() const { return viewAs<metaObjListPoint3dContainerC>(*this); }
    bool isClosed3d() const {
        const metaObjListPoint3dContainerC points = getPoints3d();
        return points.getCount() >= 2 && points.getAt(0).getVector().isEqual(points.getLast().getVector(), 1e-8);
    }
};
