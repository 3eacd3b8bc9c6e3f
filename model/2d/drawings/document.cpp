/*
 * Sends each document operation on to the class registered for the node's tag, so that callers can
 * work through a plain view. Drawings and figures override all seven operations, which makes the
 * forwarded call land in their own code instead of coming back here.
 */
#include "model/2d/drawings/document.h"

#include "model/core/registry.h"

namespace {

using document2dBindingC = metaObjectInterfaceBindingT<m2dDocumentC>;

} // namespace

int32_t m2dDocumentC::toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags) {
    if (document2dBindingC document{*this}) return document->toLinesAndArcs(mode, tags);
    return 0;
}

void m2dDocumentC::setUnitBase(double unitBase) {
    if (document2dBindingC document{*this}) document->setUnitBase(unitBase);
}

metaNodeListC m2dDocumentC::getDocumentNodes() {
    if (document2dBindingC document{*this}) return document->getDocumentNodes();
    return {};
}

bool m2dDocumentC::getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) {
    if (document2dBindingC document{*this}) return document->getBoundingBox(min, max);
    // Both corners stay as the caller passed them, so the result has to be checked before they are
    // used.
    return false;
}

void m2dDocumentC::scale(double factor) {
    if (document2dBindingC document{*this}) document->scale(factor);
}

m2dDocAttrC m2dDocumentC::getAttributes() {
    if (document2dBindingC document{*this}) return document->getAttributes();
    return {};
}

m2dDocPrefsC m2dDocumentC::getPreferences() {
    if (document2dBindingC document{*this}) return document->getPreferences();
    return {};
}
