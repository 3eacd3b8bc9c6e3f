// What a name stands for and who refers to it: the rules for all features of a part.
//
// In a list a name stands for the first feature that has it, depth first: an item, then what its history holds, then
// the next item. A feature in a history names one of that history, or else one of the nearest list around it that has
// the name. To a pattern and to a mirror feature, a copy that a pattern has made comes last. A pattern's missing
// expansion is built only where nothing else has the name and one of its copies could.
//
// One object serves one call. It searches for the first few names, and then reads the list with all around and below
// it. It stays true for as long as the call edits the list through it. An item is a child of the list.
#pragma once

#include "model/3d/features/pattern.h"

#include <list>
#include <set>
#include <unordered_map>

class m3dFeatureNamesC {
public:
    explicit m3dFeatureNamesC(const m3dFeatureBaseCollectionC& list);

    m3dFeatGenC find(const mzComStringC& name) {
        return findOrBuild(name, list_, [&] { return findStored(name, list_); });
    }
    // What the name means to that feature, which may lie in a history.
    m3dFeatGenC findFor(const m3dFeatGenC& user, const mzComStringC& name) {
        return findOrBuild(name, outermost_, [&] { return resolve(name, user.getNode()); });
    }
    // The same, but unbound for anything else than a sketch.
    m3dSketchC findSketchFor(const m3dFeatGenC& user, const mzComStringC& name);
    // What a pattern repeats or a mirror feature names, in the list that the two stand in.
    m3dFeatGenC findBaseFor(const m3dFeatGenC& user, const mzComStringC& name) {
        const metaTreePtrT list = user.getParent();
        return findOrBuild(name, list, [&] { return findStored(name, list, true); });
    }
    // The first item of that name.
    m3dFeatGenC findItem(const mzComStringC& name) { return m3dFeatGenC(findItemOf(list_, name)); }
    bool isItem(const m3dFeatGenC& feature) const { return list_ && feature.getParent() == list_; }

    // Uses count in histories too, unless these hold a feature of that name themselves.
    bool isUsed(const mzComStringC& name, const m3dFeatGenC& except = {});
    // The items that repeat this very feature: none when its name leads to another one.
    std::vector<m3dFeatPatternC> getPatternsOf(const m3dFeatGenC& feature);
    // What the list's features and those below them name outside of it, but for the patterns.
    void forEachOuterReference(const std::function<void(m3dFeatGenC& user, const mzComStringC& name)>& visit);

    bool isBorne(const mzComStringC& name) { return findStored(name, list_).isValid(); }
    // Also by a reference that leads nowhere, which a new feature must not capture.
    bool isTaken(const mzComStringC& name) { return isBorne(name) || isUsed(name); }
    // The name itself, or with a number behind it, from 2.
    mzComStringC makeFree(const mzComStringC& name);

    // The node becomes an item beside that one. Give it its name and its references first.
    m3dFeatGenC insertBefore(const m3dFeatGenC& item, metaTreePtrT node) { return insert(item, true, node); }
    m3dFeatGenC insertAfter(const m3dFeatGenC& item, metaTreePtrT node) { return insert(item, false, node); }
    // What its history holds becomes items in front of it.
    std::vector<m3dFeatGenC> moveHistoryOut(const m3dFeatGenC& item);
    // What must get a name of its own before: the history's items, and what lies deeper if a reference to it would then
    // find a namesake in the list, or one to the item would find it.
    std::vector<m3dFeatGenC> getAllToRename(const m3dFeatGenC& item);
    // Deletes the item. Anything else is left alone.
    void remove(const m3dFeatGenC& item);
    // After a name or a reference in the item has been changed by hand.
    void update(const m3dFeatGenC& item) { relearn(item.getNode()); }

    // These two take along whatever leads to the features, also from the part's detail levels. False, with nothing
    // changed but for expansions, when a reference would lead elsewhere.

    // The first feature of that name. It must be the first with the new one too, and the only item in its list.
    bool rename(const mzComStringC& oldName, const mzComStringC& newName);
    bool appendSuffix(const std::vector<m3dFeatGenC>& features, const mzComStringC& suffix);
    // With a number behind the suffix where it must be: the copies of two patterns, and so their histories, bear the
    // same names.
    void appendFreeSuffix(const std::vector<m3dFeatGenC>& features, const mzComStringC& wanted);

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
    using newNamesC = std::unordered_map<metaTreePtrT, mzComStringC>;
    struct itemS;

