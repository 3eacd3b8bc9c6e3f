/*
 * Scales, moves and reverses a drilling by rewriting the numbers and axes in its child nodes.
 * Scaling and transforming go to the base class first, which takes along annotations and history,
 * and then to the bore itself. Both end in the same scaling of lengths; angles stay as they are.
 */
#include "model/3d/features/drilling.h"

#include "model/3d/base/placement.h"
#include "model/core/registry.h"

namespace {

// Scaling and transforming are reached through the first interface, the other virtual calls
// through the second.
const bool drillingRegistered =
    registerClass<m3dFeatDrillingC, m3dGeomOpBaseC>() && registerClass<m3dFeatDrillingC, m3dFeatGenC>();

// A key without a child is passed over, so scaling writes nothing for a counterbore or countersink
// that isn't there.
template<keyS... Keys>
void scaleThosePresent(m3dFeatDrillingC& drilling, double factor) {
    ((drilling.hasChild<Keys>() ? drilling.setNumber<Keys>(drilling.getNumber<Keys>() * factor) : void()), ...);
}

void scaleBore(m3dFeatDrillingC& drilling, double factor) {
    drilling.setDepth(drilling.getDepth() * factor);
    drilling.setDiameter(drilling.getDiameter() * factor);
    drilling.setStartPoint(drilling.getStartPoint() * factor);
    scaleThosePresent<"COUNTERBOREDEPTH", "COUNTERBOREDIAMETER", "COUNTERSINKDEPTH", "ENDCOUNTERSINKDEPTH",
                      "ENDCOUNTERBOREDEPTH", "ENDCOUNTERBOREDIAMETER">(drilling, factor);
}

// It keeps the length 1; one of no length can't be turned, and stays.
void turnBoreAxis(metaObjPoint3dC axis, const mMatrixT<4>& matrix) {
    const mVectorT<3> bottomRow(matrix[3], matrix[7], matrix[11]);
    mVectorT<3> turned = matrix.transformDirection(axis.getVector()) + bottomRow;
    if (std::isnormal(turned.length())) axis.set(turned.setLength(1.0));
}

template<keyS Start, keyS End>
void swapBoreEnds(m3dFeatDrillingC& drilling) {
    const double atStart = drilling.getNumber<Start>();
    drilling.setNumber<Start>(drilling.getNumber<End>());
    drilling.setNumber<End>(atStart);
}

} // namespace

mMatrixT<4> m3dFeatDrillingC::getPlacement() {
    const mVectorT<3> across = getOrientation(), along = getDirection();
    // Direction (0, 0, 1) and orientation (1, 0, 0) give the second axis (0, 1, 0).
    return makePlacement(getStartPoint(), across, along.cross(across));
}

void m3dFeatDrillingC::reverse() {
    const mVectorT<3> start = getStartPoint(), along = getDirection();
    // Start (0, 0, 0), direction (0, 0, 1) and depth 10 become start (0, 0, 10) and direction (0,
    // 0, -1).
    setStartPoint(start + along * getDepth());
    setDirection(-along);
    // With both axes negated, their cross product, the placement's second axis, stays the same.
    setOrientation(-getOrientation());
    setInverted(getInverted() == 0);
    swapBoreEnds<"COUNTERBOREDEPTH", "ENDCOUNTERBOREDEPTH">(*this);
    swapBoreEnds<"COUNTERBOREDIAMETER", "ENDCOUNTERBOREDIAMETER">(*this);
    swapBoreEnds<"COUNTERSINKDEPTH", "ENDCOUNTERSINKDEPTH">(*this);
    swapBoreEnds<"COUNTERSINKANGLE", "ENDCOUNTERSINKANGLE">(*this);
}

int m3dFeatDrillingC::scale(double factor) {
    m3dFeatGenC::scale(factor);
    scaleBore(*this, factor);
    return 1;
}

int m3dFeatDrillingC::transform(const mMatrixT<4>& matrix) {
    m3dFeatGenC::transform(matrix);
    getStartPointObject().transform(matrix);
    turnBoreAxis(getDirectionObject(), matrix);
    turnBoreAxis(getOrientationObject(), matrix);
    // The start point has been through the matrix by now, and is multiplied like the lengths.
    scaleBore(*this, matrix.scaleElement());
    return 1;
}
