/*
 * Derives cylinders from bodies that are made of a sketch, and keeps a body's parameters and its
 * link to the sketch right when it is scaled, mirrored or renamed. An extrusion yields cylinders
 * for its circular loops, a rotation one that encloses the sketch's bounding box. The body stores
 * just the sketch's name and looks the sketch up in its list, so a new name has to be written here
 * as well. Value and direction share one list of three numbers, which is why each setter reads the
 * rest before it writes.
 */
#include "model/3d/features/body.h"

#include "model/3d/base/placement.h"
#include "model/core/registry.h"

#include <optional>

namespace {

const bool bodiesRegistered = registerClasses<m3dGeomOpBaseC, m3dFeatBaseC, m3dFeatCutC>() &&
                              registerClasses<m3dFeatGenC, m3dFeatBaseC, m3dFeatCutC>();

// A half disc on the line through `a` and `b`.
bool isSphereProfile(const m3dSketchC& sketch, const mVectorT<2>& a, const mVectorT<2>& b) {
    const m3dLoopC loop = sketch.getLoop(0);
    if (sketch.getLoopCount() != 1 || loop.getChildCount() != 2) return false;
    auto arc = loop.findChild<mBaseArc2dC>();
    const auto isOnAxis = [&](const mVectorT<2>& point) { return pointLineDistance2d(point, a, b) < 1e-6; };
    mVectorT<2> center;
    // With its centre and both ends on the axis, the arc is half a circle and sweeps out a ball,
    // which no cylinder should stand for. The tolerance is absolute, in the sketch's units.
    return findArcCenter(arc, center) && isOnAxis(center) && isOnAxis(arc.getStartPoint()) &&
           isOnAxis(arc.getEndPoint());
}

std::optional<m3dCylinderInfoS> cylinderAroundRotation(m3dSketchC& sketch) {
    mVectorT<2> a, b, low, high;
    // `std::isnormal` turns away a centre line of zero, infinite or undefined length, which would
    // give the projections below no direction.
    if (!sketch.isSketch() || !sketch.getCenterLinePoints(a, b) || !std::isnormal((b - a).length()) ||
        isSphereProfile(sketch, a, b) || !sketch.getBoundingBox2d(low, high))
        return {};

    // The corners go round the box, so 0 and 2, like 1 and 3, are opposite. Take a box from (1, 0)
    // to (3, 5) turned about the y axis: the feet lie at heights 0, 5, 5 and 0, and the radius is
    // 3. The diagonals tie, so the second is used, and the cylinder runs from height 5 to 0 with
    // diameter 6.
    const mVectorT<2> corners[] = {low, {low.x(), high.y()}, high, {high.x(), low.y()}};
    mVectorT<2> feet[4];
    double radius = 0;
    for (std::size_t i = 0; i < 4; ++i) {
        feet[i] = projectPointOnLine2d(corners[i], a, b);
        radius = maxOf((corners[i] - feet[i]).length(), radius);
    }
    // The diagonal that reaches further along the axis.
    const std::size_t from = (feet[0] - feet[2]).length() > (feet[1] - feet[3]).length() ? 0 : 1;
    const mMatrixT<4> placement = sketch.getMatrix();
    return m3dCylinderInfoS(placement.transformPoint2d(feet[from]), placement.transformPoint2d(feet[from + 2]),
                            2 * radius);
}

void collectExtrudedCircles(m3dFeatBodyC& body, m3dSketchC& sketch, m3dCylinderListC& cylinders) {
    const int mode = body.getMode();
    const mMatrixT<4> placement = sketch.getMatrix();
    const mVectorT<3> reach = placement.getZAxis() * body.getParam().getValue();
    const bool skipsFirst = body.hasKey<m3dFeatCutC>() && sketch.getLoopCount() > 1;
    bool first = true;
    sketch.getLoops().forEach([&](const m3dLoopC& loop) {
        mBaseCircle2dC circle = wholeCircleOf(loop);
        // The flag is cleared before the circle is tested. The other way round, a first loop that
        // is no circle would leave it set, and a later circle would be skipped instead.
        if ((std::exchange(first, false) && skipsFirst) || !circle.isValid()) return;
        const mVectorT<3> center = placement.transformPoint2d(circle.getCenter());
        // For a depth of 10 the cylinder goes from 0 to 10 forward, from 0 to -10 reversed, and
        // from -10 to 10 symmetric.
        cylinders.pushBack({mode == m3dFeatParamFieldC::symmetric ? center - reach : center,
                            mode == m3dFeatParamFieldC::reversed ? center - reach : center + reach,
                            2 * circle.getRadius()});
    });
}

} // namespace

