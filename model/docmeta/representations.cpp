/*
 * Carries changes of a document's geometry over to the other forms in which it is kept. A call on
 * a plain view of a representation goes through a binding to the class registered for its node,
 * and the list repeats such calls over its entries or searches them by content key or format name.
 * New file content is loaded and filled in before it joins the tree, and only then does the old
 * content go.
 */
#include "model/docmeta/representations.h"

#include "model/core/registry.h"

namespace {

using representationBindingC = metaObjectInterfaceBindingT<mGeomRepresentationC>;

const bool altFormatRegistered = registerClass<mGeomRepAltFormatC, mGeomRepresentationC>();

} // namespace

bool mGeomRepresentationC::scale(double factor) {
    const representationBindingC representation{*this};
    // False both without a bound class and when that class reports that it could not scale.
    return representation && representation->scale(factor);
}

bool mGeomRepresentationC::transform(const mMatrixT<4>& matrix) {
    const representationBindingC representation{*this};
    return representation && representation->transform(matrix);
}

void mGeomRepresentationC::setUnitBase(double unitBase, bool withDocuments) {
    if (const representationBindingC representation{*this}) representation->setUnitBase(unitBase, withDocuments);
}

metaObjectC mGeomRepresentationC::getContent() const {
    if (const representationBindingC representation{*this}) return representation->getContent();
    return {};
}

bool mGeomRepAltFormatC::setContent(const mzComStringC& path, const mzComStringC& fileName,
                                    const mzComStringC& formatName, const mzComStringC& formatVersion,
                                    const mzComStringC& formatOptions) {
    auto content = createNew<mGeomRepAltFormatContentC>();
    if (!content.loadFile(path)) return false;
    content.setFormatName(formatName);
    content.setFormatVersion(formatVersion);
    content.setFormatOptions(formatOptions);
    content.setFileName(fileName);

    if (!appendChild(content.getNode())) return false;
    // From here the tree holds the node, so the view must not take it away at its end. The new
    // content was appended last; the loop below drops older ones until the first that getContent
    // finds is the new one.
    content.setOwner(false);
    while (getContent().getNode() != content.getNode()) removeChild<mGeomRepAltFormatContentC>();
    return true;
}

bool mGeomRepresentationsC::scaleAll(double factor) {
    // The single results are dropped, so one entry that cannot follow does not keep the rest from
    // being scaled. A caller that needs to know must ask each entry.
    forEach([&](mGeomRepresentationC& each) { each.scale(factor); });
    return true;
}

bool mGeomRepresentationsC::transformAll(const mMatrixT<4>& matrix) {
    forEach([&](mGeomRepresentationC& each) { each.transform(matrix); });
    return true;
}

void mGeomRepresentationsC::setUnitBaseAll(double unitBase, bool withDocuments) {
    forEach([&](mGeomRepresentationC& each) { each.setUnitBase(unitBase, withDocuments); });
}

mGeomRepresentationC mGeomRepresentationsC::findByContentKey(const mzComStringC& key) const {
    return findChildIf<mGeomRepresentationC>(
        [&](const mGeomRepresentationC& each) { return each.getContentKey() == key; });
}

mGeomRepAltFormatC mGeomRepresentationsC::findAltFormat(const mzComStringC& formatName) const {
    return findChildByKeyIf<mGeomRepAltFormatC>([&](const mGeomRepAltFormatC& each) {
        const auto content = viewAs<mGeomRepAltFormatContentC>(each.getContent());
        // An entry without content is no match, not even for an empty name.
        return content.isValid() && content.getFormatName().compare(formatName, ignoreCase) == 0;
    });
}
