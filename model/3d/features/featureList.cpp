#include "model/3d/features/featureList.h"

#include "model/3d/base/descent.h"
#include "model/3d/features/body.h"
#include "model/3d/features/detailLevels.h"
#include "model/3d/features/mirrorFeature.h"
#include "model/3d/features/pattern.h"
#include "model/core/registry.h"

#include <map>
#include <unordered_map>

namespace {

const bool partItemsRegistered = registerClass<m3dPartItemsC, m3dGeomOpBaseC>();

m3dFeatAlternateHistoryC historyAsStored(m3dFeatGenC& feature) { return feature.findChild<m3dFeatAlternateHistoryC>(); }

m3dFeatAlternateHistoryC historyAsAnswered(m3dFeatGenC& feature) {
    return feature.hasAlternateHistory() ? feature.getAlternateHistory() : m3dFeatAlternateHistoryC();
}

m3dFeatAlternateHistoryC historyButNoExpansion(m3dFeatGenC& feature) {
    return feature.hasKey<m3dFeatPatternC>() ? m3dFeatAlternateHistoryC() : historyAsStored(feature);
}

// Builds an expansion only where it can hold the name: what lies there is named after the pattern or after its base. If
// patterns without a base expanded all others in search of it, they would nest as deep as there are such patterns.
auto historyThatMayHold(const mzComStringC& name) {
    return [&name](m3dFeatGenC& feature) {
        const m3dFeatPatternC pattern(feature.getNode());
        const auto isNamedAfter = [&](const mzComStringC& source) {
            return name.startsWith(source) &&
                   (name.charAt(source.length()) == '_' || name.charAt(source.length()) == ' ');
        };
        return !pattern.isPattern() || isNamedAfter(pattern.getName()) || isNamedAfter(pattern.getBaseName())
                   ? historyAsAnswered(feature)
                   : historyAsStored(feature);
    };
}

// The order in which names are looked up, up to the first feature that passes the test.
metaTreePtrT searchFeatures(const m3dFeatureBaseCollectionC& list, auto historyOf, auto&& test) {
    const m3dDescentC descent;
    for (metaTreePtrT node = list.getFirst(); node; node = node.nextSibling()) {
        m3dFeatGenC item(node);
        if (test(item)) return node;
        // Before it is asked for: a pattern that expands searches for its base, which may expand the next one.
        if (descent.isTooDeep()) continue;
        if (const metaTreePtrT inner = searchFeatures(historyOf(item), historyOf, test)) return inner;
    }
    return {};
}

m3dFeatGenC searchFeatureName(const m3dFeatureBaseCollectionC& list, auto historyOf, const mzComStringC& name) {
    if (name.isEmpty()) return {};
    return m3dFeatGenC(
        searchFeatures(list, historyOf, [&](const m3dFeatGenC& each) { return each.getName() == name; }));
}

// All the answers of `findByName`, from one pass.
std::unordered_map<std::u16string, metaTreePtrT> featuresByName(const m3dFeatureBaseCollectionC& list) {
    std::unordered_map<std::u16string, metaTreePtrT> features;
    searchFeatures(list, historyAsAnswered, [&](const m3dFeatGenC& feature) {
        features.try_emplace(feature.getName().toStdWString(), feature.getNode());
        return false;
    });
    features.erase(u"");
    return features;
}

// Otherwise the references to it would lead to another feature or to none, or it would capture those to a later item.
// The history of a later item may hold the name: that is where a drilling keeps its copy of a sketch.
bool canTakeName(const m3dFeatGenC& feature, const mzComStringC& name) {
    const m3dFeatureBaseCollectionC list = feature.getOwningList();
    const metaTreePtrT first = searchFeatures(list, historyAsStored, [&](const m3dFeatGenC& each) {
        return each.getNode() == feature.getNode() || each.getName() == name;
    });
    return !name.isEmpty() && first == feature.getNode() && !list.findChildWith<m3dFeatGenC, "NAME">(name).isValid();
}

// Unbound for a list that is no history.
m3dFeatureBaseCollectionC listAround(const m3dFeatureBaseCollectionC& list) {
    return m3dFeatGenC(list.hasKey<m3dFeatAlternateHistoryC>() ? list.getParent() : metaTreePtrT()).getOwningList();
}

void renameWithReferences(m3dFeatGenC feature, const mzComStringC& newName) {
    const mzComStringC oldName = feature.getName();
    // The empty name is what an absent reference reads as.
    if (oldName.isEmpty()) return feature.setName(newName);

    // From its own list outwards, for as long as the name stands for this feature: a namesake keeps its references.
    std::vector<m3dFeatureBaseCollectionC> scopes;
    for (m3dFeatureBaseCollectionC list = feature.getOwningList();
         list.findStoredByName(oldName).getNode() == feature.getNode(); list = listAround(list))
        scopes.push_back(list);
    m3dPartDetailLevelC levels = m3dPartDetailLevelC::ofPartAbove(feature);
    const m3dFeatGenC excluded = metaObjectC(levels.getParent()).findChild<m3dPartItemsC>().findStoredByName(oldName);

    feature.setName(newName);
    for (m3dFeatureBaseCollectionC& scope : scopes) scope.renameReferences(oldName, newName);
    if (!excluded.isValid() || excluded.getNode() == feature.getNode())
        levels.replaceExcludedFeature(oldName, {newName});
}

m3dNameListC namesReferencedBy(m3dFeatGenC feature) {
    m3dNameListC names;
    feature.getReferencedNames(names);
    return names;
}

} // namespace

