// A part: its features, the documents that serve it as tools, and its records.
// PART(ITEMS PARTCONSTITEMS TOOLDOCS PARTATTR PARTPREFS PARTLOD MTYP, and what every 3D document may have)
#pragma once

#include "model/3d/annotations/cosmeticSketch.h"
#include "model/3d/documents/connections.h"
#include "model/3d/documents/container.h"
#include "model/3d/documents/nesting.h"
#include "model/3d/features/detailLevels.h"
#include "model/3d/features/featureList.h"

class m3dSketchC;
struct m3dHoleDescriptionS;

class m3dPartAttrC : public m3dDocAttrC {
public:
    using m3dDocAttrC::m3dDocAttrC;
    static constexpr const char* classKey = "PARTATTR";
};

class m3dPartDocPrefsC : public m3dDocPrefsC {
public:
    using m3dDocPrefsC::m3dDocPrefsC;
    static constexpr const char* classKey = "PARTPREFS";
};

// To the node that an expression speaks of.
class m3dPartExprRefC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;
    static constexpr const char* classKey = "PARTEXPRREF";

    metaObjectRefC getReference() { return child<metaObjectRefC>(); }
};

// Any node with such references among its children.
class m3dPartExprRefListC : public metaObjKeyContainerTemplateC<m3dPartExprRefC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;

    m3dPartExprRefC findByTarget(metaTreePtrT target) const;
};

class m3dPartC : public m3dNestingDocumentC {
public:
    using m3dNestingDocumentC::m3dNestingDocumentC;
    static constexpr const char* classKey = "PART";

    m3dPartItemsC getItems() { return child<m3dPartItemsC>(); }
    bool hasConstructionItems() const { return hasChild<m3dPartConstructionItemsC>(); }
    m3dPartConstructionItemsC getConstructionItems() { return child<m3dPartConstructionItemsC>(); }
    bool hasToolDocuments() const { return hasChild<m3dToolDocumentsC>(); }
    m3dToolDocumentsC getToolDocuments() { return child<m3dToolDocumentsC>(); }
    m3dPartAttrC getPartAttr() { return child<m3dPartAttrC>(); }
    m3dPartDocPrefsC getPartPrefs() { return child<m3dPartDocPrefsC>(); }
    m3dPartDetailLevelC getDetailLevel() { return child<m3dPartDetailLevelC>(); }
    mGeomRepresentationsC getGeomReps() { return getGeomRepresentations(); }
    mzComStringC getModelType() { return child<metaObjKeyC, "MTYP">().getValue(); }
    // A negative part is material that is taken away.
    bool isNegative() { return getModelType() == keyText<"NEG">(); }

    // Deletes the features that the level leaves out, and then all levels. 0, with nothing changed, for an unknown one.
    int applyDetailLevel(const mzComStringC& level);
    void swapBaseAndCut();

    // Its own, then those of its items.
    metaBlockArrayT<m3dAnnotationCosSketchC> gatherCosmeticSketches();
    // None for what is no sketch.
    static metaBlockArrayT<m3dAnnotationCosSketchC> getSketchCosmeticSketches(m3dSketchC& sketch);

    // These two leave the tool documents alone. The construction items are scaled, but never moved.
    void scaleContent(double factor, bool withGeomRepresentations) override;
    void transformContent(const mMatrixT<4>& matrix) override;

    int scale(double factor) override {
        scaleDocuments(getNode(), factor);
        return 1;
    }
    // With those that its patterns repeat.
    void collectCosmeticSketches(const mMatrixT<4>& view, metaObjKeyContainerC& target) override;
    void collectCylinders(const mMatrixT<4>& view, m3dCylinderListC& cylinders, uint32_t unfiltered) override;
    m3dDocAttrC getAttributes() override { return getPartAttr(); }
    m3dDocPrefsC getPreferences() override { return getPartPrefs(); }
};

// The node above, whatever it is.
inline m3dPartC getOwningPart(const m3dFeatureBaseCollectionC& list) { return m3dPartC(list.getParent()); }
inline m3dPartC getPart(const m3dPartDetailLevelC& levels) { return m3dPartC(levels.getParent()); }

// In a part, or in each part of an assembly once. A pattern that comes out of another stays. Answers how many went.
int32_t explodePatterns(const m3dDocumentC& document);

// Replaces the bodies that make drilled holes by drillings: in a part, or in each part of an assembly once, in its own
// coordinates. `hole` is only room to work in.
void detectDrillings(m3dHoleDescriptionS& hole, const m3dDocumentC& document);
void detectDrillingsInAssembly(m3dHoleDescriptionS& hole, const m3dAsmC& assembly);
void detectDrillingsInPart(m3dHoleDescriptionS& hole, m3dPartC& part);
