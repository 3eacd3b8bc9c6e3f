// Named values that any object may carry: in a list of its own, and in one list for each language.
// owner(EXTATTRLIST(EXTATTRSTR(NAME VALUE) ...) EXTLANGATTR(PAIR(ATTRLANGIDENT EXTATTRLIST) ...))
#pragma once

#include "model/core/dictionary.h"

class mExtAttrBaseC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    void setName(const mzComStringC& name) { setString<"NAME">(name); }
    virtual mzComStringC getValueText() const;
};

// What the two kinds that hold a text share.
class mExtAttrTextC : public mExtAttrBaseC {
public:
    using mExtAttrBaseC::mExtAttrBaseC;

    mzComStringC getValue(bool* found = nullptr) const { return getString<"VALUE">(found); }
    void setValue(const mzComStringC& value) { setString<"VALUE">(value); }
    mzComStringC getValueText() const override { return getValue(); }
};

class mExtAttrStrC : public mExtAttrTextC {
public:
    using mExtAttrTextC::mExtAttrTextC;
    static constexpr const char* classKey = "EXTATTRSTR";
};

// An imported variable.
class mExtAttrVarC : public mExtAttrTextC {
public:
    using mExtAttrTextC::mExtAttrTextC;
    static constexpr const char* classKey = "EXTATTRVAR";
};

class mExtAttrValC : public mExtAttrBaseC {
public:
    using mExtAttrBaseC::mExtAttrBaseC;
    static constexpr const char* classKey = "EXTATTRVAL";

    double getValue(bool* found = nullptr) const { return getNumber<"VALUE">(found); }
    mzComStringC getValueText() const override { return mzComStringC::number(getValue(), 'g', 14); }
};

class mExtAttrListC : public metaObjListObjectCommonBaseTemplateC<mExtAttrBaseC> {
public:
    using metaObjListObjectCommonBaseTemplateC::metaObjListObjectCommonBaseTemplateC;
    static constexpr const char* classKey = "EXTATTRLIST";
};

class mExtAttrLanguageIdentC : public metaObjStrC {
public:
    using metaObjStrC::metaObjStrC;
    static constexpr const char* classKey = "ATTRLANGIDENT";
};

class mExtAttrLanguageListC : public metaObjDictTemplateC<mExtAttrLanguageIdentC, mExtAttrListC> {
public:
    using metaObjDictTemplateC::metaObjDictTemplateC;
    static constexpr const char* classKey = "EXTLANGATTR";
};

// The first with the name, in any letter case.
mExtAttrBaseC findExtAttr(const mExtAttrListC& list, const mzComStringC& name);

inline mExtAttrListC getExtAttrList(metaObjectVirtualDataBaseC& owner) { return owner.child<mExtAttrListC>(); }
inline mExtAttrLanguageListC getExtAttrLanguageList(metaObjectVirtualDataBaseC& owner) {
    return owner.child<mExtAttrLanguageListC>();
}

// With `useDefault`, what the language lacks is taken from the language "default", or else from the owner's own list.
mExtAttrListC getExtAttrListForLanguage(metaObjectVirtualDataBaseC& owner, const mzComStringC& language,
                                        bool useDefault);
mExtAttrBaseC getExtAttrForLanguage(metaObjectVirtualDataBaseC& owner, const mzComStringC& language,
                                    const mzComStringC& name, bool useDefault);

// A variable text is a head and then groups "{name=value}". The head ends behind its first `},` or `",` with a count of
// three digits and that many characters. The start lies within the text, whatever the count says.
int32_t findVarSectionStart(const mzComStringC& text);
// Adds the variables whose names the list lacks, and answers 0. "\}" does not end a value, and stays in it as it is.
int32_t importVarAttributes(const mzComStringC& text, const mExtAttrListC& list);
// What the head holds as "{M=...}".
mzComStringC getHeadMField(const mzComStringC& text);
