/*
 * Registers the thread classes and carries a thread's measures, points and axis along when its
 * part is scaled or moved. Both operations send the same five points through `mapThreadPoints` and
 * differ in what else they change.
 */
#include "model/3d/annotations/thread.h"

#include "model/core/registry.h"

namespace {

const bool threadsRegistered =
    registerClasses<m3dGeomOpBaseC, m3dAnnotationThreadC, m3dAnnotationThreadSpecificationContainerC,
                    m3dAnnotationCylinderThreadSpecificationC, m3dAnnotationConicThreadSpecificationC>();

// The axis direction is left out, for a translation must not change it.
void mapThreadPoints(m3dAnnotationThreadSpecificationC& thread, auto&& image) {
    thread.setAxisStartPoint(image(thread.getAxisStartPoint()));
    thread.setDiameterStartPoint(image(thread.getDiameterStartPoint()));
    thread.setDiameterEndPoint(image(thread.getDiameterEndPoint()));
    thread.setFeatureDiameterStartPoint(image(thread.getFeatureDiameterStartPoint()));
    thread.setFeatureDiameterEndPoint(image(thread.getFeatureDiameterEndPoint()));
}

} // namespace

int m3dAnnotationThreadSpecificationC::scale(double factor) {
    setThreadLength(getThreadLength() * factor);
    setThreadDiameter(getThreadDiameter() * factor);
    setFeatureDiameter(getFeatureDiameter() * factor);
    setThreadPitch(getThreadPitch() * factor);
    mapThreadPoints(*this, [&](const mVectorT<3>& point) { return point * factor; });
    return 1;
}

int m3dAnnotationThreadSpecificationC::transform(const mMatrixT<4>& matrix) {
    // The measures are not touched, so the matrix is taken to keep lengths, as a turn or a shift
    // does.
    setAxisDirection(matrix.transformDirection(getAxisDirection()));
    mapThreadPoints(*this, [&](const mVectorT<3>& point) { return matrix * point; });
    return 1;
}
