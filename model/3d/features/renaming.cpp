// Gives features new names, and keeps all that leads to them.

#include "model/3d/features/featureNames.h"
#include "model/3d/features/mirrorFeature.h"

#include <unordered_set>

namespace {

void renameReference(metaTreePtrT user, const mzComStringC& oldName, const mzComStringC& newName) {
    if (user.isString()) return user.setString(newName);
    m3dFeatGenC feature(user);
    feature.renameReference(oldName, newName);
    renameMirrorReferences(feature, oldName, newName);
}

} // namespace

metaTreePtrT m3dFeatureNamesC::resolve(const mzComStringC& name, metaTreePtrT user) {
    if (!user.isString()) {
        const bool forPattern = m3dFeatPatternC::isPatternNode(user);
        metaTreePtrT list = user.getParent(), found;
        for (; list && !found; list = listAround(list)) found = findStoredIn(list, name, forPattern);
        return found;
    }
    // To a detail level, a construction feature comes last.
    const metaObjectC part(outermost_.getParent());
    for (const mzComStringC& key : {classKeyOf<m3dPartItemsC>(), classKeyOf<m3dPartConstructionItemsC>()}) {
        const metaTreePtrT list = part.findChild(key);
        const metaTreePtrT found = list == outermost_
                                       ? findStoredIn(list, name, false)
                                       : m3dFeatureBaseCollectionC(list).findStoredByName(name).getNode();
        if (found) return found;
    }
    return {};
}

void m3dFeatureNamesC::forEachUser(const std::set<mzComStringC>& names, metaTreePtrT list, auto&& visit) {
    for (; list; list = listAround(list))
        for (const mzComStringC& name : names)
            for (const auto& [key, user] : mentionsOf(name, list, users_)) visit(name, user.feature);

    getDetailLevels().forEachExcluded([&](metaTreePtrT entry) {
        if (const mzComStringC name = entry.getString(); names.contains(name)) visit(name, entry);
    });
}

bool m3dFeatureNamesC::rename(const newNamesC& newNames, bool mustBeFirst) {
    std::set<mzComStringC> taken, names;
    for (const auto& [feature, newName] : newNames) {
        taken.insert(newName);
        names.insert({newName, m3dFeatGenC(feature).getName()});
    }
    // What an absent reference reads as.
    names.erase(mzComStringC());

    const metaTreePtrT list = newNames.begin()->first.getParent();
    std::set<mzComStringC> missing;
    std::vector<referenceS> references;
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
    forEachUser(names, list, follow);
    std::size_t kept = built_.size();
    for (const mzComStringC& name : missing) expandHoldersOf(name);
    if (built_.size() > kept) {
        // The new copies refer to features too.
        references.clear();
        forEachUser(names, list, follow);
        kept = built_.size();
    }
    // A copy that is still to be made could take a reference too. What is built to find out goes again, for it is made
    // of the old names.
    for (const mzComStringC& name : taken) expandHoldersOf(name);

    std::unordered_set<metaTreePtrT> tops;
    for (const auto& [feature, newName] : newNames) tops.insert(topAbove(feature));
    for (const referenceS& each : references) tops.insert(topAbove(each.user));
    newNames_ = newNames;
    for (const metaTreePtrT top : tops) relearn(top);
    const auto staysTrue = [&](const referenceS& each) { return resolve(each.newName, each.user) == each.target; };
    const auto& [feature, newName] = *newNames.begin();
    const bool isSafe = std::ranges::all_of(references, staysTrue) &&
                        (!mustBeFirst || findStoredIn(feature.getParent(), newName, false) == feature);
    newNames_.clear();
    dropNewExpansions(kept);

    if (isSafe) {
        // The longest first, so that no reference takes a name that another feature has yet to give up.
        std::ranges::sort(references, std::greater(), [](const referenceS& each) { return each.name.length(); });
        for (const referenceS& each : references)
            if (each.newName != each.name) renameReference(each.user, each.name, each.newName);
        for (const auto& [feature, newName] : newNames) m3dFeatGenC(feature).setName(newName);
    }
    for (const metaTreePtrT top : tops) relearn(top);
    return isSafe;
}

bool m3dFeatureNamesC::rename(const mzComStringC& oldName, const mzComStringC& newName) {
    // A copy that `findByName` would make comes first.
    const std::size_t kept = built_.size();
    expandHoldersOf(oldName);
    const m3dFeatGenC feature = find(oldName);
    dropNewExpansions(kept, feature.getParent());
    if (!feature.isValid() || newName == oldName) return feature.isValid();
    return !newName.isEmpty() && !findItemOf(feature.getParent(), newName) &&
           rename({{feature.getNode(), newName}}, true);
}

bool m3dFeatureNamesC::appendSuffix(const m3dFeatureBaseCollectionC& list, const mzComStringC& suffix) {
    newNamesC newNames;
    list.forEach([&](const m3dFeatGenC& item) { newNames[item.getNode()] = item.getName() + suffix; });
    return !newNames.empty() && rename(newNames);
}
