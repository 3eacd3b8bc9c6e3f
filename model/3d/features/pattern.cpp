/*
 * Finds what a pattern repeats, compares its sketch with that of its base, and scales, moves,
 * renames and explodes it. Bases are looked up by name in the list that owns the pattern, through
 * a names object that is made for one call or handed in by the caller. The copies follow from the
 * base and the sketch, so scaling and moving drop them instead of changing them.
 */
#include "model/3d/features/pattern.h"

#include "model/3d/base/placement.h"
#include "model/3d/features/body.h"
#include "model/3d/features/featureNames.h"
#include "model/3d/features/patternExpansion.h"
#include "model/3d/features/sweep.h"
#include "model/core/documents.h"
#include "model/core/registry.h"
#include "model/core/visits.h"

namespace {

const bool patternRegistered =
    registerClasses<m3dGeomOpBaseC, m3dFeatPatternC, m3dFeatPatternSketchC, m3dFeatPatternBaseFeatC>() &&
    registerClass<m3dFeatPatternC, m3dFeatGenC>();

// With a Z axis of unit length the dot product is the distance from the plane: for Z (0, 0, 1) and
// origin (0, 0, 5), the point (3, 4, 5) gives 0 and lies in it.
bool liesInPlaneOf(const mMatrixT<4>& placement, const mVectorT<3>& point) {
    return std::abs(placement.getZAxis().dot(point - placement.getTranslation())) < negligibleLength;
}

} // namespace

int m3dFeatPatternSketchC::scale(double factor) {
    m3dSketchBaseC::scale(factor);
    getLoops().scale(factor);
    getPoints().scale(factor);
    findChild<m3dFeatPatternRotCenterPointC>().scale(factor);
    return 1;
}

int m3dFeatPatternSketchC::transform(const mMatrixT<4>& matrix) {
    // Loops, points and centre are relative to the placement and move with it. Only where
    // movePlacement answers true must they be mirrored within the sketch as well.
    if (movePlacement(matrix)) {
        getLoops().transform(sketchMirror);
        getPoints().transform(sketchMirror);
        findChild<m3dFeatPatternRotCenterPointC>().transform(sketchMirror);
    }
    findChild<m3dSketchOnC>().transform(matrix);
    return 1;
}

m3dFeatGenC m3dFeatPatternC::getBaseFeature() {
    return m3dFeatureNamesC(getOwningList()).findBaseFor(*this, getBaseName());
}

m3dFeatGenC m3dFeatPatternC::getRepeatedFeature() {
    m3dFeatureNamesC names(getOwningList());
    return getRepeatedFeature(names);
}

// Follows base names until something other than a pattern turns up: a pattern of a pattern of a
// body gives the body. The visits end a ring, such as two patterns that repeat each other, with an
// invalid feature.
m3dFeatGenC m3dFeatPatternC::getRepeatedFeature(m3dFeatureNamesC& names) {
    metaVisitsC visits;
    auto feature = viewAs<m3dFeatPatternC>(*this);
    do {
        if (!visits.enter(feature.getNode())) return {};
        feature.attach(names.findBaseFor(feature, feature.getBaseName()).getNode());
    } while (feature.isPattern());
    return viewAs<m3dFeatGenC>(feature);
}

m3dSketchC m3dFeatPatternC::getBaseSketch() {
    m3dFeatureNamesC names(getOwningList());
    const auto base = viewAs<m3dFeatBodyC>(names.findBaseFor(*this, getBaseName()));
    mzComStringC name;
    if (base.isBody())
        name = base.getUsedSketchName();
    else if (base.hasKey<m3dFeatSweepC>())
        name = viewAs<m3dFeatSweepC>(base).getSketchList().getAt(0);
    // The base may lie in a history that has its own sketch of that name, so the name is resolved
    // from the base and not from this pattern.
    return names.findSketchFor(base, name);
}

bool m3dFeatPatternC::isBaseSketchParallel() {
    return getBaseSketch().getMatrix().getZAxis().isParallel(getPatternSketch().getMatrix().getZAxis());
}

