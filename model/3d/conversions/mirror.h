// A mirror feature stands for the images of bodies of its list at a plane. It has no class and may carry any key:
// (NAME MIRRORPLANENAME FPBASEFEATS(FPBASEFEAT(NAME) ...)).
#pragma once

#include "model/3d/features/feature.h"
#include "model/core/lists.h"

class m3dFeatMirrorBaseFeatC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;
    static constexpr const char* classKey = "FPBASEFEAT";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
};

class m3dFeatMirrorBaseFeatsC : public metaObjKeyContainerTemplateC<m3dFeatMirrorBaseFeatC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "FPBASEFEATS";
};

inline mzComStringC getMirrorPlaneName(const m3dFeatGenC& mirror, bool* found = nullptr) {
    return mirror.getString<"MIRRORPLANENAME">(found);
}
inline m3dFeatMirrorBaseFeatsC getMirrorBaseFeats(m3dFeatGenC& mirror) {
    return mirror.child<m3dFeatMirrorBaseFeatsC>();
}

// The reflection at the plane through the point. The normal must have the length 1.
mMatrixT<4> mirrorTransform(const mVectorT<3>& point, const mVectorT<3>& normal);

// Appends the images of each body's plane, sketch and self to the list, and takes the mirror feature out: the view then
// owns it. 0, with nothing changed, unless it names a plane and only bodies that have their sketches.
int convertMirrorFeature(m3dFeatGenC& mirror);