mVectorT<3> m3dFeatParamFieldC::getVector() const {
    const mDoubleArrayC values = getValues();
    return values.size() == 3 ? mVectorT<3>(values[0], values[1], values[2]) : mVectorT<3>();
}

void m3dFeatParamFieldC::setValue(double value) {
    const mVectorT<3> values = getVector();
    setVector({value, values.y(), values.z()});
}

int m3dFeatParamFieldC::getMode() const {
    const mVectorT<3> values = getVector();
    // Symmetric wins when both flags are set, and only exactly 1.0 counts as set.
    return values.z() == 1.0 ? symmetric : values.y() == 1.0 ? reversed : forward;
}

bool m3dFeatBodyC::isBody() const { return hasKey<m3dFeatBaseC>() || hasKey<m3dFeatCutC>(); }

int m3dFeatBodyC::scale(double factor) {
    m3dFeatGenC::scale(factor);
    // A depth is a length and grows, an angle does not: scaled by 2, a depth of 10 becomes 20, but
    // a turn of 90 degrees stays.
    if (isExtrude()) getParam().setValue(getParam().getValue() * factor);
    return 1;
}

int m3dFeatBodyC::transform(const mMatrixT<4>& matrix) {
    m3dFeatGenC::transform(matrix);
    if (!isRotate() || !matrix.isLeftHanded()) return 1;
    // In a mirror a turn goes the other way round its axis, which only a full or a symmetric one hides.
    m3dFeatParamFieldC param = getParam();
    if (const int mode = param.getMode(); mode != m3dFeatParamFieldC::symmetric && param.getValue() != 360.0)
        param.setMode(mode == m3dFeatParamFieldC::forward ? m3dFeatParamFieldC::reversed : m3dFeatParamFieldC::forward);
    return 1;
}

int m3dFeatBodyC::collectCylindersOn(m3dSketchC sketch, m3dCylinderListC& cylinders) {
    if (isExtrude()) {
        collectExtrudedCircles(*this, sketch, cylinders);
    } else if (isRotate()) {
        if (const auto cylinder = cylinderAroundRotation(sketch)) cylinders.pushBack(*cylinder);
    }
    // The length of the whole list, including what the caller had in it before.
    return cylinders.count();
}

int m3dFeatBodyC::renameReference(const mzComStringC& oldName, const mzComStringC& newName) {
    const bool named = getUsedSketchName() == oldName;
    if (named) setUsedSketchName(newName);
    return named + renameInHistory(oldName, newName);
}

bool m3dFeatBodyC::isAlignedWith(const mVectorT<3>& direction) {
    m3dSketchC sketch = getSketch();
    if (isExtrude()) return sketch.getMatrix().getZAxis().isParallel(direction) && sketch.isSingleCircle();
    mVectorT<3> start, end;
    return isRotate() && sketch.getCenterLinePoints3d(start, end) && (end - start).isParallel(direction);
}

bool m3dFeatRotateC::getCylinder(mVectorT<3>& start, mVectorT<3>& end, double& diameter) const {
    m3dSketchC sketch = getSketch();
    const std::optional<m3dCylinderInfoS> cylinder = cylinderAroundRotation(sketch);
    // On failure the three outputs keep the values they came with.
    if (!cylinder) return false;
    start = cylinder->start;
    end = cylinder->end;
    diameter = cylinder->diameter;
    return true;
}
