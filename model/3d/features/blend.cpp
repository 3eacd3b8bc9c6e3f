/*
 * Registers the blend classes and passes scaling and transforming from a blend down to its round
 * or chamfer and to the children of its selection.
 */
#include "model/3d/features/blend.h"

#include "model/core/registry.h"

namespace {

const bool blendRegistered = registerClasses<m3dGeomOpBaseC, m3dFeatBlendC, m3dFeatBlendFacesC,
                                             m3dFeatBlendFacesIntersectionC, m3dBlendRefSurfaceC>() &&
                             registerClass<m3dFeatBlendC, m3dFeatGenC>();

} // namespace

int m3dFeatBlendChamferC::scale(double factor) {
    // Both offsets take the same factor, so the chamfer keeps its proportions: 1 and 2 scaled by 3
    // become 3 and 6.
    setOffset1(getOffset1() * factor);
    setOffset2(getOffset2() * factor);
    return 1;
}

int m3dBlendRefSurfaceC::transform(const mMatrixT<4>& matrix) {
    getPointObject().transform(matrix);
    getDirectionObject().transform(matrix);
    return 1;
}

int m3dFeatBlendC::scale(double factor) {
    isChamfer() ? getChamfer().scale(factor) : getRound().scale(factor);
    getSelection().scaleChildren(factor);
    return 1;
}

int m3dFeatBlendC::transform(const mMatrixT<4>& matrix) {
    isChamfer() ? getChamfer().transform(matrix) : getRound().transform(matrix);
    getSelection().transformChildren(matrix);
    return 1;
}
