// The bases that all documents share, be they drawings, parts, assemblies or meshes: the document itself, its record
// of attributes and its record of preferences. Each kind of document gives them their tags.
#pragma once

#include "model/core/geometry/units.h"
#include "model/docmeta/representations.h"

#include <optional>

class mDocumentC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    mzComStringC getShortName(bool* found = nullptr) const { return getString<"SHORTNAME">(found); }
    // Made of the short name, or else of the content (identifiers.h). A negative length stands for 16.
    mzComStringC getShortIdentifier(int32_t maxLength) const;
    // The name if it fits, as any does with -1; or else the short identifier.
    mzComStringC getIdentifierName(int32_t maxLength) const;

    bool hasGeomRepresentations() const { return hasChild<mGeomRepresentationsC>(); }
    mGeomRepresentationsC getGeomRepresentations() { return child<mGeomRepresentationsC>(); }
};

class mDocumentNamePrefixC : public metaObjListStrContainerC {
public:
    using metaObjListStrContainerC::metaObjListStrContainerC;
    static constexpr const char* classKey = "DOCNAMEPRE";
};

class mDocumentAttrC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    mDocumentNamePrefixC getDocumentNamePrefix() { return child<mDocumentNamePrefixC>(); }
};

class mDocumentPrefsC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    // As it is stored; `unitOrOne` tells what that counts as.
    double getUnitBase(bool* found = nullptr) const { return getNumber<"UNITBASE">(found); }
    // Unlike other fields it replaces a value of another kind: the geometry has been scaled to this unit.
    void setUnitBase(double unitBase) {
        findChild(keyText<"UNITBASE">()).deleteChildren();
        setNumber<"UNITBASE">(unitBase);
    }
    // What the lengths are multiplied by in that unit. Nothing when it is none, or too far from this one for a double.
    std::optional<double> factorTo(double unitBase) const {
        if (!isUnit(unitBase)) return std::nullopt;
        const double factor = unitOrOne(getUnitBase()) / unitBase;
        return isUnit(factor) ? std::optional(factor) : std::nullopt;
    }
};

// Gives a document of any kind the unit, and has `scaleLengths(factor)` keep its geometry's size. Answers with the
// factor; with 1 when nothing has changed.
double convertToUnit(auto&& document, double unitBase, auto&& scaleLengths) {
    // Before the preferences are asked for, which creates them.
    if (!isUnit(unitBase)) return 1;
    auto preferences = document.getPreferences();
    const double factor = preferences.factorTo(unitBase).value_or(1);
    if (factor == 1) return 1;
    scaleLengths(factor);
    preferences.setUnitBase(unitBase);
    return factor;
}

// For a document whose `scale` reaches all that follows its unit.
void convertToUnit(auto& document, double unitBase) {
    convertToUnit(document, unitBase, [&](double factor) { document.scale(factor); });
}
