/*
 * Does the work of a single part on its feature list and records, and lets an assembly share it by
 * running the same per-part function on the parts that `forEachPart` finds. For a view, a part
 * hands over its cosmetic sketches, copied into the caller's container and turned to face the view
 * where that is possible, and its cylinders, marked with the part's number. Sketches that patterns
 * repeat exist only once the patterns are exploded, so that is done on a clone and the part keeps
 * its patterns.
 */
#include "model/3d/documents/part.h"

#include "model/2d/shapes/polar.h"
#include "model/3d/base/placement.h"
#include "model/3d/conversions/listConversions.h"
#include "model/3d/documents/assembly.h"
#include "model/3d/features/featureNames.h"
#include "model/3d/features/patternExpansion.h"
#include "model/3d/features/sketch.h"
#include "model/3d/recognition/drillingDetection.h"
#include "model/core/registry.h"

#include <optional>

namespace {

const bool partRegistered = registerClass<m3dPartC, m3dGeomOpBaseC>() && registerClass<m3dPartC, m3dDocumentC>();

// The right-handed turn about the axis that carries `from` onto `to`, both at right angles to it, in degrees.
double angleAboutAxis(const mVectorT<3>& axis, mVectorT<3> from, mVectorT<3> to) {
    // With all three at unit length, the first product is the cosine and the second the sine of
    // the turn. For the axis z, `from` x and `to` y they are 0 and 1, which is 90 degrees.
    from.setLength(1.0);
    to.setLength(1.0);
    return degreesOfDirection({to.dot(from), to.dot(axis.cross(from))});
}

std::optional<mMatrixT<4>> placementFacing(const mVectorT<3>& viewAxis, m3dAnnotationCosSketchC& sketch) {
    const mMatrixT<4> placement = sketch.getMatrix();
    // A normal that points straight against the view counts as facing it too, so such a sketch
    // keeps its placement.
    if (std::abs(placement.getZAxis().dot(viewAxis)) >= parallelCosine) return placement;
    if (!sketch.hasCenterLine()) return {};

    mVectorT<3> start, end;
    sketch.getCenterLinePoints3d(start, end);
    const mVectorT<3> axis = (end - start).setLength(1.0);
    const double angle = angleAboutAxis(axis, placement.getZAxis(), viewAxis);
    // A turn about the centre line can bring the normal onto the view axis only if the two lines
    // are at right angles; any other sketch is left out.
    if (std::isnan(angle) || std::abs(axis.dot(viewAxis)) > perpendicularCosine) return {};
    // The rotation stands on the left and so acts after the placement, in the part's coordinates,
    // where the centre line was measured.
    return makeRotation(start, axis, angle) * placement;
}

void copySketchesFacing(const mVectorT<3>& viewAxis, m3dPartC& part, metaObjKeyContainerC& target) {
    for (m3dAnnotationCosSketchC& sketch : part.gatherCosmeticSketches()) {
        if (const auto placement = placementFacing(viewAxis, sketch)) {
            m3dCosSketchRetC copy(target.appendChild(sketch.getNode(), true));
            copy.setMatrix(*placement);
            copy.setOwnerPartNr(part.getDocNr());
        }
    }
}

int32_t explodePatternsIn(const m3dPartItemsC& items) {
    expandPatterns(items);
    // The names are gathered after `expandPatterns`, from the list as that leaves it, and one
    // collection serves all patterns in turn.
    m3dFeatureNamesC names(items);
    int32_t count = 0;
    items.forEachChildByKey<m3dFeatPatternC>(
        [&](m3dFeatPatternC& pattern) { count += pattern.explodeWith(names) != 0; });
    return count;
}

} // namespace

m3dPartExprRefC m3dPartExprRefListC::findByTarget(metaTreePtrT target) const {
    return findChildByKeyIf<m3dPartExprRefC>(
        [&](m3dPartExprRefC& each) { return each.getReference().getTargetNode() == target; });
}

