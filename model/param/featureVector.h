// The values of a feature or annotation instance, in five lists; names and flags stand in the description of the type.
// PFEATVEC(TYPE('hole') PLELS(4) PDELS(2.5) PSELS('M6') PV2ELS(POINT(0 1)) PV3ELS(POINT3D(0 0 1)))
// An element that is not there reads as 0, the empty text or the zero vector.
#pragma once

#include "model/core/geometry/points.h"
#include "model/param/featureVectorDesc.h"

using m3dParamFeatureVectorLongElementsC = metaObjTaggedT<metaObjListValContainerT<int32_t>, "PLELS">;
using m3dParamFeatureVectorDoubleElementsC = metaObjTaggedT<metaObjListValContainerT<double>, "PDELS">;
using m3dParamFeatureVectorStringElementsC = metaObjTaggedT<metaObjListStrContainerC, "PSELS">;
using m3dParamFeatureVectorVector2dElementsC = metaObjTaggedT<metaObjListPoint2dContainerC, "PV2ELS">;
using m3dParamFeatureVectorVector3dElementsC = metaObjTaggedT<metaObjListPoint3dContainerC, "PV3ELS">;

// All elements as plain values.
struct m3dParamElementsS {
    std::vector<int32_t> longs;
    std::vector<double> doubles;
    metaBlockArrayT<mzComStringC> strings;
    metaBlockArrayT<mVectorT<2>> vectors2d;
    metaBlockArrayT<mVectorT<3>> vectors3d;

    // Whether each wanted element is what its index reads as here. There may be more.
    bool beginWith(const m3dParamElementsS& wanted) const;
};

class m3dParamFeatureVectorC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PFEATVEC";

    static m3dParamFeatureVectorC createNew(bool owner = true) {
        return metaObjectC::createNew<m3dParamFeatureVectorC>(owner);
    }

    mzComStringC getType(bool* found = nullptr) const { return getString<"TYPE">(found); }
    void setType(const mzComStringC& type) { setString<"TYPE">(type); }
    m3dParamFeatureVectorDescC getDesc() const;
    m3dParamElementsS getElements() const;
    template<class E = m3dParamFeatureInstanceC>
    metaBlockArrayT<E> getFeatureInstances() const {
        return referencedBy<E, m3dParamFeatureVectorC>();
    }

    // In place, and so for all who refer to it. `transform` leaves a vector as it is.
    int scale(double factor) override;
    void scaleElements(double factor, const m3dParamInvariancesS& invariances);
    // A new vector, which holds only the type and the elements.
    m3dParamFeatureVectorC transformed(const mMatrixT<4>& matrix, const m3dParamInvariancesS& invariances) const;

    auto getLongElements() { return child<m3dParamFeatureVectorLongElementsC>(); }
    int32_t getLongElementCount() { return getLongElements().count(); }
    mzComStringC getLongElementName(int32_t index) const { return getDesc().getLongElementDescName(index); }
    int32_t findLongElement(const mzComStringC& name) const { return getDesc().findLongElementDesc(name); }
    int32_t getLongElement(int32_t index) { return getLongElements().getAt(index); }
    int32_t getLongElement(const mzComStringC& name) { return getLongElement(findLongElement(name)); }
    int addLongElement(int32_t value) {
        getLongElements().append(value);
        return 1;
    }

    auto getDoubleElements() { return child<m3dParamFeatureVectorDoubleElementsC>(); }
    int32_t getDoubleElementCount() { return getDoubleElements().count(); }
    mzComStringC getDoubleElementName(int32_t index) const { return getDesc().getDoubleElementDescName(index); }
    int32_t findDoubleElement(const mzComStringC& name) const { return getDesc().findDoubleElementDesc(name); }
    double getDoubleElement(int32_t index) { return getDoubleElements().getAt(index); }
    double getDoubleElement(const mzComStringC& name) { return getDoubleElement(findDoubleElement(name)); }
    int addDoubleElement(double value) {
        getDoubleElements().append(value);
        return 1;
    }
    int32_t isDoubleElementScaleInvariant(const auto& element) const {
        return getDesc().isDoubleElementDescScaleInvariant(element);
    }

    auto getStringElements() { return child<m3dParamFeatureVectorStringElementsC>(); }
    int32_t getStringElementCount() { return getStringElements().count(); }
    mzComStringC getStringElementName(int32_t index) const { return getDesc().getStringElementDescName(index); }
    int32_t findStringElement(const mzComStringC& name) const { return getDesc().findStringElementDesc(name); }
    mzComStringC getStringElement(int32_t index) { return getStringElements().getAt(index); }
    mzComStringC getStringElement(const mzComStringC& name) { return getStringElement(findStringElement(name)); }
    int addStringElement(const mzComStringC& value) {
        getStringElements().append(value);
        return 1;
    }

    auto getVector2dElements() { return child<m3dParamFeatureVectorVector2dElementsC>(); }
    int32_t getVector2dElementCount() { return getVector2dElements().getCount(); }
    mzComStringC getVector2dElementName(int32_t index) const { return getDesc().getVector2dElementDescName(index); }
    int32_t findVector2dElement(const mzComStringC& name) const { return getDesc().findVector2dElementDesc(name); }
    mVectorT<2> getVector2dElement(int32_t index) { return getVector2dElements().getExistingAt(index).getVector(); }
    mVectorT<2> getVector2dElement(const mzComStringC& name) { return getVector2dElement(findVector2dElement(name)); }
    int addVector2dElement(const mVectorT<2>& value) {
        getVector2dElements().append(value);
        return 1;
    }
    int32_t isVector2dElementScaleInvariant(const auto& element) const {
        return getDesc().isVector2dElementDescScaleInvariant(element);
    }
    int32_t isVector2dElementTranslationInvariant(const auto& element) const {
        return getDesc().isVector2dElementDescTranslationInvariant(element);
    }
    int32_t isVector2dElementRotationInvariant(const auto& element) const {
        return getDesc().isVector2dElementDescRotationInvariant(element);
    }

    auto getVector3dElements() { return child<m3dParamFeatureVectorVector3dElementsC>(); }
    int32_t getVector3dElementCount() { return getVector3dElements().getCount(); }
    mzComStringC getVector3dElementName(int32_t index) const { return getDesc().getVector3dElementDescName(index); }
    int32_t findVector3dElement(const mzComStringC& name) const { return getDesc().findVector3dElementDesc(name); }
    mVectorT<3> getVector3dElement(int32_t index) { return getVector3dElements().getAt(index).getVector(); }
    mVectorT<3> getVector3dElement(const mzComStringC& name) { return getVector3dElement(findVector3dElement(name)); }
    int addVector3dElement(const mVectorT<3>& value) {
        getVector3dElements().append(value);
        return 1;
    }
    int32_t isVector3dElementScaleInvariant(const auto& element) const {
        return getDesc().isVector3dElementDescScaleInvariant(element);
    }
    int32_t isVector3dElementTranslationInvariant(const auto& element) const {
        return getDesc().isVector3dElementDescTranslationInvariant(element);
    }
    int32_t isVector3dElementRotationInvariant(const auto& element) const {
        return getDesc().isVector3dElementDescRotationInvariant(element);
    }
};
