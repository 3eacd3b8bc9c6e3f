/*
 * Looks up which features a part's levels of detail leave out, and swaps an excluded name for
 * others in all levels at once.
 */
#include "model/3d/features/detailLevels.h"

m3dNameListC m3dPartDetailLevelC::getEntryNames() {
    m3dNameListC names;
    getEntries().forEach([&](const m3dPartDetailLevelEntryC& entry) { names.pushBack(entry.getName()); });
    return names;
}

bool m3dPartDetailLevelC::isFeatureExcluded(const mzComStringC& level, const mzComStringC& feature) {
    const auto excludes = [&](m3dPartDetailLevelEntryC& entry) {
        return entry.getName() == level && entry.getExcludeList().indexOf(feature) >= 0;
    };
    return getEntries().findChildByKeyIf<m3dPartDetailLevelEntryC>(excludes).isValid();
}

void m3dPartDetailLevelC::replaceExcludedFeature(const mzComStringC& feature, const m3dNameListC& replacements) {
    getEntries().forEach([&](m3dPartDetailLevelEntryC& entry) {
        m3dPartDetailLevelExcludeFeatureListC excluded = entry.getExcludeList();
        metaTreePtrT mention = excluded.getLast();
        while (mention && mention.getString() != feature) mention = mention.previousSibling();
        if (!mention) return;
        // The mention marks the place for the new names, so it can be destroyed only after the
        // last of them is in. Without replacements it simply goes, and the level no longer
        // excludes it there.
        for (const mzComStringC& name : replacements) excluded.insert(mention, {}, createStringNode(name));
        mention.destroy();
    });
}
