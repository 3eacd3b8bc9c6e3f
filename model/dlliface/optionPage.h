// A page of settings that an interface module offers. Identifiers match in any letter case, and the first one counts.
// OPTPAGE(MODULE ID DESC PRIORITY OPTGROUPS(OPTGROUP(ID) ...) OPTTYPES(OPTTYPE ...) OPTITEMS(OPTITEM ...) SHOWINAPP)
#pragma once

#include "model/core/lists.h"
#include "model/dlliface/optionItem.h"

class mDllIfaceOptGroupC : public mDllIfaceIdentifiedC {
public:
    using mDllIfaceIdentifiedC::mDllIfaceIdentifiedC;
    static constexpr const char* classKey = "OPTGROUP";
};

template<class Element>
class mDllIfaceOptListT : public metaObjKeyContainerTemplateC<Element> {
public:
    using metaObjKeyContainerTemplateC<Element>::metaObjKeyContainerTemplateC;

    Element find(const mzComStringC& id) const {
        return this->template findChildByKeyIf<Element>([&](const Element& each) { return each.goesBy(id); });
    }
    // Without `lookUp` there is a new one in any case.
    Element getOrCreate(const mzComStringC& id, bool lookUp = true) {
        Element element = lookUp ? find(id) : Element();
        if (element.isValid()) return element;
        element = this->add();
        element.setId(id);
        return element;
    }
    bool remove(const mzComStringC& id) { return find(id).unlink(); }
};

class mDllIfaceOptGroupListC : public mDllIfaceOptListT<mDllIfaceOptGroupC> {
public:
    using mDllIfaceOptListT::mDllIfaceOptListT;
    static constexpr const char* classKey = "OPTGROUPS";
};

class mDllIfaceOptItemListC : public mDllIfaceOptListT<mDllIfaceOptItemC> {
public:
    using mDllIfaceOptListT::mDllIfaceOptListT;
    static constexpr const char* classKey = "OPTITEMS";
};

class mDllIfaceOptTypeListC : public mDllIfaceOptListT<mDllIfaceOptTypeC> {
public:
    using mDllIfaceOptListT::mDllIfaceOptListT;
    static constexpr const char* classKey = "OPTTYPES";
};

using mDllIfaceListStrContainerC = metaObjListStrContainerC;

// The names of the applications that show the page.
class mDllIfaceOptShowInAppC : public mDllIfaceListStrContainerC {
public:
    using metaObjListStrContainerC::metaObjListStrContainerC;
    static constexpr const char* classKey = "SHOWINAPP";
};

// Names an option that another depends on.
class mDllIfaceOptDepInfoC : public mDllIfaceIdentifiedC {
public:
    using mDllIfaceIdentifiedC::mDllIfaceIdentifiedC;
    static constexpr const char* classKey = "DEP";
};

// Here alone the letter case of an identifier counts.
class mDllIfaceOptDepInfoListC : public metaObjListObjectCommonBaseTemplateC<mDllIfaceOptDepInfoC> {
public:
    using metaObjListObjectCommonBaseTemplateC::metaObjListObjectCommonBaseTemplateC;

    mDllIfaceOptDepInfoC findDepInfo(const mzComStringC& id) const {
        return findChildWith<mDllIfaceOptDepInfoC, "ID">(id);
    }
    bool hasDepInfo(const mzComStringC& id) const { return findDepInfo(id).isValid(); }
    mDllIfaceOptDepInfoC getOrCreateDepInfo(const mzComStringC& id);
};

// Whatever reads one of a page's lists creates it, also in a page that is only the source of a merge.
class mDllIfaceOptionPageC : public mDllIfaceIdentifiedC {
public:
    using mDllIfaceIdentifiedC::mDllIfaceIdentifiedC;
    static constexpr const char* classKey = "OPTPAGE";

    void setModule(const mzComStringC& name) { setString<"MODULE">(name); }
    void setDescription(const mzComStringC& caption) { setString<"DESC">(caption); }
    void setPriority(int32_t priority) { setInt<"PRIORITY">(priority); }
    mDllIfaceOptShowInAppC getShowInApp() { return child<mDllIfaceOptShowInAppC>(); }

    mDllIfaceOptGroupListC getOptGroups() { return child<mDllIfaceOptGroupListC>(); }
    mDllIfaceOptGroupC findOptGroup(const mzComStringC& id) { return getOptGroups().find(id); }
    bool hasOptGroup(const mzComStringC& id) { return findOptGroup(id).isValid(); }
    mDllIfaceOptGroupC getOrCreateOptGroup(const mzComStringC& id, bool lookUp = true) {
        return getOptGroups().getOrCreate(id, lookUp);
    }
    bool removeOptGroup(const mzComStringC& id) { return getOptGroups().remove(id); }

    mDllIfaceOptTypeListC getOptTypes() { return child<mDllIfaceOptTypeListC>(); }
    mDllIfaceOptTypeC findOptType(const mzComStringC& id) { return getOptTypes().find(id); }
    bool hasOptType(const mzComStringC& id) { return findOptType(id).isValid(); }
    mDllIfaceOptTypeC getOrCreateOptType(const mzComStringC& id) { return getOptTypes().getOrCreate(id); }
    bool removeOptType(const mzComStringC& id) { return getOptTypes().remove(id); }

    mDllIfaceOptItemListC getOptItems() { return child<mDllIfaceOptItemListC>(); }
    mDllIfaceOptItemC findOptItem(const mzComStringC& id) { return getOptItems().find(id); }
    bool hasOptItem(const mzComStringC& id) { return findOptItem(id).isValid(); }
    mDllIfaceOptItemC getOrCreateOptItem(const mzComStringC& id, bool lookUp = true) {
        return getOptItems().getOrCreate(id, lookUp);
    }
    bool removeOptItem(const mzComStringC& id) { return getOptItems().remove(id); }
    // Also through a type of the page, but only through one.
    bool isStringOptItem(const mzComStringC& id);

    // Listings of the items, in which letter case counts. The first two name each text once.
    metaBlockArrayT<mzComStringC> getGroupNames();
    metaBlockArrayT<mzComStringC> getOptItemIds();
    metaBlockArrayT<mzComStringC> getOptItemIdsOfGroup(const mzComStringC& group);
    metaBlockArrayT<mDllIfaceOptItemC> getOptItemsOfGroup(const mzComStringC& group);

    // Gains the groups, types and items that only the source has, and keeps its own (but see `dropValueUnlike`).
    void mergeFrom(const mDllIfaceOptionPageC& source);
    // The same on a copy, which the answer owns.
    mDllIfaceOptionPageC merged(const mDllIfaceOptionPageC& other) const;
    // For the items that both pages have, with the same type.
    void takeValuesFrom(const mDllIfaceOptionPageC& source);
    void assign(const mDllIfaceOptionPageC& other) { copyFrom(other.getNode(), true); }
};
