// What a figure holds besides plain shapes, dimensions and hatches: among its items lines, texts and the attributes
// that stand between them; beside them its connection points and its insert point.
#pragma once

#include "model/2d/drawings/document.h"
#include "model/2d/shapes/lines.h"
#include "model/docmeta/extAttributes.h"

// Any item of a figure.
class m2dShapeBaseC : public m2dBaseObjC {
public:
    using m2dBaseObjC::m2dBaseObjC;

    bool hasExtAttrList() const { return hasChild<mExtAttrListC>(); }
    mExtAttrListC getExtAttrList() { return child<mExtAttrListC>(); }
    // Empty when it has none. Creates nothing.
    mzComStringC getClassification() const;
};

class m2dLineC : public m2dShapeBaseC, public mBaseLine2dC {
public:
    using m2dShapeBaseC::m2dShapeBaseC;

    static bool isLine(const metaObjectVirtualDataBaseC& view) { return view.hasKey<m2dLineC>(); }
};

// It has no polyline, so it widens no box and a conversion makes nothing of it.
class m2dTextC : public m2dShapeBaseC, public mBaseShape2dC {
public:
    using m2dShapeBaseC::m2dShapeBaseC;
    static constexpr const char* classKey = "TEXT";

    mObjPoint2dC getPoint() { return child<mObjPoint2dC>(); }
    double getTextBH(bool* found = nullptr) const { return getNumber<"TEXTBH">(found); }
    void setTextBH(double size) { setNumber<"TEXTBH">(size); }
    double getHeight(bool* found = nullptr) const { return getNumber<"HEIGHT">(found); }
    void setHeight(double height) { setNumber<"HEIGHT">(height); }

    bool transform(const mMatrixT<3>& matrix) override;
    // Creates missing sizes.
    bool scale(double factor) override;
};

class m2dShapeAttrC : public m2dBaseObjC {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "SHAPEATTR";

    static bool isShapeAttr(const metaObjectVirtualDataBaseC& view) { return view.hasKey<m2dShapeAttrC>(); }
    int32_t getShapeType(bool* found = nullptr) const { return getInt<"SHAPETYP">(found); }
    mzComStringC getClassification(bool* found = nullptr) const { return getString<"CLASSIFICATION">(found); }
};

class m2dFigurItemsC : public mBaseShapes2dC, public m2dBaseObjC {
public:
    using mBaseShapes2dC::mBaseShapes2dC;
    static constexpr const char* classKey = "FIGURITEMS";

    // Keeps the items whose classification contains one of the words, which commas divide and an empty one ends.
    // Without a word it keeps those that have no classification.
    void filterByClassification(const mzComStringC& filter);
};

class m2dConnPointC : public m2dBaseObjC {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "CONNPOINT2D";

    mObjPoint3dC getPoint3d() { return child<mObjPoint3dC>(); }
    mObjVec3dC getDirection() { return child<mObjVec3dC>(); }
    mVectorT<3> getDirectionVector() { return getDirection().getVector(); }

    bool scale(double factor);
    bool transform(const mMatrixT<4>& matrix);
};

class m2dConnectionsC : public metaObjKeyContainerTemplateC<m2dConnPointC>, public m2dBaseObjC {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "CONNPOINTS2D";

    bool scale(double factor);
    bool transform(const mMatrixT<4>& matrix);
};

class m2dInsertPointC : public m2dBaseObjC {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "INSERTPOINT";

    mObjPoint2dC getPoint() { return child<mObjPoint2dC>(); }
    void scale(double factor) { getPoint().scale(factor); }
};
