// A drawing, the document that is made of figures: DRAWING(DRAWINGITEMS(FIGURE ...) DRWATTR DRAWINGPREFS EXPLDIMS
// DIMS). A change of its unit scales the figures and leaves the units that they have stored.
#pragma once

#include "model/2d/drawings/figure.h"

class m2dDrawingAttrC : public m2dDocAttrC {
public:
    using m2dDocAttrC::m2dDocAttrC;
    static constexpr const char* classKey = "DRWATTR";
};

class m2dDrawingDocPrefsC : public mDocumentPrefsC {
public:
    using mDocumentPrefsC::mDocumentPrefsC;
    static constexpr const char* classKey = "DRAWINGPREFS";
};

// Its two operations take every child for a figure, whatever its tag.
class m2dDrawingItemsC : public metaObjKeyContainerTemplateC<m2dFigureC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "DRAWINGITEMS";

    bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) const;
    void scale(double factor);
};

class m2dDrawingC : public m2dDocumentC {
public:
    using m2dDocumentC::m2dDocumentC;
    static constexpr const char* classKey = "DRAWING";

    m2dDrawingItemsC getItems() { return child<m2dDrawingItemsC>(); }
    m2dDrawingAttrC getAttributeRecord() { return child<m2dDrawingAttrC>(); }
    m2dDrawingDocPrefsC getPreferenceRecord() { return child<m2dDrawingDocPrefsC>(); }
    m2dExplodedDimsC getExplodedDims() { return child<m2dExplodedDimsC>(); }
    m2dDimsC getDims() { return child<m2dDimsC>(); }

    int32_t toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags) override;
    void setUnitBase(double unitBase) override { convertToUnit(*this, unitBase); }
    metaNodeListC getDocumentNodes() override;
    bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) override { return getItems().getBoundingBox(min, max); }
    void scale(double factor) override;
    m2dDocAttrC getAttributes() override { return getAttributeRecord(); }
    m2dDocPrefsC getPreferences() override { return viewAs<m2dDocPrefsC>(getPreferenceRecord()); }

    // Among the lines between a shape attribute of type 2 and the next shape attribute, each absorbs the later ones
    // that it overlaps or touches, also those of other figures. It is one pass, in stored order.
    void mergeCollinearLines();
};
