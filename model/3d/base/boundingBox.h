// The box that a document carries around its geometry. It is never computed, only kept in step with the document.
// BBOX3D(POINTS3D(POINT3D POINT3D)): the lowest corner, then the highest.
#pragma once

#include "model/3d/base/geomOp.h"
#include "model/core/geometry/points.h"

class m3dBoundingBoxC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
    static constexpr const char* classKey = "BBOX3D";

    bool hasPoints() const { return hasChild<mObjPoints3dC>(); }
    mObjPoints3dC getPoints() { return child<mObjPoints3dC>(); }

    int scale(double factor) override;
    // It stays along the axes, so a turn may make it grow.
    int transform(const mMatrixT<4>& matrix) override;
};
