// Construction planes: PLANE(NAME TYP(kind) MAT PARAM). MAT is the frame, with the normal as its z axis. PARAM only
// records how an offset or a rotated plane came about: nothing computes the frame from it.
#pragma once

#include "model/3d/features/featureList.h"
#include "model/core/geometry/storedMatrix.h"

class m3dPlaneC : public m3dFeatGenC {
public:
    using m3dFeatGenC::m3dFeatGenC;
    static constexpr const char* classKey = "PLANE";

    // Like every `create` below it makes a detached node, which the caller must link unless the view is its owner.
    static m3dPlaneC createNew(bool owner) { return metaObjectC::createNew<m3dPlaneC>(owner); }

    bool isPlane() const { return hasKey<m3dPlaneC>(); }
    static bool isPlaneNode(metaTreePtrT node) { return m3dPlaneC(node).isPlane(); }
    static bool isBasicPlaneObject(const metaObjectVirtualDataBaseC& object);
    static bool isOffsetPlaneObject(const metaObjectVirtualDataBaseC& object);

    mzComStringC getType(bool* found = nullptr) { return child<metaObjKeyC, "TYP">().getValue(found); }
    void setType(const mzComStringC& kind) { setKeyValue<"TYP">(kind); }
    bool isPlaneXY() { return getType() == keyText<"XY">(); }
    bool isPlaneZX() { return getType() == keyText<"ZX">(); }
    bool isPlaneYZ() { return getType() == keyText<"YZ">(); }
    bool isBasicPlane() { return isPlaneXY() || isPlaneZX() || isPlaneYZ(); }
    bool isOffsetPlane() { return getType() == keyText<"OFF_TO_PLANE">(); }
    bool isAbsPlane() { return getType() == keyText<"ABS_PLANE">(); }
    bool isRotPlane() { return getType() == keyText<"ROT_TO_PLANE">(); }

    mObjMatrix4x4C getMatrixObject() { return child<mObjMatrix4x4C>(); }
    mMatrixT<4> getMatrix() { return getMatrixObject().toMatrix4x4(); }
    void setMatrix(const mMatrixT<4>& frame) { getMatrixObject().set(frame); }

    int scale(double factor) override;
    // A plane of any kind is an absolute one afterwards, and right-handed.
    int transform(const mMatrixT<4>& matrix) override;
    int getReferencedNames(m3dNameListC& names) override;
    int renameReference(const mzComStringC& oldName, const mzComStringC& newName) override;
};

class m3dBasicPlaneC : public m3dPlaneC {
public:
    using m3dPlaneC::m3dPlaneC;

    // "XY", "ZX" or "YZ"; for another name the node stays empty.
    static m3dBasicPlaneC create(const mzComStringC& shortName, bool owner);
};

class m3dAbsPlaneC : public m3dPlaneC {
public:
    using m3dPlaneC::m3dPlaneC;

    static m3dAbsPlaneC create(const mzComStringC& name, const mMatrixT<4>& frame, bool owner);
};

// PARAM(reversed offset 'reference')
class m3dOffsetPlaneParamC : public metaObjListContainerC {
public:
    using metaObjListContainerC::metaObjListContainerC;
    static constexpr const char* classKey = "PARAM";

    // False, with nothing delivered, unless there are three elements.
    bool getValues(bool& reversed, double& offset, mzComStringC& reference) const;
    void setValues(bool reversed, double offset, const mzComStringC& reference);
};

class m3dOffsetPlaneC : public m3dPlaneC {
public:
    using m3dPlaneC::m3dPlaneC;

    // Unbound when the reference is no plane.
    static m3dOffsetPlaneC create(const mzComStringC& name, const m3dPlaneC& reference, bool reversed, double offset,
                                  bool owner);

    m3dOffsetPlaneParamC getParam() { return child<m3dOffsetPlaneParamC>(); }
    bool getParams(bool& reversed, double& offset, mzComStringC& reference) {
        return getParam().getValues(reversed, offset, reference);
    }
    void setParams(bool reversed, double offset, const mzComStringC& reference);
};

// PARAM(angle 'reference' PA_X), or PA_Y or PA_Z: the axis 0, 1 or 2 of the reference plane.
class m3dRotPlaneParamC : public metaObjListContainerC {
public:
    using metaObjListContainerC::metaObjListContainerC;
    static constexpr const char* classKey = "PARAM";

    // False at the first element that is not as it should be; those before it are delivered.
    bool getValues(double& angle, mzComStringC& reference, int& axis) const;
    void setValues(double angle, const mzComStringC& reference, int axis);
};

class m3dRotPlaneC : public m3dPlaneC {
public:
    using m3dPlaneC::m3dPlaneC;

    m3dRotPlaneParamC getParam() { return child<m3dRotPlaneParamC>(); }
    bool getParams(double& angle, mzComStringC& reference, int& axis) {
        return getParam().getValues(angle, reference, axis);
    }
    void setParams(double angle, const mzComStringC& reference, int axis);
};
