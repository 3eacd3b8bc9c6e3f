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
    void setName(const mzComStringC& name) { setString<"NAME">(name); }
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

// It has no `renameReference` of its own, so its list does this for it. Answers how many it has changed.
inline int renameMirrorReferences(m3dFeatGenC& mirror, const mzComStringC& oldName, const mzComStringC& newName) {
    bool hasPlane = false;
    int renamed = getMirrorPlaneName(mirror, &hasPlane) == oldName && hasPlane;
    if (renamed) mirror.setString<"MIRRORPLANENAME">(newName);
    mirror.findChild<m3dFeatMirrorBaseFeatsC>().forEach([&](m3dFeatMirrorBaseFeatC& base) {
        if (base.getName() != oldName) return;
        base.setName(newName);
        ++renamed;
    });
    return renamed;
}
