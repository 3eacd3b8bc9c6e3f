/*
 * Lets a plain document view act as the class that its node's tag stands for. Each of the virtual
 * methods here tries to bind the view to that class's interface and, if that works, calls the
 * method of the same name there. The numbering methods rest on getDocumentNodes, so they take
 * their list through the same binding and see one document or a whole assembly without knowing
 * which.
 */
#include "model/3d/documents/document.h"

#include "model/3d/documents/connections.h"
#include "model/core/registry.h"

namespace {

using documentBindingC = metaObjectInterfaceBindingT<m3dDocumentC>;

} // namespace

metaNodeListC m3dDocumentC::getPartNodes() const {
    if (const documentBindingC document{*this}) return document->getPartNodes();
    return {};
}

metaNodeListC m3dDocumentC::getDocumentNodes() const {
    if (const documentBindingC document{*this}) return document->getDocumentNodes();
    return {};
}

void m3dDocumentC::collectCosmeticSketches(const mMatrixT<4>& view, metaObjKeyContainerC& target) {
    if (const documentBindingC document{*this}) document->collectCosmeticSketches(view, target);
}

void m3dDocumentC::collectCylinders(const mMatrixT<4>& view, m3dCylinderListC& cylinders, uint32_t unfiltered) {
    if (const documentBindingC document{*this}) document->collectCylinders(view, cylinders, unfiltered);
}

void m3dDocumentC::setUnitBase(double unitBase, bool recursive) {
    if (const documentBindingC document{*this}) document->setUnitBase(unitBase, recursive);
}

void m3dDocumentC::explodeFeaturePatterns(bool recursive) {
    if (const documentBindingC document{*this}) document->explodeFeaturePatterns(recursive);
}

void m3dDocumentC::convertBodyFeatures(bool recursive) {
    if (const documentBindingC document{*this}) document->convertBodyFeatures(recursive);
}

void m3dDocumentC::convertSweepFeatures(bool recursive) {
    if (const documentBindingC document{*this}) document->convertSweepFeatures(recursive);
}

void m3dDocumentC::explodeDraftedExtrusions(bool recursive) {
    if (const documentBindingC document{*this}) document->explodeDraftedExtrusions(recursive);
}

m3dDocAttrC m3dDocumentC::getAttributes() {
    if (const documentBindingC document{*this}) return document->getAttributes();
    return {};
}

m3dDocPrefsC m3dDocumentC::getPreferences() {
    if (const documentBindingC document{*this}) return document->getPreferences();
    return {};
}

// Counts unsigned so that passing the largest int32_t wraps instead of being undefined. Starting
// at 5 with three nodes sets 5, 6 and 7 and answers 7; an empty list answers start - 1. A document
// listed twice is set twice and keeps the later number.
int32_t m3dDocumentC::numberDocuments(int32_t start) {
    auto next = uint32_t(start);
    for (const metaTreePtrT node : getDocumentNodes()) m3dDocumentC(node).setDocNr(int32_t(next++));
    return int32_t(next - 1);
}

// The first match in list order wins, so asking for 0 gives the first document without a number.
// The result is unbound when nothing matches.
metaTreePtrT m3dDocumentC::findDocumentNode(int32_t number) const {
    for (const metaTreePtrT node : getDocumentNodes())
        if (m3dDocumentC(node).getDocNr() == number) return node;
    return {};
}

// Defined here because the header only declares m3dConnectionsC, and the child templates need the
// complete type.
bool m3dDocumentC::hasConnections() const { return hasChild<m3dConnectionsC>(); }

m3dConnectionsC m3dDocumentC::getConnections() { return child<m3dConnectionsC>(); }