// Once the planes are parallel, a single point decides, here the origin of the base's sketch.
bool m3dFeatPatternC::isBaseSketchCoplanar() {
    return isBaseSketchParallel() &&
           liesInPlaneOf(getPatternSketch().getMatrix(), getBaseSketch().getMatrix().getTranslation());
}

bool m3dFeatPatternC::isBaseSketchPerpendicular() {
    return std::abs(getBaseSketch().getMatrix().getZAxis().dot(getPatternSketch().getMatrix().getZAxis())) < 1e-10;
}

// Opposite axes give -1 and fail. The bound lets unit axes differ by about 0.08 degrees.
bool m3dFeatPatternC::isBaseSketchCodirectional() {
    return getBaseSketch().getMatrix().getZAxis().dot(getPatternSketch().getMatrix().getZAxis()) > 0.999999;
}

bool m3dFeatPatternC::isBasePointOnSketchPlane() {
    return liesInPlaneOf(getPatternSketch().getMatrix(), getPatternBaseFeat().getPoint().getVector());
}

bool m3dFeatPatternC::isBaseFeatureAligned() {
    return getBaseFeature().isAlignedWith(getPatternSketch().getMatrix().getZAxis());
}

bool m3dFeatPatternC::getFaceColor(mVectorT<3>& color) {
    return m3dFeatGenC::getFaceColor(color) || getBaseFeature().getFaceColor(color);
}

int m3dFeatPatternC::scale(double factor) {
    findChild<m3dAnnotationSetsC>().scale(factor);
    dropExpansion();
    getPatternBaseFeat().scale(factor);
    return getPatternSketch().scale(factor);
}

int m3dFeatPatternC::transform(const mMatrixT<4>& matrix) {
    findChild<m3dAnnotationSetsC>().transform(matrix);
    dropExpansion();
    getPatternBaseFeat().transform(matrix);
    return getPatternSketch().transform(matrix);
}

int m3dFeatPatternC::collectCylinders(m3dCylinderListC& cylinders) {
    return getAlternateHistory().collectCylinders(cylinders);
}

// Asks the end of the chain, since the direct base may be a pattern itself.
int m3dFeatPatternC::getSolidOperation() { return getRepeatedFeature().getSolidOperation(); }

// Puts the copies into the list in place of the pattern. One with a base and an empty sketch
// simply goes, while one with points but no copies stays, and the answer is 0.
int m3dFeatPatternC::explodeWith(m3dFeatureNamesC& names) {
    if (!isPartDocument(getOwningList().getParent())) return 0;
    names.expand(*this);
    // Nothing is the right replacement only for a pattern that has its base and no point.
    if (!findChild<m3dFeatAlternateHistoryC>().getFirst() &&
        (getPatternSketch().getPoints().getCount() > 0 || !names.findBaseFor(*this, getBaseName()).isValid()))
        return 0;

    // The copies are placed in front of this item, so it must still be in the list here. The
    // update comes after the unlinking, so that the caller's names object forgets the pattern.
    names.moveHistoryOut(*this);
    const int done = unlink();
    names.update(*this);
    return done;
}

// Gives the name of the feature found and not the stored one, so even this query may build
// expansions.
int m3dFeatPatternC::getReferencedNames(m3dNameListC& names) {
    names.pushBack(getBaseFeature().getName());
    return 1;
}

// A matching base counts as 1, and what the sketch's plane reference and the history report is
// added to it.
int m3dFeatPatternC::renameReference(const mzComStringC& oldName, const mzComStringC& newName) {
    const bool isBase = getBaseName() == oldName;
    if (isBase) getPatternBaseFeat().setName(newName);
    const int own = isBase + getPatternSketch().renamePlaneReference(oldName, newName);
    return own + renameInHistory(oldName, newName);
}

m3dFeatAlternateHistoryC m3dFeatPatternC::getAlternateHistory() {
    return getExpandedHistory(viewAs<m3dFeatPatternC>(*this));
}
