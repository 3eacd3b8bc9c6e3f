/*
 * Registers the BBOX3D box and keeps its two corners in step when the document is scaled or
 * transformed.
 */
#include "model/3d/base/boundingBox.h"

#include "model/core/geometry/box.h"
#include "model/core/registry.h"

namespace {

const bool boundingBoxRegistered = registerClass<m3dBoundingBoxC, m3dGeomOpBaseC>();

} // namespace

int m3dBoundingBoxC::scale(double factor) {
    getPoints().scale(factor);
    return 1;
}

int m3dBoundingBoxC::transform(const mMatrixT<4>& matrix) {
    auto corners = findChild<mObjPoints3dC>();
    // Both corners are read before either is written, for each new corner may depend on both.
    const mBoxT<3> box = mBoxT<3>{corners.getAt(0).getVector(), corners.getAt(1).getVector()}.transformed(matrix);
    corners.setAt(0, box.low);
    corners.setAt(1, box.high);
    return 1;
}
