/*
 * Looks up, replaces, scales and moves the one document that a holder has, be it embedded or
 * referenced. `storedNode` finds what lies directly in the holder, and `getDocument` goes on from
 * there to the document itself. The setters use it to know what has to go, and take care that the
 * new document doesn't perish with the old one.
 */
#include "model/3d/documents/container.h"

#include "model/3d/documents/assembly.h"
#include "model/3d/documents/part.h"
#include "model/core/registry.h"

namespace {

const bool toolDocumentsRegistered = registerClasses<m3dGeomOpBaseC, m3dToolDocumentC, m3dToolDocumentsC>();

} // namespace

bool m3dDocumentContainerC::hasPart() const { return hasChild<m3dPartC>() || getDocument().hasKey<m3dPartC>(); }

bool m3dDocumentContainerC::hasAssembly() const { return hasChild<m3dAsmC>() || getDocument().hasKey<m3dAsmC>(); }

m3dPartC m3dDocumentContainerC::getPart() {
    return isReference() ? m3dPartC(getReference().getTargetNode()) : child<m3dPartC>();
}

m3dAsmC m3dDocumentContainerC::getAssembly() {
    return isReference() ? m3dAsmC(getReference().getTargetNode()) : child<m3dAsmC>();
}

m3dDocumentC m3dDocumentContainerC::getDocument() const {
    const metaObjectRefC stored(storedNode());
    // A reference is followed to its target; an embedded document is taken as it is.
    const metaTreePtrT node = stored.hasKey<metaObjectRefC>() ? stored.getTargetNode() : stored.getNode();
    return m3dDocumentC(isPartDocument(node) || isAssemblyDocument(node) ? node : metaTreePtrT());
}

metaTreePtrT m3dDocumentContainerC::storedNode() const {
    // The reference has precedence over an embedded part, and that over an assembly.
    if (const metaTreePtrT reference = findChild(classKeyOf<metaObjectRefC>())) return reference;
    const metaTreePtrT part = findChild(classKeyOf<m3dPartC>());
    return part ? part : findChild(classKeyOf<m3dAsmC>());
}

void m3dDocumentContainerC::setDocument(metaTreePtrT document, bool deepCopy) {
    // Fetched before the new document is linked, as a later search could find that one instead.
    metaTreePtrT old = storedNode();
    // An original that is about to go serves better than a copy, whose references would still lead into it.
    const bool copy = deepCopy && !isWithin(document, old);
    // The old one goes only after the link has succeeded, since the new one may have been inside
    // it. Setting the same document again destroys nothing.
    if (const metaTreePtrT linked = appendChild(document, copy); linked && linked != old) old.destroy();
}

void m3dDocumentContainerC::setDocumentReference(metaTreePtrT document) {
    metaTreePtrT old = storedNode();
    // Identity 0 means no node.
    if (document.getIdentity() == 0 || isWithin(document, old)) return;
    old.destroy();
    createChild<metaObjectRefC>().storeTargetPointer(document);
}

void m3dDocumentContainerC::transformPlacement(const mMatrixT<4>& matrix) {
    auto placement = child<mObjMatrix4x4C>();
    // Multiplied from the left, so the movement is in the holder's coordinates.
    placement.set(matrix * placement.toMatrix4x4());
}

int m3dDocumentContainerC::scale(double factor) {
    // A tool that led back to the holder would have this placement scaled twice.
    m3dChangeC change;
    change.spare(getParent());
    if (!isReference()) getDocument().scale(factor);
    scalePlacement(factor);
    return 1;
}

int m3dToolDocumentsC::scale(double factor) {
    scaleDocuments(getNode(), factor);
    return 1;
}

int m3dToolDocumentsC::transform(const mMatrixT<4>& matrix) {
    transformDocuments(getNode(), matrix);
    return 1;
}
