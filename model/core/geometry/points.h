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

    metaObjPoint2dC& transform(const mMatrixT<3>& matrix) {
        set(matrix * getVector());
        return *this;
    }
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

    // A direction knows no translation. Its length is what the matrix makes of it.
    mObjVec3dC& transform(const mMatrixT<4>& matrix) {
        set(matrix.transformDirection(getVector()));
        return *this;
    }
};

inline bool isPoint3dNode(metaTreePtrT node) { return carriesKey(node, classKeyOf<mObjPoint3dC>()); }
inline bool isPoint3dNode(const metaObjectVirtualDataBaseC& view) { return isPoint3dNode(view.getNode()); }

// The children that are points of N numbers; all others are passed over.
template<class Point, std::size_t N>
class metaObjListPointContainerT : public metaObjKeyContainerTemplateC<Point> {
public:
    using metaObjKeyContainerTemplateC<Point>::metaObjKeyContainerTemplateC;

    metaBlockArrayT<mVectorT<N>> getPoints() const;
    // Creates no point.
    void setAt(int32_t index, const mVectorT<N>& point) { this->getAt(index).set(point); }
    void append(const mVectorT<N>& point) { this->add().set(point); }
    void scale(double factor);
    void transform(const mMatrixT<N + 1>& matrix);
};

extern template class metaObjListPointContainerT<mObjPoint2dC, 2>;
extern template class metaObjListPointContainerT<mObjPoint3dC, 3>;

class metaObjListPoint2dContainerC : public metaObjListPointContainerT<mObjPoint2dC, 2> {
public:
    using metaObjListPointContainerT::metaObjListPointContainerT;

    // Creates the points that are missing up to this one.
    mObjPoint2dC getAt(int32_t index) { return getOrCreateAt(index); }
    mObjPoint2dC getExistingAt(int32_t index) const { return metaObjListPointContainerT::getAt(index); }
};

class metaObjListPoint3dContainerC : public metaObjListPointContainerT<mObjPoint3dC, 3> {
public:
    using metaObjListPointContainerT::metaObjListPointContainerT;

    // Three numbers for each of `count` points.
    metaObjListPoint3dContainerC& appendPoints(const double* xyz, std::size_t count);
    metaObjListPoint3dContainerC& appendPoints(const metaBlockArrayT<mVectorT<3>>& points);
};

class mObjPoints3dC : public metaObjListPoint3dContainerC {
public:
    using metaObjListPoint3dContainerC::metaObjListPoint3dContainerC;
    static constexpr const char* classKey = "POINTS3D";
};
