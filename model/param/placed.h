// What features and annotations share: an instance is its definition, a location and a feature vector.
// INSTANCE(...REF PLOCATIONREF PFEATUREVECTORREF). Others may refer to the same location and vector, so a change leaves
// them as they are and refers to the first equal of the changed one, which is appended if the document has none.
#pragma once

#include "model/param/featureVector.h"
#include "model/param/location.h"

class m3dParamPlacedInstanceC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;

    int32_t getLocationRef(bool* found = nullptr) const { return reference<m3dParamLocationC>(found); }
    m3dParamLocationC getLocation() const { return referenced<m3dParamLocationC>(); }
    void setLocationRef(int32_t position) { setReference<m3dParamLocationC>(position); }
    int32_t getFeatureVectorRef(bool* found = nullptr) const { return reference<m3dParamFeatureVectorC>(found); }
    m3dParamFeatureVectorC getFeatureVector() const { return referenced<m3dParamFeatureVectorC>(); }
    void setFeatureVectorRef(int32_t position) { setReference<m3dParamFeatureVectorC>(position); }

    // A reference that leads nowhere, or to a location of an unknown kind, stays. A location keeps its kind.
    void setLocationMatrix(const mMatrixT<4>& matrix);
    void scaleLocation(double factor);
    void scaleFeatureVector(double factor);
    void transformLocation(const mMatrixT<4>& matrix);
    void transformFeatureVector(const mMatrixT<4>& matrix);
};

template<class Instance>
class m3dParamPlacedDefinitionT : public m3dParamDefinitionT<Instance> {
public:
    using m3dParamDefinitionT<Instance>::m3dParamDefinitionT;

    // The position in the document of the first listed instance with these references, or -1.
    int32_t findInstance(int32_t locationRef, int32_t featureVectorRef) {
        const Instance found = this->template findListed<Instance>([&](const Instance& each) {
            return each.isValid() && each.getLocationRef() == locationRef &&
                   each.getFeatureVectorRef() == featureVectorRef;
        });
        return this->template container<Instance>().indexOf(found.getNode());
    }
};
