// Instances of the classes that are described by data. An instance needs no definition to be read: it holds the name
// of its class, its properties with name and kind, and a whole instance for each base and each member.
#pragma once

#include "model/core/classes/classDefinition.h"

// Of any kind; its tag tells which.
class mRCClassInstancePropertyC : public mRCClassPropertyBaseC {
public:
    using mRCClassPropertyBaseC::mRCClassPropertyBaseC;
};

class mRCClassInstancePropertyListBaseC : public metaObjListObjectCommonBaseTemplateC<mRCClassInstancePropertyC>,
                                          public mRCBaseC {
public:
    using metaObjListObjectCommonBaseTemplateC::metaObjListObjectCommonBaseTemplateC;
};

class mRCClassInstancePropertiesC : public mRCClassInstancePropertyListBaseC {
public:
    using mRCClassInstancePropertyListBaseC::mRCClassInstancePropertyListBaseC;
    static constexpr const char* classKey = "RCIPL";

    // The first of that name, else a new one with the key, unless that is empty.
    mRCClassInstancePropertyC findOrAdd(const mzComStringC& name, const mzComStringC& key);
};

class mRCClassInstanceArrayDataC : public mRCClassInstancePropertyListBaseC {
public:
    using mRCClassInstancePropertyListBaseC::mRCClassInstancePropertyListBaseC;
    static constexpr const char* classKey = "RCIPAP";
};

class mRCClassInstanceC;

class mRCClassInstanceBaseClassesC : public metaObjKeyContainerTemplateC<mRCClassInstanceC>, public mRCBaseC {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "RCCIBC";
};

class mRCClassInstanceC : public mRCBaseC {
public:
    using mRCBaseC::mRCBaseC;
    static constexpr const char* classKey = "RCCINS";

    static mRCClassInstanceC create(bool owner = true) { return createNew<mRCClassInstanceC>(owner); }
    bool isInstance() const { return isInstance(getNode()); }
    static bool isInstance(metaTreePtrT node) { return carriesKey(node, classKeyOf<mRCClassInstanceC>()); }

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    void setName(const mzComStringC& name) { setString<"NAME">(name); }
    mRCClassInstancePropertiesC getProperties() { return child<mRCClassInstancePropertiesC>(); }
    bool hasBaseClasses() const { return hasChild<mRCClassInstanceBaseClassesC>(); }
    mRCClassInstanceBaseClassesC getBaseClasses() { return child<mRCClassInstanceBaseClassesC>(); }
    void setBaseClasses(const mRCClassInstanceBaseClassesC& bases) { getBaseClasses().copyFrom(bases.getNode()); }

    // Look-ups go through the instance and then its bases, depth first, and create the lists that they miss. The bases
    // of the stop class are left out, and without `includeStop` so is the class. A part without a name is of the class
    // "", and so stops the short forms.

    mRCClassInstanceC findBaseClassInstance(const mzComStringC& className);
    // Appends those whose name is not yet in the array.
    void collectProperties(metaBlockArrayT<mRCClassInstancePropertyC>& out, const mzComStringC& stopClass = {},
                           bool includeStop = true);
    mRCClassInstancePropertyC findProperty(const mzComStringC& name, bool matchCase = true) {
        return findProperty(name, {}, true, matchCase);
    }
    mRCClassInstancePropertyC findProperty(const mzComStringC& name, const mzComStringC& stopClass, bool includeStop,
                                           bool matchCase);

    // Instantiation appends the defaults. A base or member is left out when the library does not hold its class, or
    // when that class would contain itself.

    // False, with `out` untouched, for an unknown class; else `out` owns the new instance.
    static bool createInstance(const mRCClassLibraryC& library, const mzComStringC& className, mRCClassInstanceC& out);
    static void initFromDefinition(mRCClassInstanceC& instance, const mRCClassDefinitionC& definition,
                                   const mRCClassLibraryC& library);
    static void fillProperties(mRCClassInstancePropertyListBaseC& properties,
                               const mRCClassDefinitionPropertyListC& definitions, const mRCClassLibraryC& library);
};

class mRCClassInstanceDoublePropertyC : public mRCClassInstancePropertyC {
public:
    using mRCClassInstancePropertyC::mRCClassInstancePropertyC;
    static constexpr const char* classKey = "RCIPD";

    double getValue(bool* found = nullptr) const { return getNumber<"VALUE">(found); }
    void setValue(double value) { setNumber<"VALUE">(value); }
};

class mRCClassInstanceStringPropertyC : public mRCClassInstancePropertyC {
public:
    using mRCClassInstancePropertyC::mRCClassInstancePropertyC;
    static constexpr const char* classKey = "RCIPS";

    mzComStringC getValue(bool* found = nullptr) const { return getString<"VALUE">(found); }
    void setValue(const mzComStringC& value) { setString<"VALUE">(value); }
};

class mRCClassInstanceClassPropertyC : public mRCClassInstancePropertyC {
public:
    using mRCClassInstancePropertyC::mRCClassInstancePropertyC;
    static constexpr const char* classKey = "RCIPCLASS";

    mRCClassInstanceC getInstance() { return child<mRCClassInstanceC>(); }
    void setInstance(const mRCClassInstanceC& instance) { getInstance().copyFrom(instance.getNode()); }
};

class mRCClassInstanceArrayPropertyC : public mRCClassInstancePropertyC {
public:
    using mRCClassInstancePropertyC::mRCClassInstancePropertyC;
    static constexpr const char* classKey = "RCIPA";

    // The tag of the elements' kind, and their class when they are instances.
    void setType(const mzComStringC& tag) { setString<"TYPE">(tag); }
    void setSubType(const mzComStringC& className) { setString<"SUBTYPE">(className); }
    mRCClassInstanceArrayDataC getArrayData() { return child<mRCClassInstanceArrayDataC>(); }
};
