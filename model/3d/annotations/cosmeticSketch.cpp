/*
 * Keeps a sketch's 2D shapes and centre line in step with the placement that carries them into
 * space.
 */
#include "model/3d/annotations/cosmeticSketch.h"

#include "model/3d/base/placement.h"
#include "model/core/registry.h"

namespace {

const bool cosmeticSketchRegistered = registerClass<m3dAnnotationCosSketchC, m3dGeomOpBaseC>();

} // namespace

int m3dAnnotationCosSketchC::getCenterLinePoints3d(mVectorT<3>& start, mVectorT<3>& end) {
    m3dCenterLineC line = getCenterLine();
    const mMatrixT<4> placement = getMatrix();
    start = placement.transformPoint2d(line.getStartPoint());
    end = placement.transformPoint2d(line.getEndPoint());
    return 1;
}

int m3dAnnotationCosSketchC::scale(double factor) {
    child<mObjMatrix4x4C>().scale(factor);
    getCosShapes().scale(factor);
    // `findChild` rather than `getCenterLine`, which would add a centre line to a sketch without
    // one.
    findChild<m3dCenterLineC>().scale(factor);
    return 1;
}

int m3dAnnotationCosSketchC::transform(const mMatrixT<4>& matrix) {
    if (moveRightHanded(child<mObjMatrix4x4C>(), matrix)) {
        // With the y axis reversed, (3, 2) must become (3, -2) to stay at the same place in space.
        getCosShapes().transform(sketchMirror);
        findChild<m3dCenterLineC>().transform(sketchMirror);
    }
    return 1;
}
