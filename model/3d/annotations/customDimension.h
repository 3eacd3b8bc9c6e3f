// A dimension that a 3D part carries: the points that it measures between, and the views that show it.
// ANNOCUSTDIMP2P(ANNOCUSTDIMREFPOINTS(ANNOCUSTDIMREFPOINT(POINT3D) ...)
//                ANNOCUSTDIMVIEWLIST(ANNOCUSTDIMVIEW(VIEWNR ANNOCUSTOMDIMVIEWTEXTPOST) ...))
#pragma once

#include "model/3d/annotations/annotation.h"

class m3dAnnotationCustomDimRefPointC : public m3dPointHolderT<m3dGeomOpBaseC> {
public:
    using m3dPointHolderT::m3dPointHolderT;
    static constexpr const char* classKey = "ANNOCUSTDIMREFPOINT";
};

class m3dAnnotationCustomDimRefPointListC
    : public m3dGeomOpListT<metaObjKeyContainerTemplateC<m3dAnnotationCustomDimRefPointC>> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "ANNOCUSTDIMREFPOINTS";
};

class mObjAnnotationCustomDimViewTextPosC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "ANNOCUSTOMDIMVIEWTEXTPOST";
};

class m3dAnnotationCustomDimViewC : public m3dPointHolderT<m3dGeomOpBaseC, mObjAnnotationCustomDimViewTextPosC> {
public:
    using m3dPointHolderT::m3dPointHolderT;
    static constexpr const char* classKey = "ANNOCUSTDIMVIEW";

    // It stays when the part is turned.
    int32_t getViewNr(bool* found = nullptr) const { return getInt<"VIEWNR">(found); }
    mObjAnnotationCustomDimViewTextPosC getTextPosition() { return getPoint(); }
    // Views 0 to 5 look from +z, -z, +x, -x, +y and -y; any other is view 0.
    mMatrixT<4> getViewMatrix() const;
};

class m3dAnnotationCustomDimViewListC
    : public m3dGeomOpListT<metaObjKeyContainerTemplateC<m3dAnnotationCustomDimViewC>> {
public:
    using m3dGeomOpParentT::m3dGeomOpParentT;
    static constexpr const char* classKey = "ANNOCUSTDIMVIEWLIST";
};

class m3dAnnotationCustomDimBaseC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    m3dAnnotationCustomDimRefPointListC getRefPoints() { return child<m3dAnnotationCustomDimRefPointListC>(); }
    m3dAnnotationCustomDimViewListC getViews() { return child<m3dAnnotationCustomDimViewListC>(); }

    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
};

class m3dAnnotationCustomDimP2PC : public m3dAnnotationCustomDimBaseC {
public:
    using m3dAnnotationCustomDimBaseC::m3dAnnotationCustomDimBaseC;
    static constexpr const char* classKey = "ANNOCUSTDIMP2P";
};
