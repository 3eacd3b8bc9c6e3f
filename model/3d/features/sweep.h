// A solid that runs through several sketches, its sections: SWEEP(NAME SWEEPSKLIST('sketch' ...) SOLIDOP).
#pragma once

#include "model/3d/features/featureList.h"

class m3dFeatSweepSketchListC : public metaObjListStrContainerC {
public:
    using metaObjListStrContainerC::metaObjListStrContainerC;
    static constexpr const char* classKey = "SWEEPSKLIST";
};

// The sections are held by name, so both overrides below are needed: one reports the names, the
// other keeps them right when a sketch is renamed.
class m3dFeatSweepC : public m3dFeatGenC {
public:
    using m3dFeatGenC::m3dFeatGenC;
    static constexpr const char* classKey = "SWEEP";

    bool isSweep() const { return hasKey<m3dFeatSweepC>(); }
    m3dFeatSweepSketchListC getSketchList() { return child<m3dFeatSweepSketchListC>(); }
    int32_t getSolidOpValue(bool* found = nullptr) const { return getInt<"SOLIDOP">(found); }

    // Only 0 adds material; 1, 2 or -1 would all remove it.
    int getSolidOperation() override { return getSolidOpValue() != 0 ? removesMaterial : addsMaterial; }
    // The 1 is no count, unlike the answer of `renameReference`.
    int getReferencedNames(m3dNameListC& names) override {
        names.appendAll(getSketchList().getAll());
        return 1;
    }
    int renameReference(const mzComStringC& oldName, const mzComStringC& newName) override;
};
