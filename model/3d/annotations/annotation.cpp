/*
 * Registers the point, edge and face annotations, parses FACD text into a record, and moves a
 * face's direction together with its point.
 */
#include "model/3d/annotations/annotation.h"

#include "model/core/classes/classInstance.h"
#include "model/core/registry.h"

namespace {

const bool annotationsRegistered =
    registerClasses<m3dGeomOpBaseC, m3dAnnotationPointC, m3dAnnotationEdgeC, m3dAnnotationFaceC>();

} // namespace

mRCClassInstanceC m3dAnnotationC::readRecord() const { return readFromString<mRCClassInstanceC>(getFacd()); }

int m3dAnnotationFaceC::transform(const mMatrixT<4>& matrix) {
    getPoint().transform(matrix);
    getDirection().transform(matrix);
    return 1;
}
