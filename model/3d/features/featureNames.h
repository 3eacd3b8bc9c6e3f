// Who bears a name in a feature list and who refers to it, for a call that rewrites many features and would otherwise
// search the list for each. It stays true for as long as the call edits the list through it, and ends with that call.
// An item is a child of the list; a feature may also lie in an item's history.
#pragma once

#include "model/3d/features/pattern.h"

#include <map>
#include <set>
#include <unordered_map>

// All that the feature itself names, as it is stored: more than `getReferencedNames` tells, and without its search for
// a pattern's base.
m3dNameListC namesUsedBy(m3dFeatGenC& feature);

class m3dFeatureNamesC {
public:
    explicit m3dFeatureNamesC(const m3dFeatureBaseCollectionC& list);

    // Like `findByName`, but it builds expansions only for a name that nothing else bears.
    m3dFeatGenC find(const mzComStringC& name);
    // The first item of that name.
    m3dFeatGenC findItem(const mzComStringC& name) const;
    bool isItem(const m3dFeatGenC& feature) const { return items_.contains(feature.getNode()); }

    // Uses count in histories too, unless these hold a feature of that name themselves.
    bool isUsed(const mzComStringC& name, const m3dFeatGenC& except = {}) const;
    // The items that repeat this very feature, in their order: none when its name leads to another one.
    std::vector<m3dFeatPatternC> getPatternsOf(const m3dFeatGenC& feature) const;

    // Also by a reference that leads nowhere, which a new feature must not capture.
    bool isTaken(const mzComStringC& name) const { return !bearers_.of(name).empty() || isUsed(name); }
    // The name itself, or with a number behind it, from 2.
    mzComStringC makeFree(const mzComStringC& name);

    // The node becomes an item beside that one. Give it its name and its references first.
    m3dFeatGenC insertBefore(const m3dFeatGenC& item, metaTreePtrT node) { return insert(item, true, node); }
    m3dFeatGenC insertAfter(const m3dFeatGenC& item, metaTreePtrT node) { return insert(item, false, node); }
    // Deletes the item. Anything else is left alone.
    void remove(const m3dFeatGenC& item);
    // After a name or a reference in the item has been changed by hand.
    void update(const m3dFeatGenC& item);

    // All that leads to the feature names its successor from now on. Its patterns drop their expansions.
    void redirect(const m3dFeatGenC& feature, const mzComStringC& successor);
    // The mirror features that name it name these in its place.
    void replaceInMirrors(const m3dFeatGenC& feature, const m3dNameListC& successors);
    void dropExpansion(m3dFeatPatternC& pattern);
    // A detached pattern that repeats another base in the same way, under a free name.
    metaTreePtrT copyPattern(const m3dFeatPatternC& pattern, const mzComStringC& base);

private:
    struct mentionS {
        metaTreePtrT feature;
        metaTreePtrT item;
    };

    // By name, then by the rank of the item, then as they came.
    class mentionsC : public std::multimap<std::pair<std::u16string, std::size_t>, mentionS> {
    public:
        struct rangeS {
            const_iterator first, last;

            const_iterator begin() const { return first; }
            const_iterator end() const { return last; }
            bool empty() const { return first == last; }
        };

        rangeS of(const mzComStringC& name) const;
    };

    struct itemS {
        // Its position when the list was read. A later item shares that of its neighbour.
        std::size_t rank = 0;
        std::vector<mentionsC::iterator> names, references;
    };

    void read();
    void learn(metaTreePtrT item, std::size_t rank);
    void learn(m3dFeatGenC feature, metaTreePtrT item, std::multiset<std::u16string>& localNames);
    // Answers with its rank.
    std::size_t forget(metaTreePtrT item);
    m3dFeatGenC insert(const m3dFeatGenC& neighbour, bool before, metaTreePtrT node);
    m3dFeatGenC firstBearer(const mzComStringC& name) const;
    // What a pattern of that name repeats, like `findPatternBase`.
    m3dFeatGenC firstBase(const mzComStringC& name) const;
    std::vector<mentionS> usersOf(const m3dFeatGenC& feature) const;

    m3dFeatureBaseCollectionC list_;
    mentionsC bearers_, users_;
    std::unordered_map<metaTreePtrT, itemS> items_;
    std::unordered_map<std::u16string, int32_t> numbersTried_;
    bool lacksExpansions_ = false;
};
