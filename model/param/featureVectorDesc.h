// The description of all feature vectors of one type: for each element, kind by kind and in the same order, its name
// and what it is invariant to. PFEATVECDESC(TYPE PFEATELDESCSL('name') PFEATELDESCSD(PFEATVECDDESC(NAME SCALEINV)) ...)
// An `element` is an index or a name. One that is not described has no name and is invariant to nothing.
#pragma once

#include "model/param/entity.h"

class m3dParamElementDescC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    void setName(const mzComStringC& name) { setString<"NAME">(name); }
    int32_t isScaleInvariant(bool* found = nullptr) const { return getInt<"SCALEINV">(found); }
    void setScaleInvariant(int32_t flag) { setInt<"SCALEINV">(flag); }
};

class m3dParamVectorElementDescC : public m3dParamElementDescC {
public:
    using m3dParamElementDescC::m3dParamElementDescC;

    int32_t isTranslationInvariant(bool* found = nullptr) const { return getInt<"TRANSINV">(found); }
    void setTranslationInvariant(int32_t flag) { setInt<"TRANSINV">(flag); }
    int32_t isRotationInvariant(bool* found = nullptr) const { return getInt<"ROTINV">(found); }
    void setRotationInvariant(int32_t flag) { setInt<"ROTINV">(flag); }
};

using m3dParamFeatureVectorDoubleElementDescC = metaObjTaggedT<m3dParamElementDescC, "PFEATVECDDESC">;
// Stored documents spell these two with "AET".
using m3dParamFeatureVectorVector2dElementDescC = metaObjTaggedT<m3dParamVectorElementDescC, "PFEAETVECV2DESC">;
using m3dParamFeatureVectorVector3dElementDescC = metaObjTaggedT<m3dParamVectorElementDescC, "PFEAETVECV3DESC">;

template<class Desc, keyS Key>
class m3dParamElementDescsT : public metaObjKeyContainerTemplateC<Desc> {
public:
    using metaObjKeyContainerTemplateC<Desc>::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = Key.text;

    Desc get(int32_t index) const { return this->getAt(index); }
    Desc get(const mzComStringC& name) const { return this->template findChildByKeyWith<Desc, "NAME">(name); }
    int32_t indexOf(const mzComStringC& name) const {
        return this->indexOfByKey(classKeyOf<Desc>(), get(name).getNode());
    }
    Desc addNamed(const mzComStringC& name, int32_t scale) {
        Desc added = this->add();
        added.setName(name);
        added.setScaleInvariant(scale);
        return added;
    }
    void addNamed(const mzComStringC& name, int32_t scale, int32_t translation, int32_t rotation) {
        Desc added = addNamed(name, scale);
        added.setTranslationInvariant(translation);
        added.setRotationInvariant(rotation);
    }
};

using m3dParamFeatureVectorLongElementDescsC = metaObjTaggedT<metaObjListStrContainerC, "PFEATELDESCSL">;
using m3dParamFeatureVectorDoubleElementDescsC =
    m3dParamElementDescsT<m3dParamFeatureVectorDoubleElementDescC, "PFEATELDESCSD">;
using m3dParamFeatureVectorStringElementDescsC = metaObjTaggedT<metaObjListStrContainerC, "PFEATELDESCSS">;
using m3dParamFeatureVectorVector2dElementDescsC =
    m3dParamElementDescsT<m3dParamFeatureVectorVector2dElementDescC, "PFEATELDESCSV2">;
using m3dParamFeatureVectorVector3dElementDescsC =
    m3dParamElementDescsT<m3dParamFeatureVectorVector3dElementDescC, "PFEATELDESCSV3">;

struct m3dParamInvarianceS {
    bool scale = false, translation = false, rotation = false;
};

// The flags of one description, read once for the many vectors of its type.
struct m3dParamInvariancesS {
    std::vector<m3dParamInvarianceS> doubles, vectors2d, vectors3d;
};

