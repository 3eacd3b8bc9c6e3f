// The bases of the 2D documents.
#pragma once

#include "model/docmeta/document.h"

// Joins the shared document and attribute classes to a common 2D object base, adding nothing but
// the inherited constructors.
class m2dBaseObjC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class m2dDocumentC : public m2dBaseObjC, public mDocumentC {
public:
    using m2dBaseObjC::m2dBaseObjC;
};

class m2dDocAttrC : public mDocumentAttrC, public m2dBaseObjC {
public:
    using mDocumentAttrC::mDocumentAttrC;
};
