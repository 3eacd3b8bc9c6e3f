// Features in the order of their construction: a part's ITEMS and PARTCONSTITEMS, and a feature's HISTORY. A name
// stands for the first feature that has it, depth first: an item, then what its history holds, then the next item.
#pragma once

#include "model/3d/features/feature.h"

#include <functional>

// The wanted name itself, or with the first number from 2 behind it that makes it free.
mzComStringC firstFreeName(const mzComStringC& wanted, auto&& isTaken) {
    mzComStringC name = wanted;
    for (int32_t n = 2; isTaken(name); ++n) name = wanted + mzComStringC::number(n);
    return name;
}

class m3dFeatureBaseCollectionC : public m3dGeomOpListT<metaObjListObjectCommonBaseTemplateC<m3dFeatGenC>> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;

    // The empty name finds nothing. A pattern that the search passes builds its expansion.
    m3dFeatGenC findByName(const mzComStringC& name) const;
    // The same search, but through the histories as they are stored: it changes nothing.
    m3dFeatGenC findStoredByName(const mzComStringC& name) const;
    // The first feature, in that order, that passes the test.
    m3dFeatGenC findStoredIf(const std::function<bool(m3dFeatGenC&)>& test) const;
    // Among the items only.
    m3dFeatGenC findByKey(const mzComStringC& tag) const { return m3dFeatGenC(findChild(tag)); }
    m3dFeatGenC getLast() const { return m3dFeatGenC(metaObjListContainerC::getLast()); }
    // In front of `before`, or else behind `after`, or else at the end. Unless it is copied, the feature's view must
    // not own its node.
    m3dFeatGenC insert(const m3dFeatGenC& feature, bool copy = false, metaTreePtrT before = {},
                       metaTreePtrT after = {}) {
        return m3dFeatGenC(insertNode(before, after, feature.getNode(), copy));
    }

    // Appends those of all items, and answers with the length of the list.
    int collectCylinders(m3dCylinderListC& cylinders) const;

    // Whatever led to the feature still does afterwards, in the lists around it and in the part's detail levels too.
    // False, with nothing changed, when a reference would lead elsewhere, and also for a new name that is empty, or
    // that another item of the feature's list or an earlier feature in it has.
    bool renameFeature(const mzComStringC& oldName, const mzComStringC& newName);
    // Every item gets it once, and what led to the item follows. False, with nothing changed, for an empty list, and
    // when a reference would lead elsewhere.
    bool appendSuffixToNames(const mzComStringC& suffix);
    // Those of mirror features too. Answers how many it has changed.
    int renameReferences(const mzComStringC& oldName, const mzComStringC& newName);

    // The items that are built on the named feature, each as often as it names it.
    m3dNameListC getReferencingNames(const mzComStringC& name) const;
    // What the named feature is built on; with `reduce`, without what those features are built on themselves.
    m3dNameListC getReferencedNamesOf(const mzComStringC& name, bool reduce) const;
};

class m3dPartItemsC : public m3dFeatureBaseCollectionC {
public:
    using m3dFeatureBaseCollectionC::m3dFeatureBaseCollectionC;
    static constexpr const char* classKey = "ITEMS";

    static bool isPartItemsNode(metaTreePtrT node) { return carriesKey(node, classKeyOf<m3dPartItemsC>()); }
};

class m3dPartConstructionItemsC : public m3dFeatureBaseCollectionC {
public:
    using m3dFeatureBaseCollectionC::m3dFeatureBaseCollectionC;
    static constexpr const char* classKey = "PARTCONSTITEMS";
};

class m3dFeatAlternateHistoryC : public m3dFeatureBaseCollectionC {
public:
    using m3dFeatureBaseCollectionC::m3dFeatureBaseCollectionC;
    static constexpr const char* classKey = "HISTORY";
};
