// Replaces a feature by its alternate history, and keeps the rest of its list whole.

#include "model/3d/base/descent.h"
#include "model/3d/features/detailLevels.h"
#include "model/3d/features/featureNames.h"
#include "model/3d/features/patternExpansion.h"
#include "model/3d/features/plane.h"

namespace {

// Asked before anything is changed, because searches give up when histories are nested too deep,
// and would miss names there. The walk stops at the first node that is too deep.
bool isTooDeepToRename(const m3dFeatAlternateHistoryC& history) {
    const auto enter = [](metaTreePtrT, std::size_t depth) {
        return depth > m3dDescentC::deepest ? walkE::stop : walkE::descend;
    };
    return walkTree(history.getNode(), true, enter).isValid();
}

// A pattern has one base, which will be the last of the successors: every other solid one needs a pattern of its own.
void handOver(m3dFeatureNamesC& names, const m3dFeatGenC& feature, std::vector<m3dFeatGenC>& successors) {
    m3dNameListC solids;
    for (const m3dFeatGenC& each : successors) {
        m3dFeatPatternC pattern(each.getNode());
        // A pattern counts as solid when the feature that it repeats does.
        m3dFeatGenC shaping = pattern.isPattern() ? pattern.getRepeatedFeature(names) : each;
        if (shaping.getSolidOperation() != m3dFeatGenC::noSolidOperation) solids.pushBack(each.getName());
    }
    const mzComStringC last = successors.back().getName();
    // With solids A, B and C, of which C is the last, a pattern P gets two copies in front of it,
    // for A and B. P itself is left to the redirect below, which turns it to C.
    for (const m3dFeatPatternC& pattern : names.getPatternsOf(feature)) {
        m3dNameListC patterns;
        for (const mzComStringC& solid : solids)
            if (solid != last)
                patterns.pushBack(names.insertBefore(pattern, names.copyPattern(pattern, solid)).getName());
        if (patterns.empty()) continue;
        patterns.pushBack(pattern.getName());
        m3dPartDetailLevelC::ofPartAbove(pattern).replaceExcludedFeature(pattern.getName(), patterns);
    }
    // Both steps find the users by the feature's name, so the redirect, which takes that name away
    // from them, comes last.
    names.replaceInMirrors(feature, solids);
    names.redirect(feature, last);
}

// Only sketches and planes: a blend on whose face a sketch stood still shapes the part.
void removeWithWhatOnlyItUsed(m3dFeatureNamesC& names, const m3dFeatGenC& feature) {
    for (std::vector<m3dFeatGenC> doomed{feature}; !doomed.empty();) {
        m3dFeatGenC item = doomed.back();
        doomed.pop_back();
        m3dNameListC used;
        item.getReferencedNames(used);
        // Its own references go with it, so the question below whether a name is used counts only
        // the features that remain.
        names.remove(item);
        for (const mzComStringC& name : used)
            if (const m3dFeatGenC support = names.findItem(name);
                !names.isUsed(name) && (support.hasKey<m3dSketchC>() || support.hasKey<m3dPlaneC>()))
                doomed.push_back(support);
    }
}

} // namespace

int m3dFeatGenC::explode() {
    m3dFeatureNamesC names(getOwningList());
    if (const m3dFeatPatternC pattern(getNode()); pattern.isPattern()) nameCopiesApart(getOwningList(), names, pattern);
    return explodeWith(names);
}

int m3dFeatGenC::explodeIntoAlternateHistory() {
    m3dFeatureNamesC names(getOwningList());
    return explodeIntoAlternateHistory(names);
}

int m3dFeatGenC::explodeIntoAlternateHistory(m3dFeatureNamesC& names) {
    auto feature = viewAs<m3dFeatGenC>(*this);
    if (!getParent() || !feature.hasAlternateHistory()) return 0;
    const m3dFeatAlternateHistoryC history = feature.getAlternateHistory();
    if (!history.getFirst() || isTooDeepToRename(history)) return 0;

    // Renamed before the move, so that the features don't meet namesakes in the outer list. For an
    // item DR1 the suffix asked for is _ALT_DR1.
    names.appendFreeSuffix(names.getAllToRename(feature), "_ALT_" + getName());
    std::vector<m3dFeatGenC> successors = names.moveHistoryOut(feature);
    // Collected after the renaming, since the detail levels need the new names.
    m3dNameListC historyNames;
    for (const m3dFeatGenC& each : successors) historyNames.pushBack(each.getName());
    handOver(names, feature, successors);
    m3dPartDetailLevelC::ofPartAbove(feature).replaceExcludedFeature(getName(), historyNames);
    // The feature goes last: the steps before it still need its name, its place and its users.
    removeWithWhatOnlyItUsed(names, feature);
    return 1;
}
