/*
 * Gives features of different classes their common behaviour. A question that depends on the class
 * goes to the one that is registered for the tag, and the plain answer behind it serves a tag
 * without one. Scaling and transforming are not handed on; they reach the annotations and the
 * history from here. The face colour is kept as a class instance, written out as text in an
 * annotation.
 */
#include "model/3d/features/feature.h"

#include "model/3d/features/pattern.h"
#include "model/core/classes/classInstance.h"
#include "model/core/registry.h"

namespace {

using featureBindingC = metaObjectInterfaceBindingT<m3dFeatGenC>;

constexpr const char* faceColorClass = "SYS_FaceAttributeColor";
constexpr const char* faceColorComponents[] = {"R", "G", "B"};

} // namespace

m3dFeatureBaseCollectionC m3dFeatGenC::getOwningList() const { return m3dFeatureBaseCollectionC(getParent()); }

m3dFeatPatternC m3dFeatGenC::getReferencingPattern() const {
    const mzComStringC name = getName();
    // Otherwise a pattern without a base name would match a nameless feature.
    if (name.isEmpty()) return {};
    return getOwningList().findChildByKeyIf<m3dFeatPatternC>(
        [&](const m3dFeatPatternC& pattern) { return pattern.getBaseName() == name; });
}

int m3dFeatGenC::scale(double factor) {
    findChild<m3dAnnotationSetsC>().scale(factor);
    // Asked first, because getting the history creates it when it is missing.
    if (hasAlternateHistory()) getAlternateHistory().scale(factor);
    return 1;
}

int m3dFeatGenC::transform(const mMatrixT<4>& matrix) {
    findChild<m3dAnnotationSetsC>().transform(matrix);
    if (hasAlternateHistory()) getAlternateHistory().transform(matrix);
    return 1;
}

int m3dFeatGenC::collectCylinders(m3dCylinderListC& cylinders) {
    if (const featureBindingC feature{*this}) return feature->collectCylinders(cylinders);
    return 0;
}

int m3dFeatGenC::getSolidOperation() {
    if (const featureBindingC feature{*this}) return feature->getSolidOperation();
    return noSolidOperation;
}

int m3dFeatGenC::explodeWith(m3dFeatureNamesC& names) {
    if (const featureBindingC feature{*this}) return feature->explodeWith(names);
    // Having nothing to explode counts as success.
    return 1;
}

int m3dFeatGenC::getReferencedNames(m3dNameListC& names) {
    if (const featureBindingC feature{*this}) return feature->getReferencedNames(names);
    return 1;
}

int m3dFeatGenC::renameReference(const mzComStringC& oldName, const mzComStringC& newName) {
    if (const featureBindingC feature{*this}) return feature->renameReference(oldName, newName);
    // Without a registered class, only the stored history is searched for references.
    return renameInHistory(oldName, newName);
}

bool m3dFeatGenC::isAlignedWith(const mVectorT<3>& direction) {
    if (const featureBindingC feature{*this}) return feature->isAlignedWith(direction);
    return false;
}

m3dFeatAlternateHistoryC m3dFeatGenC::getAlternateHistory() {
    if (const featureBindingC feature{*this}) return feature->getAlternateHistory();
    return child<m3dFeatAlternateHistoryC>();
}

bool m3dFeatGenC::hasAlternateHistory() {
    if (const featureBindingC feature{*this}) return feature->hasAlternateHistory();
    return hasChild<m3dFeatAlternateHistoryC>();
}

int m3dFeatGenC::renameInHistory(const mzComStringC& oldName, const mzComStringC& newName) {
    // As it is stored: an expansion that was built half way through a renaming would miss its base.
    auto history = findChild<m3dFeatAlternateHistoryC>();
    // In a history with a feature of that name, such as a drilling's copy of a sketch, the name means that one.
    if (!history.isValid() || history.findStoredByName(oldName).isValid()) return 0;
    // The items of the history end their own renaming here again, so nested histories are reached
    // level by level.
    return history.renameReferences(oldName, newName);
}

bool m3dFeatGenC::getFaceColor(mVectorT<3>& color) const {
    const m3dAnnotationListC colors = findChild<m3dAnnotationSetsC>().findByClassName(faceColorClass);
    // Two records would leave open which one counts, so they are refused just as none is, and the
    // caller's colour stays untouched.
    if (colors.size() != 1) return false;
    mRCClassInstanceC record = colors[0].readRecord();
    const mRCClassInstancePropertiesC properties = record.getProperties();
    // The components are found by name, so their order in the record doesn't matter.
    for (std::size_t i = 0; i < 3; ++i)
        color[i] = properties.findChildWith<mRCClassInstanceDoublePropertyC, "NAME">(faceColorComponents[i]).getValue();
    return true;
}

void m3dFeatGenC::setFaceColor(const mVectorT<3>& color) {
    using componentC = mRCClassInstanceDoublePropertyC;
    mRCClassInstanceC record = mRCClassInstanceC::create();
    record.setName(faceColorClass);
    for (std::size_t i = 0; i < 3; ++i) {
        const auto component = record.getProperties().findOrAdd(faceColorComponents[i], classKeyOf<componentC>());
        viewAs<componentC>(component).setValue(color[i]);
    }
    // The old colour goes before the new one is added, since getFaceColor refuses more than one
    // record.
    removeFaceColor();
    getAnnotationSets().child<m3dAnnotationSetFeatureC>().add<m3dAnnotationFeatureC>().setFacd(record.toString());
}

bool m3dFeatGenC::removeFaceColor() {
    const auto set = findChild<m3dAnnotationSetsC>().child<m3dAnnotationSetFeatureC>();
    // The matches are gathered before the first is destroyed. A colour that stands in another set
    // is not among them, and stays.
    const m3dAnnotationListC colors = set.findByClassName(faceColorClass);
    for (const m3dAnnotationC& color : colors) color.getNode().destroy();
    return !colors.empty();
}
