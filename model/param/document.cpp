/*
 * Registers the document class and does the work that concerns whole containers. Scaling changes
 * each location and vector once, however many instances share it, while moving goes through the
 * root model, which copies what it changes. The searches go through a container and answer with a
 * position, the form in which references are stored; that is why takeOver only appends.
 */
#include "model/param/document.h"

#include "model/core/registry.h"

namespace {

const bool paramDocumentRegistered = registerClass<m3dParamDocumentC, m3dDocumentC>();

// If no element passes the test, the position asked for is that of a null node, which gives the -1
// promised to callers.
template<class Element>
int32_t firstPositionIn(const m3dParamContainerT<Element>& container, auto&& test) {
    return container.indexOf(container.template findChildIf<Element>(test).getNode());
}

} // namespace

int m3dParamDocumentC::scale(double factor) {
    getLocationsContainer().forEach([&](m3dParamLocationC& location) { location.scale(factor); });
    // Collected once, so that the descriptions are not searched for each vector. The lookup by []
    // gives a type without a description default invariances.
    auto invariances = getInvariancesByType();
    getFeatureVectorsContainer().forEach(
        [&](m3dParamFeatureVectorC& vector) { vector.scaleElements(factor, invariances[vector.getType()]); });
    return 1;
}

int m3dParamDocumentC::transform(const mMatrixT<4>& matrix) { return getRootModel().transform(matrix); }

void m3dParamDocumentC::setUnitBase(double unitBase, bool) { convertToUnit(*this, unitBase); }

int32_t m3dParamDocumentC::findLocation(int32_t type, const mMatrixT<4>& matrix) {
    // The type is compared first, so a matrix is worked out only for locations of the right type.
    return firstPositionIn(getLocationsContainer(), [&](m3dParamLocationC& location) {
        return location.getType() == type && location.getMatrix().isEqual(matrix, m3dParamTolerance);
    });
}

int32_t m3dParamDocumentC::findLocationByValues(int32_t type, const std::vector<double>& values) {
    m3dParamElementsS wanted, held;
    wanted.doubles = values;
    return firstPositionIn(getLocationsContainer(), [&](m3dParamLocationC& location) {
        if (location.getType() != type) return false;
        held.doubles = location.getValues().getValues();
        // The stored values must begin with the wanted ones: 1, 2 finds a location that holds 1,
        // 2, 3, but not the reverse.
        return held.beginWith(wanted);
    });
}

int32_t m3dParamDocumentC::findFeatureVector(const mzComStringC& type, const m3dParamElementsS& elements) {
    return firstPositionIn(getFeatureVectorsContainer(), [&](const m3dParamFeatureVectorC& vector) {
        return vector.getType() == type && vector.getElements().beginWith(elements);
    });
}

std::map<mzComStringC, m3dParamInvariancesS> m3dParamDocumentC::getInvariancesByType() const {
    std::map<mzComStringC, m3dParamInvariancesS> invariances;
    // findChild, unlike child, creates no container, which keeps this const. emplace keeps the
    // first description of a type and ignores later ones.
    findChild<m3dParamFeatureVectorDescsC>().forEach(
        [&](const m3dParamFeatureVectorDescC& desc) { invariances.emplace(desc.getType(), desc.getInvariances()); });
    return invariances;
}

bool m3dParamDocumentC::takeOver(metaTreePtrT container, m3dParamEntityC& element) {
    // Taking a node out of a container would shift the positions behind it.
    if (element.getParent() || !metaObjectC(container).appendChild(element.getNode())) return false;
    // Only after the node is appended; on failure the caller's view still owns it.
    element.setOwner(false);
    return true;
}
