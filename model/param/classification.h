// How models are classified. A classification is a system of classes, its entries; an entry defines variables, its
// values. An entry instance puts a model instance into a class, and its value instances fill the variables.
#pragma once

#include "model/param/entity.h"

// The top of the system: it lists its entries by their positions in the document, and each entry
// refers back to it.
class m3dParamClassificationC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PCLASS";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }

    auto getEntryReferences() { return references<m3dParamClassificationEntryC>(); }
    int32_t getEntryCount() { return count<m3dParamClassificationEntryC>(); }
    // The index counts within this classification's list, not within the document. If the list
    // holds the positions 7 and 3, index 0 gives the document's entry 7.
    template<class E = m3dParamClassificationEntryC>
    E getEntryAt(int32_t index) {
        return at<E>(index);
    }
    // Expects the entry's position in the document's container, not an index in this list.
    int addEntryReference(int32_t position) { return addReference<m3dParamClassificationEntryC>(position); }
    // Looks only among the entries listed here, so the same class identifier may occur in another
    // classification without being mixed up with this one.
    template<class E = m3dParamClassificationEntryC>
    E findEntry(const mzComStringC& classId) {
        return findListedWith<E, "CLASSID">(classId);
    }
};

// The middle of the system: it refers up to its classification, and lists both the variables it
// defines and the instances that put model instances into this class.
class m3dParamClassificationEntryC : public m3dParamDefinitionT<m3dParamClassificationEntryInstanceC> {
public:
    using m3dParamDefinitionT::m3dParamDefinitionT;
    static constexpr const char* classKey = "PCLASSENTRY";

    mzComStringC getClassId(bool* found = nullptr) const { return getString<"CLASSID">(found); }
    int32_t getClassificationRef(bool* found = nullptr) const { return reference<m3dParamClassificationC>(found); }
    m3dParamClassificationC getClassification() const { return referenced<m3dParamClassificationC>(); }
    // E chooses the view in which the caller gets the instance; the index counts within this
    // entry's own list.
    template<class E = m3dParamClassificationEntryInstanceC>
    E getInstanceAt(int32_t index) {
        return at<E>(index);
    }
    // The entry holds no reference to a model; the models are found by their listing this entry.
    template<class E = m3dParamModelC>
    metaBlockArrayT<E> getReferencingModels() const {
        return listedBy<E, m3dParamClassificationEntryC>();
    }

    auto getValueReferences() { return references<m3dParamClassificationValueC>(); }
    int32_t getValueCount() { return count<m3dParamClassificationValueC>(); }
    template<class E = m3dParamClassificationValueC>
    E getValueAt(int32_t index) {
        return at<E>(index);
    }
    int addValueReference(int32_t position) { return addReference<m3dParamClassificationValueC>(position); }
    // Value identifiers are looked up within this entry only, so two classes can each have a
    // variable with the same identifier.
    template<class E = m3dParamClassificationValueC>
    E findValue(const mzComStringC& valueId) {
        return findListedWith<E, "VALUEID">(valueId);
    }
};

// Describes a variable by identifier and name. What it amounts to for a certain part, and in which
// unit, stands in the value instances.
class m3dParamClassificationValueC : public m3dParamDefinitionT<m3dParamClassificationValueInstanceC> {
public:
    using m3dParamDefinitionT::m3dParamDefinitionT;
    static constexpr const char* classKey = "PCLASSVALUE";

    mzComStringC getValueId(bool* found = nullptr) const { return getString<"VALUEID">(found); }
    mzComStringC getValueName(bool* found = nullptr) const { return getString<"VALUENAME">(found); }
    int32_t getEntryRef(bool* found = nullptr) const { return reference<m3dParamClassificationEntryC>(found); }
    m3dParamClassificationEntryC getEntry() const { return referenced<m3dParamClassificationEntryC>(); }
    template<class E = m3dParamClassificationValueInstanceC>
    E getInstanceAt(int32_t index) {
        return at<E>(index);
    }
};

// Fills one variable: the text and its unit are its own, while identifier and name are read from
// the definition at each call.
class m3dParamClassificationValueInstanceC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PCLASSVALUEI";

    // A text, as is the unit beside it; nothing here converts either of them.
    mzComStringC getValue(bool* found = nullptr) const { return getString<"VALUE">(found); }
    mzComStringC getUnit(bool* found = nullptr) const { return getString<"UNIT">(found); }
    int32_t getValueRef(bool* found = nullptr) const { return reference<m3dParamClassificationValueC>(found); }
    // The definition of the variable, not to be confused with getValue, which gives the text
    // stored in this instance.
    m3dParamClassificationValueC getClassificationValue() const { return referenced<m3dParamClassificationValueC>(); }
    mzComStringC getValueId() const { return getClassificationValue().getValueId(); }
    mzComStringC getValueName() const { return getClassificationValue().getValueName(); }
    // Finds the entry instances that list this value, since it holds no reference to them.
    template<class E = m3dParamClassificationEntryInstanceC>
    metaBlockArrayT<E> getReferencingEntryInstances() const {
        return listedBy<E, m3dParamClassificationValueInstanceC>();
    }
};

// Ties a class to its filled variables: one reference leads to the entry, a list leads to the
// value instances. The model instances it applies to are found by their listing it.
class m3dParamClassificationEntryInstanceC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PCLASSENTRYI";

    mzComStringC getInstanceId(bool* found = nullptr) const { return getString<"INSTANCEID">(found); }
    int32_t getEntryRef(bool* found = nullptr) const { return reference<m3dParamClassificationEntryC>(found); }
    m3dParamClassificationEntryC getEntry() const { return referenced<m3dParamClassificationEntryC>(); }
    template<class E = m3dParamModelInstanceC>
    metaBlockArrayT<E> getReferencingModelInstances() const {
        return listedBy<E, m3dParamClassificationEntryInstanceC>();
    }

    auto getValueInstanceReferences() { return references<m3dParamClassificationValueInstanceC>(); }
    int32_t getValueInstanceCount() { return count<m3dParamClassificationValueInstanceC>(); }
    m3dParamClassificationValueInstanceC getValueInstanceAt(int32_t index) {
        return at<m3dParamClassificationValueInstanceC>(index);
    }
    // Expects the position of the value instance in the document's container, where it has to be
    // for the reference to lead to it.
    int addValueInstanceReference(int32_t position) {
        return addReference<m3dParamClassificationValueInstanceC>(position);
    }
    // The identifier searched for belongs to the definition of each value and not to the value
    // instance, so a comparison of the instance's own fields, as in findValue, would not do.
    m3dParamClassificationValueInstanceC findValueInstance(const mzComStringC& valueId);
};
