// A hole by its measures: a bore from STARTPOINT along DIRECTION, with a counterbore or a countersink at either end if
// it has one. Its HISTORY holds what makes the hole: a sketch, then the body that is built on it.
#pragma once

#include "model/3d/features/featureList.h"

class mDrillingStartPointC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "STARTPOINT";
};

class mDrillingDirectionC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "DIRECTION";
};

class mDrillingOrientationC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "ORIENTATION";
};

class m3dFeatDrillingC : public m3dFeatGenC {
public:
    using m3dFeatGenC::m3dFeatGenC;
    static constexpr const char* classKey = "DRILLING";

    mDrillingStartPointC getStartPointObject() { return child<mDrillingStartPointC>(); }
    mVectorT<3> getStartPoint() { return getStartPointObject().getVector(); }
    void setStartPoint(const mVectorT<3>& point) { getStartPointObject().set(point); }
    mDrillingDirectionC getDirectionObject() { return child<mDrillingDirectionC>(); }
    mVectorT<3> getDirection() { return getDirectionObject().getVector(); }
    void setDirection(const mVectorT<3>& direction) { getDirectionObject().set(direction); }
    // Across the bore.
    mDrillingOrientationC getOrientationObject() { return child<mDrillingOrientationC>(); }
    mVectorT<3> getOrientation() { return getOrientationObject().getVector(); }
    void setOrientation(const mVectorT<3>& direction) { getOrientationObject().set(direction); }

    double getDepth(bool* found = nullptr) const { return getNumber<"DEPTH">(found); }
    void setDepth(double depth) { setNumber<"DEPTH">(depth); }
    double getDiameter(bool* found = nullptr) const { return getNumber<"DIAMETER">(found); }
    void setDiameter(double diameter) { setNumber<"DIAMETER">(diameter); }
    int32_t getInverted(bool* found = nullptr) const { return getInt<"INVERTED">(found); }
    void setInverted(int32_t inverted) { setInt<"INVERTED">(inverted); }
    void setConic(int32_t conic) { setInt<"CONIC">(conic); }
    void setConeAngle(double degrees) { setNumber<"CONEANGLE">(degrees); }
    void setSinkAngle(double degrees) { setNumber<"SINKANGLE">(degrees); }

    bool hasCounterboreDepth() const { return hasChild<"COUNTERBOREDEPTH">(); }
    double getCounterboreDepth(bool* found = nullptr) const { return getNumber<"COUNTERBOREDEPTH">(found); }
    void setCounterboreDepth(double depth) { setNumber<"COUNTERBOREDEPTH">(depth); }
    bool hasCounterboreDiameter() const { return hasChild<"COUNTERBOREDIAMETER">(); }
    double getCounterboreDiameter(bool* found = nullptr) const { return getNumber<"COUNTERBOREDIAMETER">(found); }
    void setCounterboreDiameter(double diameter) { setNumber<"COUNTERBOREDIAMETER">(diameter); }
    bool hasCountersinkDepth() const { return hasChild<"COUNTERSINKDEPTH">(); }
    double getCountersinkDepth(bool* found = nullptr) const { return getNumber<"COUNTERSINKDEPTH">(found); }
    void setCountersinkDepth(double depth) { setNumber<"COUNTERSINKDEPTH">(depth); }
    double getCountersinkAngle(bool* found = nullptr) const { return getNumber<"COUNTERSINKANGLE">(found); }
    void setCountersinkAngle(double degrees) { setNumber<"COUNTERSINKANGLE">(degrees); }

    bool hasEndCounterboreDepth() const { return hasChild<"ENDCOUNTERBOREDEPTH">(); }
    double getEndCounterboreDepth(bool* found = nullptr) const { return getNumber<"ENDCOUNTERBOREDEPTH">(found); }
    void setEndCounterboreDepth(double depth) { setNumber<"ENDCOUNTERBOREDEPTH">(depth); }
    bool hasEndCounterboreDiameter() const { return hasChild<"ENDCOUNTERBOREDIAMETER">(); }
    double getEndCounterboreDiameter(bool* found = nullptr) const { return getNumber<"ENDCOUNTERBOREDIAMETER">(found); }
    void setEndCounterboreDiameter(double diameter) { setNumber<"ENDCOUNTERBOREDIAMETER">(diameter); }
    bool hasEndCountersinkDepth() const { return hasChild<"ENDCOUNTERSINKDEPTH">(); }
    double getEndCountersinkDepth(bool* found = nullptr) const { return getNumber<"ENDCOUNTERSINKDEPTH">(found); }
    void setEndCountersinkDepth(double depth) { setNumber<"ENDCOUNTERSINKDEPTH">(depth); }
    double getEndCountersinkAngle(bool* found = nullptr) const { return getNumber<"ENDCOUNTERSINKANGLE">(found); }
    void setEndCountersinkAngle(double degrees) { setNumber<"ENDCOUNTERSINKANGLE">(degrees); }

    m3dFeatAlternateHistoryC getHistory() { return getAlternateHistory(); }
    // At the start point, with the orientation as its x axis and the direction as its z axis.
    mMatrixT<4> getPlacement();
    // Describes the same hole from its other end. One with a tip or a taper is another hole then: these change ends.
    void reverse();

    int scale(double factor) override;
    // Its lengths follow only the matrix's last element, not a stretch of the axes.
    int transform(const mMatrixT<4>& matrix) override;
    // Those of its history.
    int collectCylinders(m3dCylinderListC& cylinders) override { return getHistory().collectCylinders(cylinders); }
    int getSolidOperation() override { return removesMaterial; }
    int explodeWith(m3dFeatureNamesC& names) override { return explodeIntoAlternateHistory(names); }
    bool isAlignedWith(const mVectorT<3>& direction) override { return getDirection().isParallel(direction); }
};
