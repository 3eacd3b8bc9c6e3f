/*
 * Finds features by name in a list and in the histories below it, and answers or rewrites the
 * references among them. The name lookups share one depth-first search; a function argument tells
 * it whether to keep to stored histories or to have patterns build theirs. Renaming a feature goes
 * through a names object, whose new expansions are dropped when it refuses. The recursive methods
 * count their depth and give up when it becomes too great.
 */
#include "model/3d/features/featureList.h"

#include "model/3d/base/descent.h"
#include "model/3d/features/body.h"
#include "model/3d/features/featureNames.h"
#include "model/3d/features/mirrorFeature.h"
#include "model/core/registry.h"

#include <unordered_map>

namespace {

// The constant is there for its initializer, which registers the class at start-up.
const bool partItemsRegistered = registerClass<m3dPartItemsC, m3dGeomOpBaseC>();

metaTreePtrT historyAsStored(m3dFeatGenC& feature) { return feature.findChild(classKeyOf<m3dFeatAlternateHistoryC>()); }

// Also one that is only made when it is asked for, as a pattern makes its copies.
metaTreePtrT historyAsAnswered(m3dFeatGenC& feature) {
    return feature.hasAlternateHistory() ? feature.getAlternateHistory().getNode() : metaTreePtrT();
}

// The order in which names are looked up, up to the first feature that passes the test.
metaTreePtrT searchFeatures(metaTreePtrT list, auto historyOf, auto&& test) {
    // Each level of the recursion has its own, so histories nested too deep end the search on that
    // branch.
    const m3dDescentC descent;
    if (descent.isTooDeep()) return {};
    for (metaTreePtrT node = list.firstChild(); node; node = node.nextSibling()) {
        m3dFeatGenC item(node);
        // An item goes before its history, and that before the next item: if A is followed by B,
        // and A's history holds another B, the inner B is found.
        if (test(item)) return node;
        if (const metaTreePtrT history = historyOf(item))
            if (const metaTreePtrT inner = searchFeatures(history, historyOf, test)) return inner;
    }
    return {};
}

// All the answers of `findByName`, from one pass.
std::unordered_map<std::u16string, metaTreePtrT> featuresByName(const m3dFeatureBaseCollectionC& list) {
    std::unordered_map<std::u16string, metaTreePtrT> features;
    searchFeatures(list.getNode(), historyAsAnswered, [&](const m3dFeatGenC& each) {
        // Only the first bearer of a name is kept, as findByName would have it; the false sends
        // the search on to the end.
        features.try_emplace(each.getName().toStdWString(), each.getNode());
        return false;
    });
    // A body without a sketch name must not be given some nameless feature.
    features.erase(u"");
    return features;
}

m3dNameListC namesReferencedBy(m3dFeatGenC feature) {
    m3dNameListC names;
    feature.getReferencedNames(names);
    return names;
}

} // namespace

m3dFeatGenC m3dFeatureBaseCollectionC::findByName(const mzComStringC& name) const {
    if (name.isEmpty()) return {};
    const auto hasName = [&](const m3dFeatGenC& each) { return each.getName() == name; };
    return m3dFeatGenC(searchFeatures(getNode(), historyAsAnswered, hasName));
}

m3dFeatGenC m3dFeatureBaseCollectionC::findStoredByName(const mzComStringC& name) const {
    if (name.isEmpty()) return {};
    return findStoredIf([&](const m3dFeatGenC& each) { return each.getName() == name; });
}

m3dFeatGenC m3dFeatureBaseCollectionC::findStoredIf(const std::function<bool(m3dFeatGenC&)>& test) const {
    return m3dFeatGenC(searchFeatures(getNode(), historyAsStored, test));
}

int m3dFeatureBaseCollectionC::collectCylinders(m3dCylinderListC& cylinders) const {
    const m3dDescentC descent;
    // The list stays as it came, and its length still counts what the caller had in it.
    if (descent.isTooDeep()) return cylinders.count();
    // Left to itself, each body would search the whole list for its sketch.
    auto features = featuresByName(*this);
    forEach([&](m3dFeatGenC& item) {
        // A sketch name that isn't in the map gives an empty node, and so an unbound sketch.
        if (auto body = viewAs<m3dFeatBodyC>(item); body.isBody())
            body.collectCylindersOn(m3dSketchC(features[body.getUsedSketchName().toStdWString()]), cylinders);
        else
            item.collectCylinders(cylinders);
    });
    return cylinders.count();
}

bool m3dFeatureBaseCollectionC::renameFeature(const mzComStringC& oldName, const mzComStringC& newName) {
    m3dFeatureNamesC names(*this);
    const bool done = names.rename(oldName, newName);
    // The attempt may have made patterns build their copies, which a refused renaming must not
    // leave behind.
    if (!done) names.dropNewExpansions();
    return done;
}

bool m3dFeatureBaseCollectionC::appendSuffixToNames(const mzComStringC& suffix) {
    std::vector<m3dFeatGenC> items;
    forEach([&](const m3dFeatGenC& item) { items.push_back(item); });
    m3dFeatureNamesC names(*this);
    const bool done = names.appendSuffix(items, suffix);
    if (!done) names.dropNewExpansions();
    return done;
}

int m3dFeatureBaseCollectionC::renameReferences(const mzComStringC& oldName, const mzComStringC& newName) {
    // Items pass the renaming on to their histories, which call this again, so the depth is
    // counted here too.
    const m3dDescentC descent;
    if (descent.isTooDeep()) return 0;
    int renamed = 0;
    forEach([&](m3dFeatGenC& item) {
        renamed += item.renameReference(oldName, newName);
        renamed += renameMirrorReferences(item, oldName, newName);
    });
    return renamed;
}

m3dNameListC m3dFeatureBaseCollectionC::getReferencingNames(const mzComStringC& name) const {
    m3dNameListC users;
    if (name.isEmpty()) return users;
    forEach([&](const m3dFeatGenC& item) {
        for (const mzComStringC& referenced : namesReferencedBy(item))
            if (referenced == name) users.pushBack(item.getName());
    });
    return users;
}

m3dNameListC m3dFeatureBaseCollectionC::getReferencedNamesOf(const mzComStringC& name, bool reduce) const {
    m3dNameListC names = namesReferencedBy(findByName(name));
    for (std::size_t i = 0; reduce && i < names.size(); ++i) {
        const m3dNameListC indirect = namesReferencedBy(findByName(names[i]));
        for (std::size_t k = names.size(); k-- > 0;)
            if (indirect.indexOf(names[k]) >= 0) names.erase(k);
    }
    return names;
}
