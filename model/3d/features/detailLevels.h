// A part's levels of detail, each of which names the features that it leaves out.
// PARTLOD(PARTLODENTS(PARTLODENT(NAME PARTLODEXCFEATLST(name ...)) ...))
#pragma once

#include "model/3d/features/feature.h"

class m3dPartDetailLevelExcludeFeatureListC : public metaObjListStrContainerC {
public:
    using metaObjListStrContainerC::metaObjListStrContainerC;
    static constexpr const char* classKey = "PARTLODEXCFEATLST";
};

class m3dPartDetailLevelEntryC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;
    static constexpr const char* classKey = "PARTLODENT";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    m3dPartDetailLevelExcludeFeatureListC getExcludeList() { return child<m3dPartDetailLevelExcludeFeatureListC>(); }
};

class m3dPartDetailLevelEntriesC : public metaObjKeyContainerTemplateC<m3dPartDetailLevelEntryC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "PARTLODENTS";
};

class m3dPartDetailLevelC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;
    static constexpr const char* classKey = "PARTLOD";

    // That of the nearest part above the object, created when it is missing; unbound outside a part.
    static m3dPartDetailLevelC ofPartAbove(const metaObjectVirtualDataBaseC& object) {
        return metaObjectC(object.findParent(keyText<"PART">())).child<m3dPartDetailLevelC>();
    }

    m3dPartDetailLevelEntriesC getEntries() { return child<m3dPartDetailLevelEntriesC>(); }
    // The first of that name; unbound when there is none.
    m3dPartDetailLevelEntryC getEntry(const mzComStringC& level) {
        return getEntries().findChildByKeyWith<m3dPartDetailLevelEntryC, "NAME">(level);
    }
    m3dNameListC getEntryNames();
    // By any level of that name.
    bool isFeatureExcluded(const mzComStringC& level, const mzComStringC& feature);
    // Every mention in every level, as it is stored.
    void forEachExcluded(auto&& visit) const {
        findChild<m3dPartDetailLevelEntriesC>().forEach([&](const m3dPartDetailLevelEntryC& level) {
            metaTreePtrT mention = level.findChild<m3dPartDetailLevelExcludeFeatureListC>().getFirst();
            for (; mention; mention = mention.nextSibling()) visit(mention);
        });
    }
    // In every level, the last mention of the feature makes way for the others.
    void replaceExcludedFeature(const mzComStringC& feature, const m3dNameListC& replacements);
};