    // Of a name, where it is looked up in that list.
    struct mentionS {
        std::size_t name;
        metaNodeRef list;
        // That the feature is, or lies in.
        const itemS* item;
        std::size_t number = 0;
        metaTreePtrT feature{};

        // In the order of the search.
        std::pair<double, std::size_t> position() const { return {item->place, number}; }
        bool operator<(const mentionS& other) const {
            return std::tuple(name, list, position()) < std::tuple(other.name, other.list, other.position());
        }
    };
    using tableC = std::set<mentionS>;

    struct mentionsS {
        tableC::const_iterator first, last;

        tableC::const_iterator begin() const { return first; }
        tableC::const_iterator end() const { return last; }
    };

    // An item of this list or of one around it, with all below it, but for one that this list itself lies in.
    struct itemS {
        metaTreePtrT feature;
        // They are in the order of the search.
        double place = 0;
        std::vector<std::pair<tableC*, tableC::iterator>> mentions{};
    };
    using itemsC = std::list<itemS>;

    struct referenceS {
        metaTreePtrT user, target;
        mzComStringC name, newName;
    };

    metaTreePtrT listAround(metaTreePtrT list) const {
        return list == outermost_ ? metaTreePtrT() : list.getParent().getParent();
    }
    // What leads from the feature to this list, or no list.
    metaTreePtrT listOnTheWay(metaTreePtrT feature) const;
    metaTreePtrT itemAbove(metaTreePtrT feature) const;

    void read(metaTreePtrT list);
    void enter(itemsC::iterator next, metaTreePtrT feature);
    void learn(itemS& item);
    // The item above the feature. One that has left its list is forgotten.
    void relearn(metaTreePtrT feature);
    m3dFeatGenC insert(const m3dFeatGenC& neighbour, bool before, metaTreePtrT node);

    std::size_t idOf(const mzComStringC& name) {
        return ids_.try_emplace(name.toStdWString(), ids_.size()).first->second;
    }
    mentionsS mentionsOf(const mzComStringC& name, metaTreePtrT list, tableC& table);

    // Reading a list takes about as long as eight searches.
    bool mayStillSearch() { return !isRead_ && ++searches_ <= 8; }
    m3dFeatGenC findOrBuild(const mzComStringC& name, metaTreePtrT list, auto&& find) {
        metaTreePtrT found = find();
        if (!found && expandHoldersOf(name, list)) found = find();
        return m3dFeatGenC(found);
    }
    metaTreePtrT findStored(const mzComStringC& name, metaTreePtrT list, bool copiesLast = false);
    metaTreePtrT findItemOf(metaTreePtrT list, const mzComStringC& name);
    // What the name means to the user, which may be an entry of a detail level, or would mean without one of the lists.
    metaTreePtrT resolve(const mzComStringC& name, metaTreePtrT user, metaTreePtrT without = {});
    std::vector<metaTreePtrT> usersOf(const m3dFeatGenC& feature);
    // Of the old and the new names.
    void forEachUser(const newNamesC& newNames, auto&& visit);
    bool rename(const newNamesC& newNames, bool mustBeFirst);

    // Whether its expansion holds names that consist of this and a number.
    bool canMake(const m3dFeatPatternC& pattern, const std::u16string& stem);
    // False when there are none in that list.
    bool expandHoldersOf(const mzComStringC& name, metaTreePtrT list);
    // A history is copied with its names. The copy comes first where a pattern stands before its base.
    void expandCopiesOfHistoriesWith(const mzComStringC& name, metaTreePtrT list);

    metaTreePtrT list_, outermost_;
    int searches_ = 0;
    bool isRead_ = false;

    std::unordered_map<std::u16string, std::size_t> ids_;
    // A bearer stands in every list in which its name is found, and a pattern without an expansion under its own and
    // its base's name. A user stands in the history in which it finds the name, or else in the outermost list.
    tableC bearers_, users_, unexpanded_;
    itemsC items_;
    std::unordered_map<metaTreePtrT, itemsC::iterator> itemsByFeature_;
    std::size_t lastNumber_ = 0;
    // How long the names in the last table are: a very long name has very many beginnings.
    std::set<uint32_t> lengths_;

    // While a renaming is tried, the tables tell what it would lead to.
    newNamesC newNames_;
    std::vector<metaTreePtrT> built_;
    std::unordered_map<std::u16string, int32_t> numbersTried_;
};
