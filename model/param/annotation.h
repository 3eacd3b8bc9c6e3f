// Annotations, their instances, and the runtime classes that give them their properties.
// PANNO(TYPE PRCCREF PANNOIREFS), PANNOI(PANNOREF PLOCATIONREF PFEATUREVECTORREF). A runtime class holds PNAME and
// PRCCPREFS, a property PNAME, PTYPE, PVALUE and PEXPR; neither has a tag of its own.
#pragma once

#include "model/core/classes/classInstance.h"
#include "model/param/placed.h"

class m3dParamRuntimeClassPropertyC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;

    mzComStringC getName(bool* found = nullptr) const { return getString<"PNAME">(found); }
    // "S" for a text; anything else is a number.
    mzComStringC getType(bool* found = nullptr) const { return getString<"PTYPE">(found); }
    mzComStringC getValue(bool* found = nullptr) const { return getString<"PVALUE">(found); }
    mzComStringC getExpression(bool* found = nullptr) const { return getString<"PEXPR">(found); }
};

class m3dParamRuntimeClassC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;

    mzComStringC getName(bool* found = nullptr) const { return getString<"PNAME">(found); }

    auto getPropertyReferences() { return references<m3dParamRuntimeClassPropertyC>(); }
    int32_t getPropertyCount() { return count<m3dParamRuntimeClassPropertyC>(); }
    m3dParamRuntimeClassPropertyC getPropertyAt(int32_t index) { return at<m3dParamRuntimeClassPropertyC>(index); }
    int addPropertyReference(int32_t position) { return addReference<m3dParamRuntimeClassPropertyC>(position); }
};

class m3dParamAnnotationC : public m3dParamPlacedDefinitionT<m3dParamAnnotationInstanceC> {
public:
    using m3dParamPlacedDefinitionT::m3dParamPlacedDefinitionT;
    static constexpr const char* classKey = "PANNO";

    int32_t getType(bool* found = nullptr) { return child<metaObjIntC, "TYPE">().getValue(found); }
    int32_t getRuntimeClassRef(bool* found = nullptr) const { return reference<m3dParamRuntimeClassC>(found); }
    // A new record, which the view does not own: the caller links or deletes it.
    mRCClassInstanceC getRuntimeClassInstance() const;

    template<class E = m3dParamModelC>
    metaBlockArrayT<E> getModels() const {
        return listedBy<E, m3dParamAnnotationC>();
    }
    template<class E = m3dParamFeatureC>
    metaBlockArrayT<E> getFeatures() const {
        return listedBy<E, m3dParamAnnotationC>();
    }

    // Of each instance itself, and so for all who list it.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
};

class m3dParamAnnotationInstanceC : public m3dParamPlacedInstanceC {
public:
    using m3dParamPlacedInstanceC::m3dParamPlacedInstanceC;
    static constexpr const char* classKey = "PANNOI";

    int32_t getAnnotationRef(bool* found = nullptr) const { return reference<m3dParamAnnotationC>(found); }
    m3dParamAnnotationC getAnnotation() const { return referenced<m3dParamAnnotationC>(); }
    int32_t getType() const { return getAnnotation().getType(); }
    mRCClassInstanceC getRuntimeClassInstance() const { return getAnnotation().getRuntimeClassInstance(); }

    template<class E = m3dParamModelInstanceC>
    metaBlockArrayT<E> getModelInstances() const {
        return listedBy<E, m3dParamAnnotationInstanceC>();
    }
    template<class E = m3dParamFeatureInstanceC>
    metaBlockArrayT<E> getFeatureInstances() const {
        return listedBy<E, m3dParamAnnotationInstanceC>();
    }

    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
};
