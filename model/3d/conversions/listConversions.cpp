#include "model/3d/conversions/listConversions.h"

#include "model/3d/base/descent.h"
#include "model/3d/conversions/splitting.h"
#include "model/3d/features/drilling.h"
#include "model/3d/features/patternExpansion.h"
#include "model/core/visits.h"

#include <unordered_set>

namespace {

// Visits what a step has put in the place of an item too, and stops at the first step that fails.
template<class View>
bool everyItemOldOrNew(const m3dFeatureBaseCollectionC& list, auto&& step) {
    const auto isItem = [&](metaTreePtrT node) { return node && node.getParent() == list.getNode(); };
    std::unordered_set<metaTreePtrT> visited;
    for (metaTreePtrT item = list.getFirst(); item;) {
        const metaTreePtrT next = item.nextSibling();
        if (visited.insert(item).second && !step(View(item))) return false;
        if (isItem(item)) {
            item = item.nextSibling();
            continue;
        }
        // What has come stands in front of the next one, which may be gone too.
        item = isItem(next) ? next : list.getFirst();
        while (item.previousSibling() && !visited.contains(item.previousSibling())) item = item.previousSibling();
    }
    return true;
}

template<class View>
std::vector<View> itemsFromLast(const m3dFeatureBaseCollectionC& list) {
    std::vector<View> items;
    list.forEachChildByKey<View>([&](const View& item) { items.push_back(item); });
    return {items.rbegin(), items.rend()};
}

// Whether what comes out of the pattern would again and again explode into copies of its base: a drilling may hold a
// pattern of itself, be it by way of others. What is no pattern has no base, and the answer is false.
bool wouldExplodeForever(const m3dFeatPatternC& pattern, bool drillingsToo, m3dFeatureNamesC& names) {
    const metaTreePtrT base = names.findBaseFor(pattern, pattern.getBaseName()).getNode();
    metaVisitsC visits;
    const auto follow = [&](metaTreePtrT node, std::vector<metaTreePtrT>& next) {
        if (!visits.enter(node)) return node == base;
        const m3dFeatPatternC feature(node);
        // Its copy will stand beside the pattern.
        if (feature.isPattern()) next.push_back(names.findBaseFor(pattern, feature.getBaseName()).getNode());
        if (!drillingsToo || !feature.hasKey<m3dFeatDrillingC>()) return false;
        feature.findChild<m3dFeatAlternateHistoryC>().forEachChild<m3dFeatPatternC>([&](const m3dFeatPatternC& each) {
            // What a pattern repeats there comes out with it.
            const m3dFeatGenC inner = names.findBaseFor(each, each.getBaseName());
            next.push_back(inner.isValid() ? inner.getNode() : each.getNode());
        });
        return false;
    };
    return walkLinks(base, follow).isValid();
}

bool isSelectedBody(m3dFeatExtrudeC& item, uint32_t flags) {
    if (item.isRotate()) return flags & (allBodies | allRotations);
    return item.isExtrude() &&
           (flags & (allBodies | allExtrusions) || (flags & draftedExtrusions && item.getDraftAngle() != 0));
}

} // namespace

bool explodeFeaturePatterns(const m3dFeatureBaseCollectionC& list) {
    expandPatterns(list);
    std::vector<m3dFeatPatternC> patterns = itemsFromLast<m3dFeatPatternC>(list);
    m3dFeatureNamesC names(list);
    for (m3dFeatPatternC& pattern : patterns) pattern.explodeWith(names);
    return !patterns.empty();
}

int explodeDraftedExtrusions(const m3dFeatureBaseCollectionC& list) {
    m3dFeatureNamesC names(list);
    return everyItemOldOrNew<m3dFeatExtrudeC>(list, [&](m3dFeatExtrudeC item) {
        if (item.isExtrude() && item.isDrafted()) item.explodeIntoAlternateHistory(names);
        return true;
    });
}

bool explodeByTags(const m3dFeatureBaseCollectionC& list, int mode, const m3dNameListC& tags) {
    const auto isSelected = [&](const mzComStringC& tag) {
        const bool listed = tags.indexOf(tag) >= 0;
        return (mode == 0 && listed) || (mode == 1 && !listed);
    };
    if (isSelected(classKeyOf<m3dFeatPatternC>())) expandPatterns(list);
    const bool drillingsToo = isSelected(classKeyOf<m3dFeatDrillingC>());
    m3dFeatureNamesC names(list);
    return everyItemOldOrNew<m3dFeatGenC>(list, [&](m3dFeatGenC item) {
        if (!isSelected(item.getKey())) return true;
        return !wouldExplodeForever(m3dFeatPatternC(item.getNode()), drillingsToo, names) &&
               item.explodeWith(names) != 0;
    });
}

bool convertBodyFeatures(const m3dFeatureBaseCollectionC& list, uint32_t flags) {
    m3dFeatureNamesC names(list);
    bool changed = false;
    // Nothing that a conversion inserts is symmetric.
    list.forEachChild<m3dFeatExtrudeC>([&](m3dFeatExtrudeC& item) {
        if (isSelectedBody(item, flags)) changed |= convertSymmetric(item, names);
    });
    return changed;
}

bool convertSweepFeatures(const m3dFeatureBaseCollectionC& list) {
    m3dFeatureNamesC names(list);
    bool changed = false;
    for (m3dFeatSweepC& sweep : itemsFromLast<m3dFeatSweepC>(list)) changed |= splitSections(sweep, names);
    return changed;
}

void swapBaseAndCut(const m3dFeatureBaseCollectionC& list) {
    const m3dDescentC descent;
    if (descent.isTooDeep()) return;
    list.forEach([](m3dFeatGenC& item) {
        if (item.hasKey<m3dFeatBaseC>())
            item.setKey(classKeyOf<m3dFeatCutC>());
        else if (item.hasKey<m3dFeatCutC>())
            item.setKey(classKeyOf<m3dFeatBaseC>());
        swapBaseAndCut(item.findChild<m3dFeatAlternateHistoryC>());
    });
}
