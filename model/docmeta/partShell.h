// The shell of a CAD part: the documents it consists of, the files that each uses and wants, and its variables.
// DOCUMENT(CADIDENT DEFAULTNB MEMBERS(DOCUMENT ...) USEDFILES WANTFILES CURVARSET(VAR ...) VARIANT ...)
#pragma once

#include "model/core/lists.h"

class pShellBaseC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    mzComStringC getName(bool* found = nullptr) const { return getString<"VARNAME">(found); }
    void setName(const mzComStringC& name) { setString<"VARNAME">(name); }
    mzComStringC getValue(bool* found = nullptr) const { return getString<"VARVALUE">(found); }
    void setValue(const mzComStringC& value) { setString<"VARVALUE">(value); }
    // With a decimal point or a decimal comma.
    double getValueAsDouble() const { return getValue().replace(",", ".").toDouble(); }
};

// Whether a variable is a description or a value follows from the set that holds it.
class pShellVarBaseC : public pShellBaseC {
public:
    using pShellBaseC::pShellBaseC;
    static constexpr const char* classKey = "VAR";
};

class pShellVarDescC : public pShellVarBaseC {
public:
    using pShellVarBaseC::pShellVarBaseC;
};

class pShellVarValueC : public pShellVarBaseC {
public:
    using pShellVarBaseC::pShellVarBaseC;
};

template<class Variable>
class pShellVarSetT : public metaObjKeyContainerTemplateC<Variable> {
public:
    using metaObjKeyContainerTemplateC<Variable>::metaObjKeyContainerTemplateC;

    // The first with the name, in any letter case.
    Variable find(const mzComStringC& name) const {
        return this->template findChildByKeyIf<Variable>(
            [&](const Variable& each) { return each.getName().compare(name, ignoreCase) == 0; });
    }
    // It is for the caller to name a new one.
    Variable findOrAdd(const mzComStringC& name) {
        const Variable found = find(name);
        return found.isValid() ? found : this->add();
    }
};

using pShellVarDescSetC = pShellVarSetT<pShellVarDescC>;
using pShellVarValueSetBaseC = pShellVarSetT<pShellVarValueC>;

class pShellCurVarSetC : public pShellVarValueSetBaseC {
public:
    using pShellVarSetT::pShellVarSetT;
    static constexpr const char* classKey = "CURVARSET";
};

class pShellVariantC : public pShellBaseC {
public:
    using pShellBaseC::pShellBaseC;
    static constexpr const char* classKey = "VARIANT";

    static pShellVariantC createNew(bool owner = true) { return metaObjectC::createNew<pShellVariantC>(owner); }
    static bool isValid(metaTreePtrT node) { return carriesKey(node, classKeyOf<pShellVariantC>()); }
    bool isValid() const { return isValid(getNode()); }
};

class pShellDocUsedFilesC : public metaObjListStrContainerC {
public:
    using metaObjListStrContainerC::metaObjListStrContainerC;
    static constexpr const char* classKey = "USEDFILES";
};

class pShellDocWantFilesC : public metaObjListStrContainerC {
public:
    using metaObjListStrContainerC::metaObjListStrContainerC;
    static constexpr const char* classKey = "WANTFILES";
};

class pShellDocBaseC;
class pShellMemberSetC;

class pShellDocBaseRootC : public pShellBaseC {
public:
    using pShellBaseC::pShellBaseC;

    mzComStringC getCadIdent(bool* found = nullptr) const { return getString<"CADIDENT">(found); }
    mzComStringC getDefaultNb(bool* found = nullptr) const { return getString<"DEFAULTNB">(found); }
    pShellMemberSetC getMembers();
    pShellDocUsedFilesC getUsedFiles() { return child<pShellDocUsedFilesC>(); }
    pShellDocWantFilesC getWantFiles() { return child<pShellDocWantFilesC>(); }
    pShellCurVarSetC getCurVarSet() { return child<pShellCurVarSetC>(); }

    // This one, or the first among its members at any depth; a document goes before its members.
    pShellDocBaseC findDocument(const mzComStringC& cadIdent) const;
    // The used or else wanted file as it is stored, but with forward slashes. Letter case and slashes do not count.
    mzComStringC findFile(const mzComStringC& fileName);
    // With the current value, or nothing, in place of each "$name.", also of those that a value brings in.
    mzComStringC resolveDefaultNb();
    // One that has this name and this value already is the answer, or with `replace` gives way to a new last one.
    pShellVariantC addVariant(const mzComStringC& name, const mzComStringC& value, bool replace);
};

class pShellDocBaseC : public pShellDocBaseRootC {
public:
    using pShellDocBaseRootC::pShellDocBaseRootC;
    static constexpr const char* classKey = "DOCUMENT";
};

class pShellMemberSetC : public metaObjKeyContainerTemplateC<pShellDocBaseC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "MEMBERS";
};