m3dFeatGenC m3dFeatureBaseCollectionC::findByName(const mzComStringC& name) const {
    return searchFeatureName(*this, historyAsAnswered, name);
}

m3dFeatGenC m3dFeatureBaseCollectionC::findStoredByName(const mzComStringC& name) const {
    return searchFeatureName(*this, historyAsStored, name);
}

m3dFeatGenC m3dFeatureBaseCollectionC::findSparingly(const mzComStringC& name) const {
    return searchFeatureName(*this, historyThatMayHold(name), name);
}

m3dFeatGenC m3dFeatureBaseCollectionC::findPatternBase(const mzComStringC& name) const {
    const m3dFeatGenC original = searchFeatureName(*this, historyButNoExpansion, name);
    return original.isValid() ? original : findSparingly(name);
}

int m3dFeatureBaseCollectionC::collectCylinders(m3dCylinderListC& cylinders) const {
    const m3dDescentC descent;
    if (descent.isTooDeep()) return cylinders.count();
    // Left to itself, each body would search the whole list for its sketch.
    auto features = featuresByName(*this);
    forEach([&](m3dFeatGenC& item) {
        if (auto body = viewAs<m3dFeatBodyC>(item); body.isBody())
            body.collectCylindersOn(m3dSketchC(features[body.getUsedSketchName().toStdWString()]), cylinders);
        else
            item.collectCylinders(cylinders);
    });
    return cylinders.count();
}

bool m3dFeatureBaseCollectionC::renameFeature(const mzComStringC& oldName, const mzComStringC& newName) {
    const m3dFeatGenC feature = findByName(oldName);
    if (!feature.isValid() || (newName != oldName && !canTakeName(feature, newName))) return false;
    renameWithReferences(feature, newName);
    return true;
}

bool m3dFeatureBaseCollectionC::appendSuffixToNames(const mzComStringC& suffix) {
    // The longest first, so that no item takes a name that another has yet to give up.
    std::multimap<uint32_t, m3dFeatGenC, std::greater<>> byLength;
    forEach([&](const m3dFeatGenC& item) { byLength.emplace(item.getName().length(), item); });
    for (const auto& [length, item] : byLength) renameWithReferences(item, item.getName() + suffix);
    return !byLength.empty();
}

int m3dFeatureBaseCollectionC::renameReferences(const mzComStringC& oldName, const mzComStringC& newName) {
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
