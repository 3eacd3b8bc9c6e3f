/*
 * Scales and transforms a custom dimension through its reference points and its views, and turns a
 * view number into a placement.
 */
#include "model/3d/annotations/customDimension.h"

#include "model/3d/base/placement.h"
#include "model/core/registry.h"

namespace {

const bool customDimensionsRegistered =
    registerClasses<m3dGeomOpBaseC, m3dAnnotationCustomDimP2PC, m3dAnnotationCustomDimRefPointListC,
                    m3dAnnotationCustomDimRefPointC, m3dAnnotationCustomDimViewListC, m3dAnnotationCustomDimViewC>();

} // namespace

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

// Each case gives the view's x and y axes, and `makePlacement` crosses them into the z axis, which
// points at the viewer: view 4 has (1, 0, 0) x (0, 0, -1) = (0, 1, 0) and so looks from +y.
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
