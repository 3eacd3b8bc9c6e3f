// One body as its surface: points, normals of length 1, and patches that name both by their positions.
// MESHPART(MESH3DPKS(POINT3D ...) MESH3DNORS(POINT3D ...) MESHPATCHES(MESHPATCH(MPKNRS MNORNRS) ...)
//     MESHPARTTHRS(MESHPARTTHR(MPTS MPTE MPTD) ...) MESHPARTPREFS MESHSIZE)
#pragma once

#include "model/mesh/document.h"

class mMeshPartC;
class mMeshPatchesC;

class mMeshPartPrefsC : public mMeshPrefsC {
public:
    using mMeshPrefsC::mMeshPrefsC;
    static constexpr const char* classKey = "MESHPARTPREFS";
};

class mMeshPartPointsC : public metaObjListPoint3dContainerC {
public:
    using metaObjListPoint3dContainerC::metaObjListPoint3dContainerC;
    static constexpr const char* classKey = "MESH3DPKS";
};

class mMeshPartNormalsC : public metaObjListPoint3dContainerC {
public:
    using metaObjListPoint3dContainerC::metaObjListPoint3dContainerC;
    static constexpr const char* classKey = "MESH3DNORS";
};

class mMeshPointNumbersC : public metaObjListValContainerT<int32_t> {
public:
    using metaObjListValContainerT::metaObjListValContainerT;
    static constexpr const char* classKey = "MPKNRS";
};

class mMeshNormalNumbersC : public metaObjListValContainerT<int32_t> {
public:
    using metaObjListValContainerT::metaObjListValContainerT;
    static constexpr const char* classKey = "MNORNRS";
};

class mMeshPatchC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
    static constexpr const char* classKey = "MESHPATCH";

    mMeshPatchesC getPatches() const;
    mMeshPointNumbersC getPointNumbers() { return child<mMeshPointNumbersC>(); }
    mMeshNormalNumbersC getNormalNumbers() { return child<mMeshNormalNumbersC>(); }

    // Of the first three corners, on the side of the first one's normal; that normal itself when they lie on one line.
    mVectorT<3> getNormal();
    // For a loop over many patches: the two views remember where their points are.
    mVectorT<3> getNormal(const metaObjListPoint3dContainerC& points, const metaObjListPoint3dContainerC& normals);
};

class mMeshPatchesC : public mMesh3dBaseC, public metaObjKeyContainerTemplateC<mMeshPatchC> {
public:
    using mMesh3dBaseC::mMesh3dBaseC;
    static constexpr const char* classKey = "MESHPATCHES";

    mMeshPartC getPart() const;
};

class mMeshPartThreadStartPointC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "MPTS";
};

class mMeshPartThreadEndPointC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "MPTE";
};

class mMeshPartThreadC : public mMesh3dBaseC {
public:
    using mMesh3dBaseC::mMesh3dBaseC;
    static constexpr const char* classKey = "MESHPARTTHR";

    mMeshPartThreadStartPointC getStartPoint() { return child<mMeshPartThreadStartPointC>(); }
    mMeshPartThreadEndPointC getEndPoint() { return child<mMeshPartThreadEndPointC>(); }
    double getDiameter(bool* found = nullptr) const { return getNumber<"MPTD">(found); }
    void setDiameter(double diameter) { setNumber<"MPTD">(diameter); }

    // The diameter grows as the x axis does.
    void transform(const mMatrixT<4>& matrix);
};

class mMeshPartThreadsC : public metaObjKeyContainerTemplateC<mMeshPartThreadC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "MESHPARTTHRS";

    void transform(const mMatrixT<4>& matrix);
};

class mMeshPartC : public mMeshDocC {
public:
    using mMeshDocC::mMeshDocC;
    static constexpr const char* classKey = "MESHPART";

    mMeshPartPointsC getPoints() { return child<mMeshPartPointsC>(); }
    mMeshPartNormalsC getNormals() { return child<mMeshPartNormalsC>(); }
    mMeshPatchesC getPatches() { return child<mMeshPatchesC>(); }
    mMeshPartThreadsC getThreads() { return child<mMeshPartThreadsC>(); }
    mMeshPartPrefsC getPartPreferences() { return child<mMeshPartPrefsC>(); }
    mMeshPrefsC getPreferences() override { return getPartPreferences(); }

    void setUnitBase(double unitBase, bool withDocuments) override;
    // Normals follow the matrix itself, not its inverse; one that it leaves no direction stays as it is.
    void transform(const mMatrixT<4>& matrix) override;
    void scale(double factor) override { transform(scalingBy(factor)); }
    void transformThreads(const mMatrixT<4>& matrix) { getThreads().transform(matrix); }
};