int m3dPartC::applyDetailLevel(const mzComStringC& level) {
    m3dPartDetailLevelEntryC entry = getDetailLevel().getEntry(level);
    if (!entry.isValid()) return 0;
    for (const mzComStringC& name : entry.getExcludeList().getAll()) getItems().findByName(name).getNode().destroy();
    // Comes last, because the loop above takes its names from one of these entries.
    getDetailLevel().getEntries().removeAll();
    return 1;
}

void m3dPartC::swapBaseAndCut() { ::swapBaseAndCut(getItems()); }

metaBlockArrayT<m3dAnnotationCosSketchC> m3dPartC::gatherCosmeticSketches() {
    metaBlockArrayT<m3dAnnotationCosSketchC> sketches;
    const auto gather = [&](const metaObjectVirtualDataBaseC& owner) {
        sketches.appendAll(
            owner.findChild<m3dAnnotationSetsC>().findChild<m3dAnnotationSetCosmeticDrawsC>().getCosmeticSketches());
    };
    gather(*this);
    getItems().forEach(gather);
    return sketches;
}

metaBlockArrayT<m3dAnnotationCosSketchC> m3dPartC::getSketchCosmeticSketches(m3dSketchC& sketch) {
    if (!sketch.isSketch()) return {};
    return sketch.getCosmeticSketches();
}

void m3dPartC::scaleContent(double factor, bool withGeomRepresentations) {
    if (factor == 1) return;
    getItems().scale(factor);
    // `findChild` leaves a part without construction items as it is, whereas
    // `getConstructionItems` would create the list.
    findChild<m3dPartConstructionItemsC>().scale(factor);
    scaleRecords(factor, withGeomRepresentations);
}

void m3dPartC::transformContent(const mMatrixT<4>& matrix) {
    getItems().transform(matrix);
    transformRecords(matrix);
    findChild<mGeomRepresentationsC>().transformAll(matrix);
}

void m3dPartC::collectCosmeticSketches(const mMatrixT<4>& view, metaObjKeyContainerC& target) {
    if (!getItems().hasChild<m3dFeatPatternC>()) return copySketchesFacing(view.getZAxis(), *this, target);
    m3dPartC exploded(cloneNode(), true);
    // A pattern of patterns takes a round for each level. Among namesakes in histories it may have no last level.
    metaNodeCompareKeyC isPattern(classKeyOf<m3dFeatPatternC>());
    // The patterns counted before the first round cap the rounds: with three of them the loop runs
    // three times at most, and ends sooner when a round explodes none.
    int32_t levels = countNodes(exploded.getItems().getFirst(), isPattern, UINT32_MAX);
    while (levels-- > 0 && explodePatterns(exploded) > 0) {
    }
    copySketchesFacing(view.getZAxis(), exploded, target);
}

void m3dPartC::collectCylinders(const mMatrixT<4>& view, m3dCylinderListC& cylinders, uint32_t unfiltered) {
    // Collected apart, since `cylinders` may already hold those of other parts, which must keep
    // their own numbers.
    m3dCylinderListC own;
    getItems().collectCylinders(own);
    const int32_t number = getDocNr();
    for (m3dCylinderInfoS& cylinder : own) {
        cylinder.documentNumber = number;
        // With `unfiltered` set, `classifyAxis` is not called at all.
        if (unfiltered || cylinder.classifyAxis(view)) cylinders.pushBack(cylinder);
    }
}

int32_t explodePatterns(const m3dDocumentC& document) {
    int32_t count = 0;
    // `allMembers` does not include `toolDocuments`, so a part held only as a tool keeps its
    // patterns.
    forEachPart(document.getNode(), allMembers, [&](m3dPartC& part) { count += explodePatternsIn(part.getItems()); });
    return count;
}

void detectDrillings(m3dHoleDescriptionS& hole, const m3dDocumentC& document) {
    forEachPart(document.getNode(), allMembers, [&](m3dPartC& part) { detectDrillingsInPart(hole, part); });
}

void detectDrillingsInAssembly(m3dHoleDescriptionS& hole, const m3dAsmC& assembly) { detectDrillings(hole, assembly); }

void detectDrillingsInPart(m3dHoleDescriptionS& hole, m3dPartC& part) {
    const m3dPartItemsC items = part.getItems();
    detectDrillingsInList(hole, items, part.isNegative());
}
