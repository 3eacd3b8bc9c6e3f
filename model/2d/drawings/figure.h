// A figure, the document that holds the geometry of a drawing:
// FIGURE(FIGURITEMS FGRATTR FIGUREPREFS EXPLDIMS DIMS CONNPOINTS2D INSERTPOINT M2DHATCHES GROUP MOREF)
#pragma once

#include "model/2d/drawings/dimensions.h"
#include "model/2d/drawings/hatches.h"

class m2dFigureAttrC : public m2dDocAttrC {
public:
    using m2dDocAttrC::m2dDocAttrC;
    static constexpr const char* classKey = "FGRATTR";
};

class m2dFigureDocPrefsC : public mDocumentPrefsC {
public:
    using mDocumentPrefsC::mDocumentPrefsC;
    static constexpr const char* classKey = "FIGUREPREFS";
};

class m2dFigureC : public m2dDocumentC {
public:
    using m2dDocumentC::m2dDocumentC;
    static constexpr const char* classKey = "FIGURE";

    m2dFigurItemsC getItems() { return child<m2dFigurItemsC>(); }
    m2dFigureAttrC getAttributeRecord() { return child<m2dFigureAttrC>(); }
    m2dFigureDocPrefsC getPreferenceRecord() { return child<m2dFigureDocPrefsC>(); }
    m2dExplodedDimsC getExplodedDims() { return child<m2dExplodedDimsC>(); }
    m2dDimsC getDims() { return child<m2dDimsC>(); }
    m2dConnectionsC getConnections() { return child<m2dConnectionsC>(); }
    m2dInsertPointC getInsertPoint() { return child<m2dInsertPointC>(); }
    bool hasHatches() const { return hasChild<m2dHatchesC>(); }
    m2dHatchesC getHatches() { return child<m2dHatchesC>(); }
    bool isGroup() const { return getString<"GROUP">() == "YES"; }
    void setGroup(bool group) { setString<"GROUP">(group ? "YES" : "NO"); }
    m2dShapeBaseC getRefShape() { return m2dShapeBaseC(child<metaObjectRefC>().getTargetNode()); }
    void setRefShape(metaTreePtrT shape) { child<metaObjectRefC>().storeTargetPointer(shape); }

    // Unless it makes nothing, all items are new nodes afterwards: references to them lead nowhere, and those of the
    // hatches are dropped.
    int32_t toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags) override;
    void setUnitBase(double unitBase) override { convertToUnit(*this, unitBase); }
    metaNodeListC getDocumentNodes() override { return {getNode()}; }
    bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) override { return getItems().getBoundingBox(min, max); }
    void scale(double factor) override;
    m2dDocAttrC getAttributes() override { return getAttributeRecord(); }
    m2dDocPrefsC getPreferences() override { return viewAs<m2dDocPrefsC>(getPreferenceRecord()); }
};
