// Placed meshes. The pool holds each part or nested assembly once; a member names one of them by its position.
// MESHASM(MESHMEMS(MESHMEM(POOLID MAT EXPMAT) ...) MESHDOCPOOL(MESHPART or MESHASM ...) MESHASMPREFS MESHSIZE)
#pragma once

#include "model/core/geometry/storedMatrix.h"
#include "model/mesh/document.h"

class mMeshAsmC;
class mMeshMembersC;

class mMeshAsmPrefsC : public mMeshPrefsC {
public:
    using mMeshPrefsC::mMeshPrefsC;
    static constexpr const char* classKey = "MESHASMPREFS";
};

class mMemberExplosionMatrixC : public metaObjMatrix4x4C {
public:
    using metaObjMatrix4x4C::metaObjMatrix4x4C;
    static constexpr const char* classKey = "EXPMAT";
};

class mMeshDocPoolC : public mMesh3dBaseC, public metaObjListContainerC {
public:
    using mMesh3dBaseC::mMesh3dBaseC;
    static constexpr const char* classKey = "MESHDOCPOOL";

    // The position of the new last entry, or -1. No document leaves its place in a pool: one of this pool answers with
    // the position that it has, one of another is copied.
    int32_t add(metaTreePtrT document, bool copy);
};

class mMeshMemberC : public mMesh3dBaseC {
public:
    using mMesh3dBaseC::mMesh3dBaseC;
    static constexpr const char* classKey = "MESHMEM";

    // Without one the member names the first document.
    int32_t getPoolId(bool* found = nullptr) const { return getInt<"POOLID">(found); }
    void setPoolId(int32_t position) { setInt<"POOLID">(position); }
    mObjMatrix4x4C getMatrixObject() { return child<mObjMatrix4x4C>(); }
    mMatrixT<4> getMatrix() const { return findChild<mObjMatrix4x4C>().toMatrix4x4(); }
    void setMatrix(const mMatrixT<4>& matrix) { getMatrixObject().set(matrix); }
    mMemberExplosionMatrixC getExplosionMatrix() { return child<mMemberExplosionMatrixC>(); }

    mMeshMembersC getMembers() const;
    mMeshDocC getDocument() const;
    // The member stays as it is when the pool does not take the document.
    void setDocument(metaTreePtrT document, bool copy);
    bool isPart() const { return getDocument().isPart(); }
    bool isAssembly() const { return getDocument().isAssembly(); }
};

class mMeshMembersC : public mMesh3dBaseC, public metaObjKeyContainerTemplateC<mMeshMemberC> {
public:
    using mMesh3dBaseC::mMesh3dBaseC;
    static constexpr const char* classKey = "MESHMEMS";

    mMeshAsmC getAssembly() const;
};

class mMeshAsmC : public mMeshDocC {
public:
    using mMeshDocC::mMeshDocC;
    static constexpr const char* classKey = "MESHASM";

    mMeshMembersC getMembers() { return child<mMeshMembersC>(); }
    mMeshDocPoolC getDocumentPool() { return child<mMeshDocPoolC>(); }
    mMeshAsmPrefsC getAsmPreferences() { return child<mMeshAsmPrefsC>(); }
    mMeshPrefsC getPreferences() override { return getAsmPreferences(); }

    // Reaches only the documents that a member names.
    void setUnitBase(double unitBase, bool withDocuments) override;
    // Moves the placements and the box, not the explosion matrices or the pool.
    void transform(const mMatrixT<4>& matrix) override;
    // Reaches the whole pool.
    void scale(double factor) override;
    // The translations of both matrices, and the box.
    void scaleMembers(double factor);
    // To the box around the placed boxes of the members' documents, as these are stored.
    void updateSize();
};
