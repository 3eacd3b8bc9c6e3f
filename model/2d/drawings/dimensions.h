// Dimensions: DIMS(kind(POINT DIMARSZ DIMFNTSZ DIMREFS(DIMREF(POINT DIMRAD) ...) EXPLDIMS(shape ...)) ...). Their
// reference points are plain coordinates, not links, and the exploded shapes are what is drawn.
#pragma once

#include "model/2d/drawings/document.h"
#include "model/2d/shapes/shape.h"

class m2dExplodedDimsC : public mBaseShapes2dC, public m2dBaseObjC {
public:
    using mBaseShapes2dC::mBaseShapes2dC;
    static constexpr const char* classKey = "EXPLDIMS";
};

class m2dDimRefC : public m2dBaseObjC {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "DIMREF";

    mObjPoint2dC getPoint() { return child<mObjPoint2dC>(); }
    mVectorT<2> getPointVector() { return getPoint().getVector(); }
    bool hasRadius() const { return hasChild<"DIMRAD">(); }
    double getRadius(bool* found = nullptr) const { return getNumber<"DIMRAD">(found); }
    void setRadius(double radius) { setNumber<"DIMRAD">(radius); }
};

class m2dDimRefsC : public metaObjKeyContainerTemplateC<m2dDimRefC>, public m2dBaseObjC {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "DIMREFS";
};

// A class that is registered for a kind's tag adds to the two operations: it runs first, and they still do their work.
class m2dDimBaseC : public m2dBaseObjC {
public:
    using m2dBaseObjC::m2dBaseObjC;

    bool hasPoint() const { return hasChild<mObjPoint2dC>(); }
    mObjPoint2dC getPoint() { return child<mObjPoint2dC>(); }
    bool hasArrowSize() const { return hasChild<"DIMARSZ">(); }
    double getArrowSize(bool* found = nullptr) const { return getNumber<"DIMARSZ">(found); }
    void setArrowSize(double size) { setNumber<"DIMARSZ">(size); }
    bool hasFontSize() const { return hasChild<"DIMFNTSZ">(); }
    double getFontSize(bool* found = nullptr) const { return getNumber<"DIMFNTSZ">(found); }
    void setFontSize(double size) { setNumber<"DIMFNTSZ">(size); }
    m2dDimRefsC getRefs() { return child<m2dDimRefsC>(); }
    m2dExplodedDimsC getExplodedDims() { return child<m2dExplodedDimsC>(); }

    virtual bool transform(const mMatrixT<3>& matrix);
    // Creates no missing size.
    virtual bool scale(double factor);
};

// Every child is a dimension, whatever its tag.
class m2dDimsC : public m2dBaseObjC, public metaObjListObjectCommonBaseTemplateC<m2dDimBaseC> {
public:
    using m2dBaseObjC::m2dBaseObjC;
    static constexpr const char* classKey = "DIMS";

    bool transform(const mMatrixT<3>& matrix);
    bool scale(double factor);
};
