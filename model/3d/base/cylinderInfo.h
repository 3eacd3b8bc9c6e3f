// One cylindrical face, as features and documents report it: a plain value, in the coordinates of whoever reported it.
#pragma once

#include "model/core/blockArray.h"
#include "model/core/geometry/matrix.h"

struct m3dCylinderInfoS {
    enum orientationE : int32_t { unclassified, parallel, perpendicular };

    m3dCylinderInfoS() = default;
    m3dCylinderInfoS(const mVectorT<3>& axisStart, const mVectorT<3>& axisEnd, double width, int32_t document = 0)
        : start(axisStart), end(axisEnd), documentNumber(document), diameter(width) {}

    // Against the placement's z axis. False, with nothing changed, for an oblique axis and for one of no length.
    bool classifyAxis(const mMatrixT<4>& placement) {
        const double cosine = std::abs((end - start).setLength(1.0).dot(placement.getZAxis()));
        if (cosine < perpendicularCosine) {
            orientation = perpendicular;
            return true;
        }
        if (cosine > parallelCosine) {
            orientation = parallel;
            return true;
        }
        return false;
    }

    mVectorT<3> start, end;
    int32_t orientation = unclassified;
    int32_t documentNumber = -1;
    double diameter = 0;
};

using m3dCylinderListC = metaBlockArrayT<m3dCylinderInfoS>;
