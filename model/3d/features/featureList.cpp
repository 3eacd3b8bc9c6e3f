#include "model/3d/features/featureList.h"

#include "model/3d/base/descent.h"
#include "model/3d/features/body.h"
#include "model/3d/features/detailLevels.h"
#include "model/3d/features/featureNames.h"
#include "model/3d/features/mirrorFeature.h"
#include "model/core/registry.h"

#include <map>
#include <set>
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

// What a pattern repeats that names its base so: a copy in another one's expansion only where nothing else passes.
metaTreePtrT searchPatternBase(const m3dFeatureBaseCollectionC& list, const mzComStringC& name, auto&& test) {
    const metaTreePtrT original = searchFeatures(list, historyButNoExpansion, test);
    return original ? original : searchFeatures(list, historyThatMayHold(name), test);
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

// Whether it would be the first in its list with that name, and the only item. The history of a later item may hold the
// name: that is where a drilling keeps its copy of a sketch.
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

// Gives features of one list new names together. What leads to them follows: references in that list, in those around
// it and in all histories below, and the part's detail levels.
class m3dRenamingC {
public:
    explicit m3dRenamingC(const m3dFeatureBaseCollectionC& list) : outermost_(list.getNode()) {
        int level = 1;
        for (auto outer = listAround(list); outer.isValid() && ++level <= m3dDescentC::deepest;
             outer = listAround(outer))
            outermost_.attach(outer.getNode());
    }

    void add(const m3dFeatGenC& feature, const mzComStringC& newName) {
        const mzComStringC oldName = feature.getName();
        changes_[feature.getNode()] = {oldName, newName, {}};
        names_.insert({oldName, newName});
    }

    // False, with nothing changed, when a reference would lead elsewhere.
    bool run() {
        // The empty name is what an absent reference reads as.
        names_.erase(mzComStringC());
        if (!followAllIn(outermost_) || !followDetailLevels()) return false;

        // The longest first, so that no reference takes a name that another feature has yet to give up.
        std::multimap<uint32_t, const changeS*, std::greater<>> byLength;
        for (const auto& [feature, change] : changes_) byLength.emplace(change.oldName.length(), &change);
        for (const auto& [length, change] : byLength)
            for (const metaTreePtrT follower : change->followers) rename(follower, *change);
        for (const auto& [feature, change] : changes_) m3dFeatGenC(feature).setName(change.newName);
        return true;
    }

private:
    struct changeS {
        mzComStringC oldName, newName;
        // Features, and the texts of detail levels.
        std::vector<metaTreePtrT> followers;
    };

    static void rename(metaTreePtrT follower, const changeS& change) {
        if (follower.isString()) return follower.setString(change.newName);
        m3dFeatGenC user(follower);
        user.renameReference(change.oldName, change.newName);
        renameMirrorReferences(user, change.oldName, change.newName);
    }

    bool followAllIn(const m3dFeatureBaseCollectionC& list) {
        const m3dDescentC descent;
        if (descent.isTooDeep()) return true;
        for (metaTreePtrT node = list.getFirst(); node; node = node.nextSibling()) {
            m3dFeatGenC user(node);
            for (const mzComStringC& name : namesUsedBy(user))
                if (names_.contains(name) && !follow(node, name, list)) return false;
            if (!followAllIn(historyAsStored(user))) return false;
        }
        return true;
    }

    bool followDetailLevels() {
        const metaObjectC part(outermost_.findParent(keyText<"PART">()));
        const m3dFeatureBaseCollectionC items(part.findChild(classKeyOf<m3dPartItemsC>()));
        bool kept = true;
        const auto followMention = [&](const metaObjStrNodeC& excluded) {
            const mzComStringC name = excluded.getValue();
            if (!kept || !names_.contains(name)) return;
            // A construction feature is none of the part's ITEMS.
            kept = follow(excluded.getNode(), name, items.findStoredByName(name).isValid() ? items : outermost_);
        };
        part.findChild<m3dPartDetailLevelC>().findChild<m3dPartDetailLevelEntriesC>().forEach(
            [&](const m3dPartDetailLevelEntryC& level) {
                level.findChild<m3dPartDetailLevelExcludeFeatureListC>().forEachChild<metaObjStrNodeC>(followMention);
            });
        return kept;
    }

    // False when the name would lead elsewhere. One that leads nowhere may find a feature.
    bool follow(metaTreePtrT user, const mzComStringC& name, const m3dFeatureBaseCollectionC& list) {
        const bool fromPattern = m3dFeatPatternC::isPatternNode(user);
        const metaTreePtrT target = find(list, {name, fromPattern, false});
        const auto change = changes_.find(target);
        if (change == changes_.end()) return !target || find(list, {name, fromPattern, true}) == target;
        change->second.followers.push_back(user);
        return find(list, {change->second.newName, fromPattern, true}) == target;
    }

    // A name, whether a pattern asks for it, and whether by the new names.
    using questionC = std::tuple<mzComStringC, bool, bool>;

    metaTreePtrT find(m3dFeatureBaseCollectionC list, const questionC& question) {
        for (; list.isValid(); list = listAround(list)) {
            const auto [answer, isNew] = answers_[list.getNode()].try_emplace(question);
            if (isNew) answer->second = findIn(list, question);
            if (answer->second) return answer->second;
        }
        return {};
    }

    metaTreePtrT findIn(const m3dFeatureBaseCollectionC& list, const questionC& question) const {
        const auto& [name, fromPattern, byNewNames] = question;
        const auto fits = [&, &name = name, byNewNames = byNewNames](const m3dFeatGenC& each) {
            const auto change = byNewNames ? changes_.find(each.getNode()) : changes_.end();
            return (change == changes_.end() ? each.getName() : change->second.newName) == name;
        };
        return fromPattern ? searchPatternBase(list, name, fits) : searchFeatures(list, historyThatMayHold(name), fits);
    }

    m3dFeatureBaseCollectionC outermost_;
    std::unordered_map<metaTreePtrT, changeS> changes_;
    std::set<mzComStringC> names_;
    std::unordered_map<metaTreePtrT, std::map<questionC, metaTreePtrT>> answers_;
};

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
    if (name.isEmpty()) return {};
    return m3dFeatGenC(searchPatternBase(*this, name, [&](const m3dFeatGenC& each) { return each.getName() == name; }));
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
    if (!feature.isValid() || newName == oldName) return feature.isValid();
    if (!canTakeName(feature, newName)) return false;
    m3dRenamingC renaming(feature.getOwningList());
    renaming.add(feature, newName);
    return renaming.run();
}

bool m3dFeatureBaseCollectionC::appendSuffixToNames(const mzComStringC& suffix) {
    m3dRenamingC renaming(*this);
    forEach([&](const m3dFeatGenC& item) { renaming.add(item, item.getName() + suffix); });
    return getFirst() && renaming.run();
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
