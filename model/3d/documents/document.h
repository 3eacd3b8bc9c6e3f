// The base of parts, assemblies and parametric documents. A plain view does what the class of its node's tag does;
// where there is none, or that class has no version of its own, nothing happens and the answer is empty or unbound.
#pragma once

#include "model/3d/annotations/annotationSets.h"
#include "model/3d/base/boundingBox.h"
#include "model/3d/base/cylinderInfo.h"
#include "model/docmeta/document.h"

class m3dConnectionsC;

class m3dDocAttrC : public m3dBaseObjC, public mDocumentAttrC {
public:
    using m3dBaseObjC::m3dBaseObjC;
};

class m3dDocPrefsC : public mDocumentPrefsC {
public:
    using mDocumentPrefsC::mDocumentPrefsC;
};

class m3dDocumentC : public m3dGeomOpBaseC, public mDocumentC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    // This document and those of its members, from the top down. A shared one is listed once for each way to it.
    virtual metaNodeListC getPartNodes() const;
    virtual metaNodeListC getDocumentNodes() const;

    // A view looks along its z axis. Both append, and mark what they find with the number of its part.

    // Copies of those that face the view, or can be turned about their centre line to face it.
    virtual void collectCosmeticSketches(const mMatrixT<4>& view, metaObjKeyContainerC& target);
    // Unless `unfiltered`, only those along or across the view, and classified.
    virtual void collectCylinders(const mMatrixT<4>& view, m3dCylinderListC& cylinders, uint32_t unfiltered);

    // `recursive` takes a part's tool documents along, and an assembly's members.

    // Scales by the old unit over the new one. What is no finite positive number is ignored.
    virtual void setUnitBase(double unitBase, bool recursive);
    virtual void explodeFeaturePatterns(bool recursive);
    virtual void convertBodyFeatures(bool recursive);
    virtual void convertSweepFeatures(bool recursive);
    // Never in tool documents.
    virtual void explodeDraftedExtrusions(bool recursive);

    virtual m3dDocAttrC getAttributes();
    virtual m3dDocPrefsC getPreferences();

    int32_t getDocNr(bool* found = nullptr) const { return getInt<"DOCNR">(found); }
    void setDocNr(int32_t number) { setInt<"DOCNR">(number); }
    // Counts along `getDocumentNodes`, and answers with the last number.
    int32_t numberDocuments(int32_t start);
    // A document without a number has the number 0.
    metaTreePtrT findDocumentNode(int32_t number) const;

    bool hasAnnotationSets() const { return hasChild<m3dAnnotationSetsC>(); }
    m3dAnnotationSetsC getAnnotationSets() { return child<m3dAnnotationSetsC>(); }
    bool hasBoundingBox() const { return hasChild<m3dBoundingBoxC>(); }
    m3dBoundingBoxC getBoundingBox() { return child<m3dBoundingBoxC>(); }
    bool hasConnections() const;
    m3dConnectionsC getConnections();
};

// The document of a member, whose kind only its tag tells.
using m3dMemberDocumentC = m3dDocumentC;