class m3dParamFeatureVectorDescC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PFEATVECDESC";

    mzComStringC getType(bool* found = nullptr) const { return getString<"TYPE">(found); }
    m3dParamInvariancesS getInvariances() const;

    auto getLongElementDescs() { return child<m3dParamFeatureVectorLongElementDescsC>(); }
    int32_t getLongElementDescCount() { return getLongElementDescs().count(); }
    mzComStringC getLongElementDescName(int32_t index) { return getLongElementDescs().getAt(index); }
    int32_t findLongElementDesc(const mzComStringC& name) { return getLongElementDescs().indexOf(name); }
    int addLongElementDesc(const mzComStringC& name) {
        getLongElementDescs().append(name);
        return 1;
    }

    auto getDoubleElementDescs() { return child<m3dParamFeatureVectorDoubleElementDescsC>(); }
    int32_t getDoubleElementDescCount() { return getDoubleElementDescs().getCount(); }
    mzComStringC getDoubleElementDescName(int32_t index) { return getDoubleElementDescs().get(index).getName(); }
    int32_t findDoubleElementDesc(const mzComStringC& name) { return getDoubleElementDescs().indexOf(name); }
    int addDoubleElementDesc(const mzComStringC& name, int32_t scaleInvariant) {
        getDoubleElementDescs().addNamed(name, scaleInvariant);
        return 1;
    }
    int32_t isDoubleElementDescScaleInvariant(const auto& element) {
        return getDoubleElementDescs().get(element).isScaleInvariant();
    }
    int setDoubleElementDescScaleInvariant(const auto& element, int32_t flag) {
        getDoubleElementDescs().get(element).setScaleInvariant(flag);
        return 1;
    }

    auto getStringElementDescs() { return child<m3dParamFeatureVectorStringElementDescsC>(); }
    int32_t getStringElementDescCount() { return getStringElementDescs().count(); }
    mzComStringC getStringElementDescName(int32_t index) { return getStringElementDescs().getAt(index); }
    int32_t findStringElementDesc(const mzComStringC& name) { return getStringElementDescs().indexOf(name); }
    int addStringElementDesc(const mzComStringC& name) {
        getStringElementDescs().append(name);
        return 1;
    }

    auto getVector2dElementDescs() { return child<m3dParamFeatureVectorVector2dElementDescsC>(); }
    int32_t getVector2dElementDescCount() { return getVector2dElementDescs().getCount(); }
    mzComStringC getVector2dElementDescName(int32_t index) { return getVector2dElementDescs().get(index).getName(); }
    int32_t findVector2dElementDesc(const mzComStringC& name) { return getVector2dElementDescs().indexOf(name); }
    int addVector2dElementDesc(const mzComStringC& name, int32_t scaleInvariant, int32_t translationInvariant,
                               int32_t rotationInvariant) {
        getVector2dElementDescs().addNamed(name, scaleInvariant, translationInvariant, rotationInvariant);
        return 1;
    }
    int32_t isVector2dElementDescScaleInvariant(const auto& element) {
        return getVector2dElementDescs().get(element).isScaleInvariant();
    }
    int setVector2dElementDescScaleInvariant(const auto& element, int32_t flag) {
        getVector2dElementDescs().get(element).setScaleInvariant(flag);
        return 1;
    }
    int32_t isVector2dElementDescTranslationInvariant(const auto& element) {
        return getVector2dElementDescs().get(element).isTranslationInvariant();
    }
    int setVector2dElementDescTranslationInvariant(const auto& element, int32_t flag) {
        getVector2dElementDescs().get(element).setTranslationInvariant(flag);
        return 1;
    }
    int32_t isVector2dElementDescRotationInvariant(const auto& element) {
        return getVector2dElementDescs().get(element).isRotationInvariant();
    }
    int setVector2dElementDescRotationInvariant(const auto& element, int32_t flag) {
        getVector2dElementDescs().get(element).setRotationInvariant(flag);
        return 1;
    }

    auto getVector3dElementDescs() { return child<m3dParamFeatureVectorVector3dElementDescsC>(); }
    int32_t getVector3dElementDescCount() { return getVector3dElementDescs().getCount(); }
    mzComStringC getVector3dElementDescName(int32_t index) { return getVector3dElementDescs().get(index).getName(); }
    int32_t findVector3dElementDesc(const mzComStringC& name) { return getVector3dElementDescs().indexOf(name); }
    int addVector3dElementDesc(const mzComStringC& name, int32_t scaleInvariant, int32_t translationInvariant,
                               int32_t rotationInvariant) {
        getVector3dElementDescs().addNamed(name, scaleInvariant, translationInvariant, rotationInvariant);
        return 1;
    }
    int32_t isVector3dElementDescScaleInvariant(const auto& element) {
        return getVector3dElementDescs().get(element).isScaleInvariant();
    }
    int setVector3dElementDescScaleInvariant(const auto& element, int32_t flag) {
        getVector3dElementDescs().get(element).setScaleInvariant(flag);
        return 1;
    }
    int32_t isVector3dElementDescTranslationInvariant(const auto& element) {
        return getVector3dElementDescs().get(element).isTranslationInvariant();
    }
    int setVector3dElementDescTranslationInvariant(const auto& element, int32_t flag) {
        getVector3dElementDescs().get(element).setTranslationInvariant(flag);
        return 1;
    }
    int32_t isVector3dElementDescRotationInvariant(const auto& element) {
        return getVector3dElementDescs().get(element).isRotationInvariant();
    }
    int setVector3dElementDescRotationInvariant(const auto& element, int32_t flag) {
        getVector3dElementDescs().get(element).setRotationInvariant(flag);
        return 1;
    }
};
