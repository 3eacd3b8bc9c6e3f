// The bases of the 3D documents.
#pragma once

#include "model/3d/base/geomOp.h"
#include "model/docmeta/document.h"

class m3dDocumentC : public m3dGeomOpBaseC, public mDocumentC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
};

class m3dDocAttrC : public m3dBaseObjC, public mDocumentAttrC {
public:
    using m3dBaseObjC::m3dBaseObjC;
};
