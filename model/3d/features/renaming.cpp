// Gives features new names, and keeps all that leads to them.

#include "model/3d/features/detailLevels.h"
#include "model/3d/features/featureNames.h"
#include "model/3d/features/mirrorFeature.h"

#include <unordered_set>

namespace {

// The user is either an entry of a detail level, which is a plain string and is replaced as a
// whole, or a feature, which may mention the name in its own references and in those of a mirror.
void renameReference(metaTreePtrT user, const mzComStringC& oldName, const mzComStringC& newName) {
    if (user.isString()) return user.setString(newName);
    m3dFeatGenC feature(user);
    feature.renameReference(oldName, newName);
    renameMirrorReferences(feature, oldName, newName);
}

} // namespace

// Finds what a mention of the name by this user leads to. For a feature the search starts in its
// own list and goes outwards until a list has the name, so an inner feature hides an outer one;
// the list given as without is passed over.
metaTreePtrT m3dFeatureNamesC::resolve(const mzComStringC& name, metaTreePtrT user, metaTreePtrT without) {
    if (!user.isString()) {
        const bool copiesLast =
            m3dFeatPatternC::isPatternNode(user) || m3dFeatGenC(user).hasChild<m3dFeatMirrorBaseFeatsC>();
        metaTreePtrT list = user.getParent(), found;
        for (; list && !found; list = listAround(list))
            if (list != without) found = findStored(name, list, copiesLast);
        return found;
    }
    // To a detail level, a construction feature comes last.
    const metaObjectC part(outermost_.getParent());
    for (const mzComStringC& key : {classKeyOf<m3dPartItemsC>(), classKeyOf<m3dPartConstructionItemsC>()}) {
        const metaTreePtrT list = part.findChild(key);
        const metaTreePtrT found = list == outermost_
                                       ? findStored(name, list)
                                       : m3dFeatureBaseCollectionC(list).findStoredByName(name).getNode();
        if (found) return found;
    }
    return {};
}

// Visits those who mention an old or a new name. The new ones matter too, because a reference that
// already uses such a name could be caught by the renamed feature.
void m3dFeatureNamesC::forEachUser(const newNamesC& newNames, auto&& visit) {
    std::set<mzComStringC> names;
    std::set<std::pair<std::size_t, metaNodeRef>> visited;
    for (const auto& [feature, newName] : newNames)
        for (const mzComStringC& name : {newName, m3dFeatGenC(feature).getName()}) {
            // What an absent reference reads as.
            if (name.isEmpty()) continue;
            names.insert(name);
            metaTreePtrT list = feature.getParent();
            // A pair of name and list that was visited before ends the climb, since the lists
            // around it have been gone through for that name as well.
            for (; list && visited.emplace(idOf(name), list.reference()).second; list = listAround(list))
                for (const mentionS& user : mentionsOf(name, list, users_)) visit(name, user.feature);
        }

    metaObjectC(outermost_.getParent()).findChild<m3dPartDetailLevelC>().forEachExcluded([&](metaTreePtrT entry) {
        if (const mzComStringC name = entry.getString(); names.contains(name)) visit(name, entry);
    });
}

// A pattern that repeats a feature also copies its history, and with it any bearer of the name
// inside. So the owners of the histories around each bearer are collected up to the list, and
// patterns with such an owner as their base are expanded.
void m3dFeatureNamesC::expandCopiesOfHistoriesWith(const mzComStringC& name, metaTreePtrT list) {
    const mentionsS bearers = mentionsOf(name, list, bearers_);
    std::set<mzComStringC> bases;
    for (const mentionS& bearer : bearers)
        for (metaTreePtrT history = bearer.feature.getParent(); history != list; history = listAround(history))
            bases.insert(m3dFeatGenC(history.getParent()).getName());

    std::vector<m3dFeatPatternC> holders;
    for (const mzComStringC& base : bases)
        for (const mentionS& user : mentionsOf(base, list, unexpanded_)) {
            // A pattern behind the first bearer cannot put a copy in front of it, so the search
            // for this base ends.
            if (bearers.begin()->position() < user.position()) break;
            if (m3dFeatPatternC(user.feature).getBaseName() != base) continue;
            // Its copies come before those of the others.
            holders.emplace_back(user.feature);
            break;
        }
    for (const m3dFeatPatternC& holder : holders) expand(holder);
}

