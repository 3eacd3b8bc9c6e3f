// The bases of the 2D documents, drawings and figures, and their records. A plain view of a document does what the
// class of its node's tag does; for any other tag it changes nothing and finds nothing.
#pragma once

#include "model/core/geometry/units.h"
#include "model/core/geometry/vector.h"
#include "model/docmeta/document.h"

class m2dBaseObjC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class m2dDocAttrC : public mDocumentAttrC, public m2dBaseObjC {
public:
    using mDocumentAttrC::mDocumentAttrC;
};

class m2dDocPrefsC : public mDocumentPrefsC {
public:
    using mDocumentPrefsC::mDocumentPrefsC;
};

class m2dDocumentC : public m2dBaseObjC, public mDocumentC {
public:
    using m2dBaseObjC::m2dBaseObjC;

    // Replaces the shapes that mode and tags choose, as in `mBaseShapes2dC`, and counts the new ones.
    virtual int32_t toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags);
    // The geometry keeps its size. A number that is no unit is ignored.
    virtual void setUnitBase(double unitBase);
    // Its own, then those of the documents in it.
    virtual metaNodeListC getDocumentNodes();
    // Of the figures' items alone.
    virtual bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max);
    // Ignores 0, and what is not finite.
    virtual void scale(double factor);
    virtual m2dDocAttrC getAttributes();
    virtual m2dDocPrefsC getPreferences();

protected:
    static bool keepsGeometry(double factor) { return isUnit(std::abs(factor)); }
};
