// What a name stands for and who refers to it: the rules for all features of a part.
//
// In a list a name stands for the first feature that has it, depth first: an item, then what its history holds, then
// the next item. A feature in a history names one of that history, or else one of the nearest list around it that has
// the name. To a pattern, a copy that another one makes comes last. A pattern's missing expansion is built only where
// nothing else has the name; what lies in it is named after the pattern or after its base.
//
// One object serves one call. It searches for the first few names, and then reads the list with all around and below
// it. It stays true for as long as the call edits the list through it. An item is a child of the list.
#pragma once

#include "model/3d/features/detailLevels.h"
#include "model/3d/features/pattern.h"

#include <map>
#include <set>
#include <unordered_map>

class m3dFeatureNamesC {
public:
    using newNamesC = std::unordered_map<metaTreePtrT, mzComStringC>;

    explicit m3dFeatureNamesC(const m3dFeatureBaseCollectionC& list);

    m3dFeatGenC find(const mzComStringC& name) { return m3dFeatGenC(findOrBuild(name, false)); }
    // What a pattern repeats.
    m3dFeatGenC findBase(const mzComStringC& name) { return m3dFeatGenC(findOrBuild(name, true)); }
    // The first item of that name.
    m3dFeatGenC findItem(const mzComStringC& name) { return m3dFeatGenC(findItemOf(list_, name)); }
    bool isItem(const m3dFeatGenC& feature) const { return list_ && feature.getParent() == list_; }

    // Uses count in histories too, unless these hold a feature of that name themselves.
    bool isUsed(const mzComStringC& name, const m3dFeatGenC& except = {});
    // The items that repeat this very feature: none when its name leads to another one.
    std::vector<m3dFeatPatternC> getPatternsOf(const m3dFeatGenC& feature);
    // What the list's features and those below them name outside of it, but for the patterns.
    void forEachOuterReference(const std::function<void(m3dFeatGenC& user, const mzComStringC& name)>& visit);

    bool isBorne(const mzComStringC& name) { return findStored(name, false).isValid(); }
    // Also by a reference that leads nowhere, which a new feature must not capture.
    bool isTaken(const mzComStringC& name) { return isBorne(name) || isUsed(name); }
    // The name itself, or with a number behind it, from 2.
    mzComStringC makeFree(const mzComStringC& name);

    // The node becomes an item beside that one. Give it its name and its references first.
    m3dFeatGenC insertBefore(const m3dFeatGenC& item, metaTreePtrT node) { return insert(item, true, node); }
    m3dFeatGenC insertAfter(const m3dFeatGenC& item, metaTreePtrT node) { return insert(item, false, node); }
    // What its history holds becomes items in front of it.
    std::vector<m3dFeatGenC> moveHistoryOut(const m3dFeatGenC& item);
    // Deletes the item. Anything else is left alone.
    void remove(const m3dFeatGenC& item);
    // After a name or a reference in the item has been changed by hand.
    void update(const m3dFeatGenC& item) { relearn(topAbove(item.getNode())); }

    // These three take along whatever leads to the features, also from the part's detail levels. False, with nothing
    // changed but for expansions, when a reference would lead elsewhere.

    // The first feature of that name. It must be the first with the new one too, and the only item in its list.
    bool rename(const mzComStringC& oldName, const mzComStringC& newName);
    // Features of one list, together.
    bool rename(const newNamesC& newNames, bool mustBeFirst = false);
    // All of that list.
    bool appendSuffix(const m3dFeatureBaseCollectionC& list, const mzComStringC& suffix);

    // All that leads to the feature names its successor from now on. Its patterns drop their expansions.
    void redirect(const m3dFeatGenC& feature, const mzComStringC& successor);
    // The mirror features that name it name these in its place.
    void replaceInMirrors(const m3dFeatGenC& feature, const m3dNameListC& successors);

    void expand(const m3dFeatPatternC& pattern);
    void dropExpansion(m3dFeatPatternC& pattern);
    // Those that it has built, but for the first so many and the one that this list lies in.
    void dropNewExpansions(std::size_t kept = 0, metaTreePtrT inUse = {});
    // A detached pattern that repeats another base in the same way, under a free name.
    metaTreePtrT copyPattern(const m3dFeatPatternC& pattern, const mzComStringC& base);

private:
    struct mentionS {
        metaTreePtrT feature;
        // The feature of the outermost list that it is or lies in.
        metaTreePtrT top;
    };

    // By a name, the list in which it is looked up, the top's place, and a running number.
    using tableC = std::map<std::tuple<std::size_t, metaNodeRef, double, std::size_t>, mentionS>;

    struct mentionsS {
        tableC::const_iterator first, last;

        tableC::const_iterator begin() const { return first; }
        tableC::const_iterator end() const { return last; }
        bool empty() const { return first == last; }
    };

    struct topS {
        // Their order is that of the list.
        double place = 0;
        std::vector<std::pair<tableC*, tableC::iterator>> entries;
    };

    struct referenceS {
        metaTreePtrT user, target;
        mzComStringC name, newName;
    };

    metaTreePtrT listAround(metaTreePtrT list) const;
    metaTreePtrT topAbove(metaTreePtrT feature) const;

    m3dPartDetailLevelC getDetailLevels() const {
        return metaObjectC(outermost_.getParent()).findChild<m3dPartDetailLevelC>();
    }
    void read();
    void learn(metaTreePtrT top, double place);
    // One that has left the list is forgotten.
    void relearn(metaTreePtrT top);
    m3dFeatGenC insert(const m3dFeatGenC& neighbour, bool before, metaTreePtrT node);

    std::size_t idOf(const mzComStringC& name) {
        return ids_.try_emplace(name.toStdWString(), ids_.size()).first->second;
    }
    mentionsS mentionsOf(const mzComStringC& name, metaTreePtrT list, tableC& table);

    // Reading a list takes about as long as eight searches.
    bool isSearchEnough() { return !isRead_ && ++searches_ <= 8; }
    metaTreePtrT findOrBuild(const mzComStringC& name, bool forPattern);
    metaTreePtrT findStored(const mzComStringC& name, bool forPattern);
    metaTreePtrT findItemOf(metaTreePtrT list, const mzComStringC& name);
    // The nearest list from the user outwards that has an item of that name, or else the outermost one.
    metaTreePtrT scopeOf(const mzComStringC& name, metaTreePtrT user);
    metaTreePtrT findStoredIn(metaTreePtrT list, const mzComStringC& name, bool forPattern);
    // What the name means to the user, which may be an entry of a detail level.
    metaTreePtrT resolve(const mzComStringC& name, metaTreePtrT user);
    std::vector<mentionS> usersOf(const m3dFeatGenC& feature);
    // In that list, those around it and the detail levels.
    void forEachUser(const std::set<mzComStringC>& names, metaTreePtrT list, auto&& visit);

    void expandHoldersOf(const mzComStringC& name);

    metaTreePtrT list_, outermost_;
    int searches_ = 0;
    bool isRead_ = false;

    std::unordered_map<std::u16string, std::size_t> ids_;
    // A bearer stands in every list in which its name is found, a user in the one in which it finds the name or gives
    // up, and a pattern without an expansion under the names that its copies will be made of.
    tableC bearers_, users_, unexpanded_;
    std::unordered_map<metaTreePtrT, topS> tops_;
    std::size_t lastNumber_ = 0;

    // While a renaming is tried, the tables tell what it would lead to.
    newNamesC newNames_;
    std::vector<metaTreePtrT> built_;
    std::unordered_map<std::u16string, int32_t> numbersTried_;
};