// Tries the new names in the index first and writes them to the model only if each reference still
// leads to its target; otherwise it answers false and no name or reference is changed. The map
// must not be empty, as its first entry is read. With mustBeFirst, that entry's feature must also
// be the one found by its new name in its own list.
bool m3dFeatureNamesC::rename(const newNamesC& newNames, bool mustBeFirst) {
    std::set<mzComStringC> taken;
    for (const auto& [feature, newName] : newNames) taken.insert(newName);

    std::set<mzComStringC> missing;
    std::vector<referenceS> references;
    // Sorts a mention into one of three groups: it leads nowhere, it leads to a feature to be
    // renamed, or it leads to another feature that already bears one of the new names. The last
    // kind is recorded with the same name twice, so that it is checked later but not rewritten.
    const auto follow = [&](const mzComStringC& name, metaTreePtrT user) {
        const metaTreePtrT target = resolve(name, user);
        // One that leads nowhere even when all copies are there may find a feature.
        if (!target)
            missing.insert(name);
        else if (const auto renamed = newNames.find(target); renamed != newNames.end())
            references.push_back({user, target, name, renamed->second});
        else if (taken.contains(name))
            references.push_back({user, target, name, name});
    };
    forEachUser(newNames, follow);
    std::size_t kept = built_.size();
    for (const mzComStringC& name : missing) expandHoldersOf(name, outermost_);
    if (built_.size() > kept) {
        // The new copies refer to features too.
        references.clear();
        forEachUser(newNames, follow);
        // Expansions made so far stay; only those made from here on are dropped after the check.
        kept = built_.size();
    }
    // A copy that is still to be made could take a reference too, in the list where the user finds the feature. What is
    // built to find out goes again, for it is made of the old names.
    std::set<std::pair<mzComStringC, metaNodeRef>> wanted;
    for (const referenceS& each : references) {
        // Climbs from the user's list to the one that holds the target, because a copy matters
        // only where this search passes.
        metaTreePtrT list = each.user.isString() ? outermost_ : each.user.getParent();
        while (list != outermost_ && !isWithin(each.target, list)) list = listAround(list);
        wanted.emplace(each.newName, list.reference());
    }
    if (mustBeFirst) wanted.emplace(newNames.begin()->second, newNames.begin()->first.getParent().reference());
    for (const auto& [name, list] : wanted) {
        expandHoldersOf(name, metaTreePtrT(list));
        expandCopiesOfHistoriesWith(name, metaTreePtrT(list));
    }

    // The index is relearnt by whole items, and the set keeps an item with several references from
    // being done twice.
    std::unordered_set<metaTreePtrT> changed;
    for (const auto& [feature, newName] : newNames) changed.insert(itemAbove(feature));
    for (const referenceS& each : references) changed.insert(itemAbove(each.user));
    // While newNames_ is filled, the index answers as if the features had their new names already,
    // though the nodes still hold the old ones.
    newNames_ = newNames;
    for (const metaTreePtrT item : changed) relearn(item);
    const auto staysTrue = [&](const referenceS& each) { return resolve(each.newName, each.user) == each.target; };
    const auto& [feature, newName] = *newNames.begin();
    const bool isSafe = std::ranges::all_of(references, staysTrue) &&
                        (!mustBeFirst || findStored(newName, feature.getParent()) == feature);
    newNames_.clear();
    dropNewExpansions(kept);

    if (isSafe) {
        // The longest first, so that no reference takes a name that another feature has yet to give up.
        std::ranges::sort(references, std::greater(), [](const referenceS& each) { return each.name.length(); });
        for (const referenceS& each : references)
            if (each.newName != each.name) renameReference(each.user, each.name, each.newName);
        for (const auto& [feature, newName] : newNames) m3dFeatGenC(feature).setName(newName);
    }
    // Needed in both cases: the index still holds the trial names, and now takes up what the nodes
    // really say.
    for (const metaTreePtrT item : changed) relearn(item);
    return isSafe;
}

bool m3dFeatureNamesC::rename(const mzComStringC& oldName, const mzComStringC& newName) {
    // A copy that `findByName` would make comes first.
    const std::size_t kept = built_.size();
    expandHoldersOf(oldName, list_);
    const m3dFeatGenC feature = find(oldName);
    // Expansions made only for this search go again, except that the list in which the feature was
    // found is handed over to be spared.
    dropNewExpansions(kept, feature.getParent());
    // Renaming to the same name succeeds if there is such a feature.
    if (!feature.isValid() || newName == oldName) return feature.isValid();
    return !newName.isEmpty() && !findItemOf(feature.getParent(), newName) &&
           rename({{feature.getNode(), newName}}, true);
}

// All features change in one call, so that references among them are checked against the complete
// set of new names.
bool m3dFeatureNamesC::appendSuffix(const std::vector<m3dFeatGenC>& features, const mzComStringC& suffix) {
    newNamesC newNames;
    for (const m3dFeatGenC& each : features) newNames[each.getNode()] = each.getName() + suffix;
    return !newNames.empty() && rename(newNames, false);
}

// The features must not be empty: appendSuffix would then answer false for each suffix, and none
// would count as free.
void m3dFeatureNamesC::appendFreeSuffix(const std::vector<m3dFeatGenC>& features, const mzComStringC& wanted) {
    // Trying a suffix appends it if it is free.
    firstFreeName(wanted, [&](const mzComStringC& suffix) {
        // Cheap test first: a suffix that gives a name already borne is passed over without a
        // trial renaming.
        const auto collides = [&](const m3dFeatGenC& each) { return isBorne(each.getName() + suffix); };
        return std::ranges::any_of(features, collides) || !appendSuffix(features, suffix);
    });
}
