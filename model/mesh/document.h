// What mesh parts and mesh assemblies share: their operations, their preferences, their box MESHSIZE(MINPK MAXPK), and
// the representation MESHREPCONTENT(MESHPART or MESHASM) in which a document of another kind carries one of them.
#pragma once

#include "model/core/geometry/box.h"
#include "model/core/geometry/points.h"
#include "model/docmeta/document.h"

#include <optional>

class mMesh3dBaseC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class mMeshPrefsC : public mMesh3dBaseC, public mDocumentPrefsC {
public:
    using mMesh3dBaseC::mMesh3dBaseC;
};

class mMeshSizeMinPkC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "MINPK";
};

class mMeshSizeMaxPkC : public metaObjPoint3dC {
public:
    using metaObjPoint3dC::metaObjPoint3dC;
    static constexpr const char* classKey = "MAXPK";
};

// It is empty unless both corners hold three numbers. That of an assembly without members may be stored from 1e10 down
// to -1e10, or so in another unit, and is empty too.
class mMeshSizeC : public mMesh3dBaseC {
public:
    using mMesh3dBaseC::mMesh3dBaseC;
    static constexpr const char* classKey = "MESHSIZE";

    bool hasMin() const { return hasChild<mMeshSizeMinPkC>(); }
    bool hasMax() const { return hasChild<mMeshSizeMaxPkC>(); }
    mMeshSizeMinPkC getMinPoint() { return child<mMeshSizeMinPkC>(); }
    mMeshSizeMaxPkC getMaxPoint() { return child<mMeshSizeMaxPkC>(); }
    mVectorT<3> getMin() { return getMinPoint().getVector(); }
    mVectorT<3> getMax() { return getMaxPoint().getVector(); }

    std::optional<mBoxT<3>> getBox() const;
    void setBox(const std::optional<mBoxT<3>>& box);
    void transform(const mMatrixT<4>& matrix);
    void merge(const mMeshSizeC& other);
};

class mMeshDocC : public mMesh3dBaseC, public mDocumentC {
public:
    using mMesh3dBaseC::mMesh3dBaseC;

    bool isPart() const;
    bool isAssembly() const;
    // Whether an assembly's pool holds it. Members name documents by position, so it must not be taken out of there.
    bool isPooled() const;
    mMeshSizeC getSize() { return child<mMeshSizeC>(); }

    // The true size stays. `withDocuments` has an assembly pass the unit on to the documents of its members.
    virtual void setUnitBase(double unitBase, bool withDocuments);
    virtual void transform(const mMatrixT<4>& matrix);
    // About the origin.
    virtual void scale(double factor);
    virtual mMeshPrefsC getPreferences();

protected:
    static mMatrixT<4> scalingBy(double factor);
};

class mMeshGeomRepContentC : public mGeomRepresentationC {
public:
    using mGeomRepresentationC::mGeomRepresentationC;
    static constexpr const char* classKey = "MESHREPCONTENT";

    // A part goes before an assembly.
    metaObjectC getContent() const override;
    // Replaces the content with the document itself, or with a copy when its view or a pool owns it.
    void setContent(const mMeshDocC& document);

    bool scale(double factor) override;
    bool transform(const mMatrixT<4>& matrix) override;
    void setUnitBase(double unitBase, bool withDocuments) override;
};

// The first two points of a list. Writing adds those that are missing.
void setPointPair(metaObjListPoint3dContainerC& list, const mVectorT<3>& first, const mVectorT<3>& second);
void getPointPair(const metaObjListPoint3dContainerC& list, mVectorT<3>& first, mVectorT<3>& second);
