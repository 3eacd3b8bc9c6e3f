#include "model/core/geometry/points.h"

template<class Point, std::size_t N>
metaBlockArrayT<mVectorT<N>> metaObjListPointContainerT<Point, N>::getPoints() const {
    metaBlockArrayT<mVectorT<N>> points;
    this->forEach([&](const Point& point) { points.pushBack(point.getVector()); });
    return points;
}

template<class Point, std::size_t N>
void metaObjListPointContainerT<Point, N>::scale(double factor) {
    this->forEach([&](Point& point) { point.scale(factor); });
}

template<class Point, std::size_t N>
void metaObjListPointContainerT<Point, N>::transform(const mMatrixT<N + 1>& matrix) {
    this->forEach([&](Point& point) { point.transform(matrix); });
}

template class metaObjListPointContainerT<mObjPoint2dC, 2>;
template class metaObjListPointContainerT<mObjPoint3dC, 3>;

metaObjListPoint3dContainerC& metaObjListPoint3dContainerC::appendPoints(const double* xyz, std::size_t count) {
    for (std::size_t i = 0; xyz && i < count; ++i) append(mVectorT<3>().assign(xyz + 3 * i, 3));
    return *this;
}

metaObjListPoint3dContainerC& metaObjListPoint3dContainerC::appendPoints(const metaBlockArrayT<mVectorT<3>>& points) {
    for (const mVectorT<3>& point : points) append(point);
    return *this;
}
