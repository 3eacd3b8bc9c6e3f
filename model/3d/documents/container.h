// What holds one document inside another: a placement MAT, and either the document itself, a PART or an ASSEMBLY, or a
// reference MOREF to one that lies elsewhere in the tree. An assembly's members are such, and a part's tool documents.
#pragma once

#include "model/3d/documents/document.h"
#include "model/core/geometry/storedMatrix.h"
#include "model/core/storage/reference.h"

class m3dAsmC;
class m3dPartC;

class m3dDocumentContainerC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    bool isReference() const { return hasChild<metaObjectRefC>(); }
    metaObjectRefC getReference() { return child<metaObjectRefC>(); }
    bool hasPart() const;
    bool hasAssembly() const;
    // What the reference leads to, whatever it is; without a reference the child, which is created when it is missing.
    m3dPartC getPart();
    m3dAsmC getAssembly();
    // Unbound when it leads to neither a part nor an assembly.
    m3dDocumentC getDocument() const;
    mzComStringC getDocumentName() const { return getDocument().getName(); }

    // Of a reference only the reference goes.
    void removeDocument() { storedNode().destroy(); }
    // The node may be the old document or lie inside it, and is then never copied. When it can't be linked, that stays.
    void setDocument(metaTreePtrT document, bool deepCopy);
    // Nothing changes for no node, and for one that would go with the old document.
    void setDocumentReference(metaTreePtrT document);

    // From the document's coordinates into the holder's.
    mMatrixT<4> getMatrix() { return child<mObjMatrix4x4C>().toMatrix4x4(); }
    void scalePlacement(double factor) { child<mObjMatrix4x4C>().scale(factor); }
    void transformPlacement(const mMatrixT<4>& matrix);

    // An embedded document too; a referenced one is scaled where it lies.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override {
        transformPlacement(matrix);
        return 1;
    }

private:
    // The reference, or else the embedded document.
    metaTreePtrT storedNode() const;
};

// Its document follows the part, even a referenced one, and its placement stays.
class m3dToolDocumentC : public m3dDocumentContainerC {
public:
    using m3dDocumentContainerC::m3dDocumentContainerC;
    static constexpr const char* classKey = "TOOLDOC";

    int scale(double factor) override { return getDocument().scale(factor); }
    int transform(const mMatrixT<4>& matrix) override { return getDocument().transform(matrix); }
};

class m3dToolDocumentsC : public m3dGeomOpItemsT<metaObjKeyContainerTemplateC<m3dToolDocumentC>> {
public:
    using m3dGeomOpItemsT::m3dGeomOpItemsT;
    static constexpr const char* classKey = "TOOLDOCS";

    // Each document once, however many lead to it.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
};
