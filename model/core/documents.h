// The bases that the 2D and the 3D documents share, and how the kind of a stored document is told from its root.
#pragma once

#include "model/core/view.h"

class m2dBaseObjC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class m3dBaseObjC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class mDocumentC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class mDocumentAttrC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class m3dGeomOpBaseC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;
};

class m2dDocumentC : public m2dBaseObjC, public mDocumentC {
public:
    using m2dBaseObjC::m2dBaseObjC;
};

class m3dDocumentC : public m3dGeomOpBaseC, public mDocumentC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
};

class m2dDocAttrC : public mDocumentAttrC, public m2dBaseObjC {
public:
    using mDocumentAttrC::mDocumentAttrC;
};

class m3dDocAttrC : public m3dBaseObjC, public mDocumentAttrC {
public:
    using m3dBaseObjC::m3dBaseObjC;
};

class m3dAnnotationC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    mzComStringC getFacd(bool* found = nullptr) const { return getString<"FACD">(found); }
};

inline bool isDrawingDocument(metaTreePtrT node) { return carriesKey(node, keyText<"DRAWING">()); }
inline bool isFigureDocument(metaTreePtrT node) { return carriesKey(node, keyText<"FIGURE">()); }
inline bool isAssemblyDocument(metaTreePtrT node) { return carriesKey(node, keyText<"ASSEMBLY">()); }
inline bool isParamDocument(metaTreePtrT node) { return carriesKey(node, keyText<"PDOC">()); }
inline bool isPartDocument(metaTreePtrT node) { return carriesKey(node, keyText<"PART">()); }
