// Where features, sketches and documents keep their annotations: ANNOTATIONSETS(set ...), one set for each kind.
// The kind only names the set: nothing checks what it holds.
#pragma once

#include "model/3d/annotations/annotation.h"

class m3dAnnotationCosSketchC;
class mDocClassifyIdInfoC;

using m3dAnnotationListC = metaBlockArrayT<m3dAnnotationC>;

class m3dAnnotationSetC : public m3dGeomOpItemsT<metaObjListObjectCommonBaseTemplateC<m3dAnnotationC>> {
public:
    using m3dGeomOpItemsT::m3dGeomOpItemsT;

    // By the class of their records. The empty name finds those without a record.
    m3dAnnotationListC findByClassName(const char* className) const;
    // Those whose record is an ECLASSREF to that class and that classified object.
    m3dAnnotationListC findByClassReference(const char* className, const mDocClassifyIdInfoC& classifyId) const;
};

class m3dAnnotationSetPointC : public m3dGeomOpParentT<m3dAnnotationSetC> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "ANNOTATIONSETPOINT";
};

class m3dAnnotationSetEdgeC : public m3dGeomOpParentT<m3dAnnotationSetC> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "ANNOTATIONSETEDGE";
};

class m3dAnnotationSetFaceC : public m3dGeomOpParentT<m3dAnnotationSetC> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "ANNOTATIONSETFACE";
};

class m3dAnnotationSetCustomDimC : public m3dGeomOpParentT<m3dAnnotationSetC> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "ANNOTATIONSETCUSTOMDIM";
};

class m3dAnnotationSetThreadC : public m3dGeomOpParentT<m3dAnnotationSetC> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "ANNOTATIONSETTHREAD";
};

class m3dAnnotationSetCosmeticDrawsC : public m3dGeomOpParentT<m3dAnnotationSetC, "ANNOTATIONCOSSKETCH"> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "ANNOTATIONSETCOSDRAWS";

    // Every entry, whatever its tag.
    metaBlockArrayT<m3dAnnotationCosSketchC> getCosmeticSketches() const;
};

// Nothing in it is scaled or moved.
class m3dAnnotationSetFeatureC : public m3dAnnotationSetC {
public:
    using m3dAnnotationSetC::m3dAnnotationSetC;
    static constexpr const char* classKey = "ANNOTATIONSETFEAT";
};

class m3dAnnotationSetsC : public m3dGeomOpListT<metaObjListObjectCommonBaseTemplateC<m3dAnnotationSetC>> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "ANNOTATIONSETS";

    // Created when it is missing. `child<Kind>()` gives it as its kind.
    m3dAnnotationSetC getSet(const mzComStringC& key) { return m3dAnnotationSetC(getOrCreateChild(key)); }
    m3dAnnotationListC findByClassName(const char* className) const;
};
