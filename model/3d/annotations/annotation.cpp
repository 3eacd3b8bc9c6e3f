#include "model/3d/annotations/annotation.h"

#include "model/3d/annotations/customDimension.h"
#include "model/3d/annotations/thread.h"
#include "model/3d/base/placement.h"
#include "model/core/classes/classInstance.h"
#include "model/core/registry.h"

namespace {

const bool annotationsRegistered =
    registerClasses<m3dGeomOpBaseC, m3dAnnotationPointC, m3dAnnotationEdgeC, m3dAnnotationFaceC, m3dAnnotationThreadC,
                    m3dAnnotationThreadSpecificationContainerC, m3dAnnotationCylinderThreadSpecificationC,
                    m3dAnnotationConicThreadSpecificationC, m3dAnnotationCustomDimP2PC,
                    m3dAnnotationCustomDimRefPointListC, m3dAnnotationCustomDimRefPointC,
                    m3dAnnotationCustomDimViewListC, m3dAnnotationCustomDimViewC>();

void mapThreadPoints(m3dAnnotationThreadSpecificationC& thread, auto&& image) {
    thread.setAxisStartPoint(image(thread.getAxisStartPoint()));
    thread.setDiameterStartPoint(image(thread.getDiameterStartPoint()));
    thread.setDiameterEndPoint(image(thread.getDiameterEndPoint()));
    thread.setFeatureDiameterStartPoint(image(thread.getFeatureDiameterStartPoint()));
    thread.setFeatureDiameterEndPoint(image(thread.getFeatureDiameterEndPoint()));
}

} // namespace

mRCClassInstanceC m3dAnnotationC::readRecord() const { return readFromString<mRCClassInstanceC>(getFacd()); }

int m3dAnnotationFaceC::transform(const mMatrixT<4>& matrix) {
    getPoint().transform(matrix);
    getDirection().transform(matrix);
    return 1;
}

int m3dAnnotationThreadSpecificationC::scale(double factor) {
    setThreadLength(getThreadLength() * factor);
    setThreadDiameter(getThreadDiameter() * factor);
    setFeatureDiameter(getFeatureDiameter() * factor);
    setThreadPitch(getThreadPitch() * factor);
    mapThreadPoints(*this, [&](const mVectorT<3>& point) { return point * factor; });
    return 1;
}

int m3dAnnotationThreadSpecificationC::transform(const mMatrixT<4>& matrix) {
    setAxisDirection(matrix.transformDirection(getAxisDirection()));
    mapThreadPoints(*this, [&](const mVectorT<3>& point) { return matrix * point; });
    return 1;
}

int m3dAnnotationCustomDimBaseC::scale(double factor) {
    getRefPoints().scale(factor);
    getViews().scale(factor);
    return 1;
}

int m3dAnnotationCustomDimBaseC::transform(const mMatrixT<4>& matrix) {
    getRefPoints().transform(matrix);
    getViews().transform(matrix);
    return 1;
}

mMatrixT<4> m3dAnnotationCustomDimViewC::getViewMatrix() const {
    switch (getViewNr()) {
    case 1: return makePlacement({}, {-1, 0, 0}, {0, 1, 0});
    case 2: return makePlacement({}, {0, 0, -1}, {0, 1, 0});
    case 3: return makePlacement({}, {0, 0, 1}, {0, 1, 0});
    case 4: return makePlacement({}, {1, 0, 0}, {0, 0, -1});
    case 5: return makePlacement({}, {1, 0, 0}, {0, 0, 1});
    default: return makePlacement({});
    }
}
