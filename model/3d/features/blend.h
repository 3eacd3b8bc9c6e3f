// Rounded or chamfered edges: BLEND(NAME BLENDROUND BLENDSEL), or with BLENDCHAMFER. The selection holds lists of
// surfaces, each known by a point on it and its direction there.
#pragma once

#include "model/3d/features/featureList.h"

class m3dFeatBlendRoundC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
    static constexpr const char* classKey = "BLENDROUND";

    double getRadius(bool* found = nullptr) const { return getNumber<"BLENDROUNDRAD">(found); }
    void setRadius(double radius) { setNumber<"BLENDROUNDRAD">(radius); }

    int scale(double factor) override {
        setRadius(getRadius() * factor);
        return 1;
    }
    // A radius has neither place nor direction, so moving, turning or mirroring writes nothing. A
    // change of size has to come through `scale`, since a factor inside the matrix would not reach
    // the radius.
    int transform(const mMatrixT<4>&) override { return 1; }
};

class m3dFeatBlendChamferC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
    static constexpr const char* classKey = "BLENDCHAMFER";

    double getOffset1(bool* found = nullptr) const { return getNumber<"BLENDCHAMFEROFF1">(found); }
    void setOffset1(double offset) { setNumber<"BLENDCHAMFEROFF1">(offset); }
    double getOffset2(bool* found = nullptr) const { return getNumber<"BLENDCHAMFEROFF2">(found); }
    void setOffset2(double offset) { setNumber<"BLENDCHAMFEROFF2">(offset); }

    int scale(double factor) override;
    // As with the round, the offsets are plain lengths that only `scale` changes.
    int transform(const mMatrixT<4>&) override { return 1; }
};

class m3dBlendRefSurfaceC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
    static constexpr const char* classKey = "BLENDSURREF";

    mObjPoint3dC getPointObject() { return child<mObjPoint3dC>(); }
    mObjVec3dC getDirectionObject() { return child<mObjVec3dC>(); }

    int scale(double factor) override {
        // The direction is left out on purpose of its meaning: it tells where the surface faces,
        // which a change of size does not alter. `transform` has to take both along, because a
        // turn changes both.
        getPointObject().scale(factor);
        return 1;
    }
    int transform(const mMatrixT<4>& matrix) override;
};

// Differs from the list below by its key alone, so a change to their common base affects both.
class m3dFeatBlendFacesC : public m3dGeomOpListT<metaObjKeyContainerTemplateC<m3dBlendRefSurfaceC>> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "BLENDFACES";
};

class m3dFeatBlendFacesIntersectionC : public m3dGeomOpListT<metaObjKeyContainerTemplateC<m3dBlendRefSurfaceC>> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "BLENDFACESINTER";
};

// Its blend reaches the children; it passes nothing on by itself.
class m3dFeatBlendSelectionC : public m3dGeomOpItemsT<metaObjKeyContainerC> {
public:
    using m3dGeomOpItemsT::m3dGeomOpItemsT;
    static constexpr const char* classKey = "BLENDSEL";

    int32_t getCount() const { return getChildCount(); }
    // The selection is not tied to one class of children, so this gives the bare node, and the
    // caller has to tell by its key which list it is.
    metaTreePtrT getAt(int32_t index) const { return getChildAt(index); }
};

// The round or the chamfer gives the size, and the selection tells where it applies. `scale` and
// `transform` ask for a chamfer first and turn to the round in every other case.
class m3dFeatBlendC : public m3dFeatGenC {
public:
    using m3dFeatGenC::m3dFeatGenC;
    static constexpr const char* classKey = "BLEND";

    // One that has both counts as a chamfer.
    bool isRound() const { return hasChild<m3dFeatBlendRoundC>(); }
    // `child` creates what is missing, so ask `isRound` first: on a chamfered blend this call
    // would add a round. The same holds for `getChamfer` on a rounded one.
    m3dFeatBlendRoundC getRound() { return child<m3dFeatBlendRoundC>(); }
    bool isChamfer() const { return hasChild<m3dFeatBlendChamferC>(); }
    m3dFeatBlendChamferC getChamfer() { return child<m3dFeatBlendChamferC>(); }
    m3dFeatBlendSelectionC getSelection() { return child<m3dFeatBlendSelectionC>(); }

    // Unlike those of other features, they leave its annotation sets and its history alone.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
};
