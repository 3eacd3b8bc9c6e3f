// Classes that are described by data: a definition names a class, its properties with their defaults, and its bases.
// Definitions are only read here, though asking for one of their lists creates it.
#pragma once

#include "model/core/lists.h"

class mRCBaseC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class mRCClassPropertyBaseC : public mRCBaseC {
public:
    using mRCBaseC::mRCBaseC;

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    void setName(const mzComStringC& name) { setString<"NAME">(name); }
};

// Of any kind; its tag tells which.
class mRCClassDefinitionPropertyC : public mRCClassPropertyBaseC {
public:
    using mRCClassPropertyBaseC::mRCClassPropertyBaseC;
};

using mRCClassDefinitionPropertyListC = metaObjListObjectCommonBaseTemplateC<mRCClassDefinitionPropertyC>;

class mRCClassDefinitionPropertiesC : public mRCClassDefinitionPropertyListC, public mRCBaseC {
public:
    using mRCClassDefinitionPropertyListC::mRCClassDefinitionPropertyListC;
    static constexpr const char* classKey = "RCDPL";
};

class mRCClassDefinitionArrayDataC : public mRCClassDefinitionPropertyListC {
public:
    using mRCClassDefinitionPropertyListC::mRCClassDefinitionPropertyListC;
    static constexpr const char* classKey = "RCDPAP";
};

template<class Kind>
class mRCClassDefinitionKindT : public mRCClassDefinitionPropertyC {
public:
    using mRCClassDefinitionPropertyC::mRCClassDefinitionPropertyC;

    static bool isKind(const metaObjectVirtualDataBaseC& record) { return record.hasKey<Kind>(); }
};

class mRCClassDefinitionDoublePropertyC : public mRCClassDefinitionKindT<mRCClassDefinitionDoublePropertyC> {
public:
    using mRCClassDefinitionKindT::mRCClassDefinitionKindT;
    static constexpr const char* classKey = "RCDPD";

    double getDefaultValue(bool* found = nullptr) const { return getNumber<"DEFVALUE">(found); }
};

class mRCClassDefinitionStringPropertyC : public mRCClassDefinitionKindT<mRCClassDefinitionStringPropertyC> {
public:
    using mRCClassDefinitionKindT::mRCClassDefinitionKindT;
    static constexpr const char* classKey = "RCDPS";

    mzComStringC getDefaultValue(bool* found = nullptr) const { return getString<"DEFVALUE">(found); }
};

class mRCClassDefinitionClassPropertyC : public mRCClassDefinitionKindT<mRCClassDefinitionClassPropertyC> {
public:
    using mRCClassDefinitionKindT::mRCClassDefinitionKindT;
    static constexpr const char* classKey = "RCDPCLASS";

    mzComStringC getClassName(bool* found = nullptr) const { return getString<"CLNM">(found); }
};

class mRCClassDefinitionArrayPropertyC : public mRCClassDefinitionKindT<mRCClassDefinitionArrayPropertyC> {
public:
    using mRCClassDefinitionKindT::mRCClassDefinitionKindT;
    static constexpr const char* classKey = "RCDPA";

    // The tag of the elements' kind, and their class when they are instances.
    mzComStringC getType(bool* found = nullptr) const { return getString<"TYPE">(found); }
    mzComStringC getSubType(bool* found = nullptr) const { return getString<"SUBTYPE">(found); }
    mRCClassDefinitionArrayDataC getArrayData() { return child<mRCClassDefinitionArrayDataC>(); }
};

// Any value but 0 leaves the base out of new instances.
class mRCItemModifierC : public mRCBaseC, public metaObjIntC {
public:
    using mRCBaseC::mRCBaseC;
    static constexpr const char* classKey = "RCIM";
};

class mRCBaseClassDefinitionEntryC : public mRCBaseC {
public:
    using mRCBaseC::mRCBaseC;
    static constexpr const char* classKey = "RCBE";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    mRCItemModifierC getItemModifier() { return child<mRCItemModifierC>(); }
};

class mRCBaseClassDefinitionEntriesC : public metaObjKeyContainerTemplateC<mRCBaseClassDefinitionEntryC>,
                                       public mRCBaseC {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "RCBL";
};

class mRCClassDefinitionC;
// Any node with definitions among its children.
using mRCClassLibraryC = metaObjKeyContainerTemplateC<mRCClassDefinitionC>;

class mRCClassDefinitionC : public mRCBaseC {
public:
    using mRCBaseC::mRCBaseC;
    static constexpr const char* classKey = "RCCDEF";

    bool isDefinition() const { return isDefinition(getNode()); }
    static bool isDefinition(metaTreePtrT node) { return carriesKey(node, classKeyOf<mRCClassDefinitionC>()); }

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    mRCClassDefinitionPropertiesC getProperties() { return child<mRCClassDefinitionPropertiesC>(); }
    mRCBaseClassDefinitionEntriesC getBaseClasses() { return child<mRCBaseClassDefinitionEntriesC>(); }

    // The first of that name, or an unbound one.
    static mRCClassDefinitionC findDefinition(const mRCClassLibraryC& library, const mzComStringC& name);
    // Directly or not. A base that the library does not hold counts for nothing.
    static bool isDerivedFrom(const mRCClassLibraryC& library, const mzComStringC& baseName,
                              const mRCClassDefinitionC& definition);
};
