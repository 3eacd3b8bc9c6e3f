// The named places of a document at which mates take hold: CONNECT(CONNPOINT(NAME MAT) ...).
#pragma once

#include "model/3d/base/geomOp.h"
#include "model/core/geometry/storedMatrix.h"

// Declared ahead because a point answers with its list, while the list's base takes the point
// class as an argument.
class m3dConnectionsC;

class m3dConnPointC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
    static constexpr const char* classKey = "CONNPOINT";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    // Not const, because `child` creates the matrix when it is missing.
    mMatrixT<4> getMatrix() { return child<mObjMatrix4x4C>().toMatrix4x4(); }
    void setMatrix(const mMatrixT<4>& matrix) { child<mObjMatrix4x4C>().set(matrix); }
    m3dConnectionsC getConnections() const;

    // Works on the stored matrix alone; the name stays, so lookups by name still find the point.
    int scale(double factor) override {
        child<mObjMatrix4x4C>().scale(factor);
        return 1;
    }
    // It stays right-handed: a reflection reverses its y axis.
    int transform(const mMatrixT<4>& matrix) override;
};

class m3dConnectionsC : public m3dGeomOpListT<metaObjKeyContainerTemplateC<m3dConnPointC>, "CONNPOINT"> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "CONNECT";

    m3dConnPointC findByName(const mzComStringC& name) const { return findChildByKeyWith<m3dConnPointC, "NAME">(name); }
};

// Stands down here because the list class must be complete. It searches upwards through the
// parents, so the point keeps no pointer to its list.
inline m3dConnectionsC m3dConnPointC::getConnections() const { return findParent<m3dConnectionsC>(); }
