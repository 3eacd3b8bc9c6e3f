// For each classification system, the classes that a document belongs to and the values of their variables, all as
// text. DOCCLASSIFYLIST(DOCCLASSIFYINFO(NAME DOCCLASSIFYIDLIST(DOCCLASSIFYIDINFO(CLASSID INSTID DOCCLASSPARENTLST
//     DOCCLASSIFYVARLIST(DOCCLASSIFYVARINFO(VARID VARNAME VALUE UNIT) ...)) ...)) ...)
#pragma once

#include "model/core/lists.h"

class mDocClassifyVarInfoC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
    static constexpr const char* classKey = "DOCCLASSIFYVARINFO";

    void setVarId(const mzComStringC& id) { setString<"VARID">(id); }
    void setVarName(const mzComStringC& name) { setString<"VARNAME">(name); }
    mzComStringC getValue(bool* found = nullptr) const { return getString<"VALUE">(found); }
    void setValue(const mzComStringC& value) { setString<"VALUE">(value); }
    void setUnit(const mzComStringC& unit) { setString<"UNIT">(unit); }
};

class mDocClassifyVarListC : public metaObjKeyContainerTemplateC<mDocClassifyVarInfoC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "DOCCLASSIFYVARLIST";
};

// The ids of a class's parent classes.
class mDocClassifyIdInfoParentListC : public metaObjListStrContainerC {
public:
    using metaObjListStrContainerC::metaObjListStrContainerC;
    static constexpr const char* classKey = "DOCCLASSPARENTLST";
};

// One class of the document.
class mDocClassifyIdInfoC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
    static constexpr const char* classKey = "DOCCLASSIFYIDINFO";

    mzComStringC getClassId(bool* found = nullptr) const { return getString<"CLASSID">(found); }
    void setClassId(const mzComStringC& id) { setString<"CLASSID">(id); }
    mzComStringC getInstId(bool* found = nullptr) const { return getString<"INSTID">(found); }
    void setInstId(const mzComStringC& id) { setString<"INSTID">(id); }
    mDocClassifyIdInfoParentListC getParentList() { return child<mDocClassifyIdInfoParentListC>(); }
    mDocClassifyVarListC getVarList() { return child<mDocClassifyVarListC>(); }

    // Its own class or one of the parents.
    bool isOfClass(const mzComStringC& classId);

    // The first variable whose field with that tag holds the text.
    mDocClassifyVarInfoC getVar(const mzComStringC& field, const mzComStringC& text);
    mDocClassifyVarInfoC getVarByName(const mzComStringC& name) { return getVar("VARNAME", name); }
    // The fallback stands for a missing variable, not for a missing value.
    mzComStringC getVarValue(const mzComStringC& field, const mzComStringC& text, const mzComStringC& fallback);
    mzComStringC getVarValueByName(const mzComStringC& name, const mzComStringC& fallback) {
        return getVarValue("VARNAME", name, fallback);
    }
    mzComStringC getVarValueById(const mzComStringC& id, const mzComStringC& fallback) {
        return getVarValue("VARID", id, fallback);
    }
};

class mDocClassifyIdListC : public metaObjKeyContainerTemplateC<mDocClassifyIdInfoC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "DOCCLASSIFYIDLIST";

    int32_t count() const { return getCount(); }
};

// One classification system.
class mDocClassifyInfoC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
    static constexpr const char* classKey = "DOCCLASSIFYINFO";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    void setName(const mzComStringC& name) { setString<"NAME">(name); }
    mDocClassifyIdListC getIdList() { return child<mDocClassifyIdListC>(); }

    metaBlockArrayT<mDocClassifyIdInfoC> getIdInfosOfClass(const mzComStringC& classId);
    mDocClassifyIdInfoC getIdInfoOfClass(const mzComStringC& classId, int32_t index);

    // Of these, the ones with a variable that `getVar` finds.
    metaBlockArrayT<mDocClassifyIdInfoC> getIdInfosWithVar(const mzComStringC& classId, const mzComStringC& field,
                                                           const mzComStringC& text);
    mDocClassifyIdInfoC findIdInfoWithVar(const mzComStringC& classId, const mzComStringC& field,
                                          const mzComStringC& text);
    // A missing variable counts as one with the empty value.
    mDocClassifyIdInfoC findIdInfoWithVarValue(const mzComStringC& classId, const mzComStringC& field,
                                               const mzComStringC& text, const mzComStringC& value);
};

class mDocClassifyListC : public metaObjKeyContainerTemplateC<mDocClassifyInfoC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "DOCCLASSIFYLIST";

    int32_t count() const { return getCount(); }
    mDocClassifyInfoC findByName(const mzComStringC& name) const {
        return findChildByKeyWith<mDocClassifyInfoC, "NAME">(name);
    }
};

// Any object can keep such a list as the text "CLASSIFICATIONINFO"; a text that holds none stands for an empty one.
// `getClassifyList` puts the list beside the text, and the setters keep the two in step from then on. A change made in
// that list reaches the text only through `setClassifyList`.

inline mzComStringC getClassificationInfo(const metaObjectVirtualDataBaseC& owner, bool* found = nullptr) {
    return owner.getString<"CLASSIFICATIONINFO">(found);
}
void setClassificationInfo(metaObjectVirtualDataBaseC& owner, const mzComStringC& text);
mDocClassifyListC getClassifyList(metaObjectVirtualDataBaseC& owner);
void setClassifyList(metaObjectVirtualDataBaseC& owner, const mDocClassifyListC& list);
