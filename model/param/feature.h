// The features of a model, and their instances, which model instances share.
// PFEAT(NAME TYPE PMODELREF PFEATIREFS PANNOREFS), PFEATI(PFEATUREREF PLOCATIONREF PFEATUREVECTORREF PANNOIREFS)
#pragma once

#include "model/param/annotation.h"

class m3dParamFeatureC : public m3dParamPlacedDefinitionT<m3dParamFeatureInstanceC> {
public:
    using m3dParamPlacedDefinitionT::m3dParamPlacedDefinitionT;
    static constexpr const char* classKey = "PFEAT";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    mzComStringC getType(bool* found = nullptr) const { return getString<"TYPE">(found); }
    int32_t getModelRef(bool* found = nullptr) const { return reference<m3dParamModelC>(found); }
    template<class E = m3dParamModelC>
    E getModel() const {
        return referenced<E>();
    }

    auto getAnnotationReferences() { return references<m3dParamAnnotationC>(); }
    int32_t getAnnotationCount() { return count<m3dParamAnnotationC>(); }
    m3dParamAnnotationC getAnnotation(int32_t index) { return at<m3dParamAnnotationC>(index); }
    int addAnnotationReference(int32_t position) { return addReference<m3dParamAnnotationC>(position); }

    // Of each instance itself, and so for all who list it.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
};

class m3dParamFeatureInstanceC : public m3dParamPlacedInstanceC {
public:
    using m3dParamPlacedInstanceC::m3dParamPlacedInstanceC;
    static constexpr const char* classKey = "PFEATI";

    int32_t getFeatureRef(bool* found = nullptr) const { return reference<m3dParamFeatureC>(found); }
    m3dParamFeatureC getFeature() const { return referenced<m3dParamFeatureC>(); }
    mzComStringC getFeatureName() const { return getFeature().getName(); }
    mzComStringC getFeatureType() const { return getFeature().getType(); }
    // Those that find this instance by its feature's name.
    metaBlockArrayT<m3dParamModelInstanceC> getModelInstances() const;

    auto getAnnotationInstanceReferences() { return references<m3dParamAnnotationInstanceC>(); }
    int32_t getAnnotationInstanceCount() { return count<m3dParamAnnotationInstanceC>(); }
    m3dParamAnnotationInstanceC getAnnotationInstance(int32_t index) { return at<m3dParamAnnotationInstanceC>(index); }
    int addAnnotationInstanceReference(int32_t position) { return addReference<m3dParamAnnotationInstanceC>(position); }

    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
    // The listed instances stay as they are: the list comes to name changed ones.
    void scaleAnnotationInstances(double factor);
    void transformAnnotationInstances(const mMatrixT<4>& matrix);
};
