// A sketch made solid: BASE(NAME TYP(kind) USED('sketch') PARAM) adds material, a CUT of the same form removes it.
// The kind is EXTRUDE, along the sketch's normal, or ROTATE, right-handed about its centre line.
#pragma once

#include "model/3d/features/sketch.h"

// PARAM(value reversed symmetric), the value being a depth or an angle in degrees. A list of another length reads as
// zeros, and writing mends it.
class m3dFeatParamFieldC : public metaObjListValContainerT<double> {
public:
    using metaObjListValContainerT::metaObjListValContainerT;
    static constexpr const char* classKey = "PARAM";

    // A symmetric body goes by the whole value to each side.
    enum modeE : int { forward, reversed, symmetric };

    mVectorT<3> getVector() const;
    void setVector(const mVectorT<3>& values) { setValues(values.data(), 3); }
    metaObjDoubleNodeC getValueNode() const { return metaObjDoubleNodeC(getFirst()); }
    double getValue() const { return getVector().x(); }
    void setValue(double value);
    int getMode() const;
    void setMode(int mode) { setVector({getValue(), double(mode == reversed), double(mode == symmetric)}); }
};

class m3dFeatBodyC : public m3dFeatGenC {
public:
    using m3dFeatGenC::m3dFeatGenC;

    // By its key, whatever its kind.
    bool isBody() const;

    bool hasType() const { return hasChild<"TYP">(); }
    mzComStringC getType(bool* found = nullptr) { return child<metaObjKeyC, "TYP">().getValue(found); }
    void setType(const mzComStringC& kind) { setKeyValue<"TYP">(kind); }
    bool isExtrude() const { return getKeyValue<"TYP">() == keyText<"EXTRUDE">(); }
    void setExtrude() { setType(keyText<"EXTRUDE">()); }
    bool isRotate() const { return getKeyValue<"TYP">() == keyText<"ROTATE">(); }
    void setRotate() { setType(keyText<"ROTATE">()); }

    m3dFeatParamFieldC getParam() { return child<m3dFeatParamFieldC>(); }
    int getMode() { return getParam().getMode(); }
    void setMode(int mode) { getParam().setMode(mode); }

    mzComStringC getUsedSketchName(bool* found = nullptr) const { return getString<"USED">(found); }
    void setUsedSketchName(const mzComStringC& name) { setString<"USED">(name); }
    // The feature of that name, whatever it is; unbound when there is none.
    m3dSketchC getSketch(const m3dFeatureBaseCollectionC& list) const {
        return viewAs<m3dSketchC>(list.findByName(getUsedSketchName()));
    }
    m3dSketchC getSketch() const { return getSketch(getOwningList()); }

    // The sketch is a feature of its own, which these two leave to the list.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
    // Each circle that an extrusion has as a loop, but for the first of several loops of a "CUT"; the cylinder around a
    // rotation.
    int collectCylinders(m3dCylinderListC& cylinders) override { return collectCylindersOn(getSketch(), cylinders); }
    // For a caller that has found the sketch already.
    int collectCylindersOn(m3dSketchC sketch, m3dCylinderListC& cylinders);
    int getReferencedNames(m3dNameListC& names) override {
        names.pushBack(getUsedSketchName());
        return 1;
    }
    int renameReference(const mzComStringC& oldName, const mzComStringC& newName) override;
    // The axis of a rotation, or that of an extruded single circle.
    bool isAlignedWith(const mVectorT<3>& direction) override;
};

class m3dFeatExtrudeC : public m3dFeatBodyC {
public:
    using m3dFeatBodyC::m3dFeatBodyC;

    metaObjDoubleNodeC getDepthNode() { return getParam().getValueNode(); }
    void setDepth(double depth) { getParam().setValue(depth); }
    bool hasDraftAngle() const { return hasChild<"EXTDFTANGLE">(); }
    double getDraftAngle(bool* found = nullptr) const { return getNumber<"EXTDFTANGLE">(found); }
    bool isDrafted() const { return std::abs(getDraftAngle()) >= 1e-12; }
    void explodeIfDrafted() {
        if (isDrafted()) explodeIntoAlternateHistory();
    }
};

class m3dFeatRotateC : public m3dFeatBodyC {
public:
    using m3dFeatBodyC::m3dFeatBodyC;

    metaObjDoubleNodeC getAngleNode() { return getParam().getValueNode(); }
    void setAngle(double degrees) { getParam().setValue(degrees); }
    // The one about its axis that encloses the sketch's box, whatever the angle. False for a sphere, and without an
    // axis or a box.
    bool getCylinder(mVectorT<3>& start, mVectorT<3>& end, double& diameter) const;
};

class m3dFeatBaseC : public m3dFeatBodyC {
public:
    using m3dFeatBodyC::m3dFeatBodyC;
    static constexpr const char* classKey = "BASE";

    bool isBase() const { return hasKey<m3dFeatBaseC>(); }
    int getSolidOperation() override { return addsMaterial; }
};

class m3dFeatCutC : public m3dFeatBodyC {
public:
    using m3dFeatBodyC::m3dFeatBodyC;
    static constexpr const char* classKey = "CUT";

    bool isCut() const { return hasKey<m3dFeatCutC>(); }
    int getSolidOperation() override { return removesMaterial; }
};
