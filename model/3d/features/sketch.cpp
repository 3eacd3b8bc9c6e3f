/*
 * Works on a sketch, which joins loops of flat shapes, an optional centre line, a placement matrix
 * and a support that is a named plane or a face. Moving the part changes the placement alone
 * unless it has to mirror; the flat coordinates are then mirrored too, so that the drawing keeps
 * its place in space. The work along the centre line goes through one helper whose comparisons
 * fail when there is no axis. Names of planes and features are references that the rename methods
 * follow.
 */
#include "model/3d/features/sketch.h"

#include "model/3d/base/placement.h"
#include "model/3d/features/body.h"
#include "model/3d/features/pattern.h"
#include "model/core/registry.h"

#include <optional>

namespace {

// The sketch is registered for both of its base classes. With `&&` a registration that fails stops
// those after it.
const bool sketchRegistered = registerClass<m3dSketchC, m3dGeomOpBaseC, m3dFeatGenC>() &&
                              registerClass<m3dSketchC, m3dFeatGenC>() && registerClass<m3dSketchOnC, m3dGeomOpBaseC>();

// A missing centre line has no length, like a damaged one: every distance from it is NaN, and so never near.
struct sketchAxisS {
    explicit sketchAxisS(const m3dSketchBaseC& sketch) { sketch.getCenterLinePoints(a, b); }

    double distanceOf(const mVectorT<2>& point) const { return pointLineDistance2d(point, a, b); }
    // One end is enough once the directions agree, because a line parallel to the axis has the
    // same distance from it everywhere.
    bool carries(mBaseLine2dC line) const {
        const mVectorT<2> start = line.getStartPoint();
        return (line.getEndPoint() - start).isParallel(b - a) && distanceOf(start) <= negligibleLength;
    }
    // The comparison is strict: with a tolerance of 0.01 a point at 0.004 moves to its foot on the
    // axis, and one at exactly 0.01 stays. A distance of NaN leaves the point as it is.
    mVectorT<2> snap(const mVectorT<2>& point, double tolerance) const {
        return distanceOf(point) < tolerance ? projectPointOnLine2d(point, a, b) : point;
    }

    mVectorT<2> a, b;
};

// Visits the lines of the loops only; the centre line and the shape collection are left out.
void forEachSketchLine(const m3dSketchBaseC& sketch, auto&& action) {
    sketch.getLoops().forEach([&](const m3dLoopC& loop) { loop.forEachChildByKey<m3dLineC>(action); });
}

} // namespace

mBaseCircle2dC wholeCircleOf(const m3dLoopC& loop) {
    const mBaseCircle2dC circle(loop.getFirst());
    return circle.hasKey<mBaseCircle2dC>() && !circle.getNode().nextSibling() ? circle : mBaseCircle2dC();
}

bool findArcCenter(mBaseArc2dC& arc, mVectorT<2>& center) {
    return arc.hasKey<mBaseArc2dC>() &&
           circleCenter3Points(arc.getStartPoint(), arc.getMidPoint(), arc.getEndPoint(), center);
}

// Without the removal the old face would still be reported beside the plane, and `transform` would
// go on moving it.
void m3dSketchOnC::setPlaneName(const mzComStringC& name) {
    removeChild<m3dSketchOnFaceParamC>();
    getPlaneParam().setValue(name);
}

// The direction is left alone, since a positive factor does not turn it.
int m3dSketchOnC::scale(double factor) {
    findChild<m3dSketchOnFaceParamC>().getPointObject().scale(factor);
    return 1;
}

// A plane is known by its name and needs no moving here. A face is given in the part's coordinates
// and has to follow the part.
int m3dSketchOnC::transform(const mMatrixT<4>& matrix) {
    if (!hasFaceParam()) return 1;
    getFaceParam().getPointObject().transform(matrix);
    getFaceParam().getDirectionObject().transform(matrix);
    return 1;
}

// Changes one name at most, so the answer is 0 or 1 and can be added to other counts, as
// `m3dSketchC::renameReference` does.
int m3dSketchBaseC::renamePlaneReference(const mzComStringC& oldName, const mzComStringC& newName) {
    m3dSketchOnC support = getSketchOn();
    if (support.hasPlaneParam() && support.getPlaneName() == oldName)
        support.setPlaneName(newName);
    else if (support.hasFaceParam() && support.getFaceParam().getName() == oldName)
        support.getFaceParam().setName(newName);
    else
        return 0;
    return 1;
}

// The shapes of the shape collection are not among them.
int m3dSketchBaseC::getAllShapes(metaBlockArrayT<mBaseShape2dC>& shapes) const {
    shapes.clear();
    getLoops().forEach([&](const m3dLoopC& loop) {
        loop.forEachChild<mBaseShape2dC>([&](const mBaseShape2dC& shape) { shapes.pushBack(shape); });
    });
    if (hasCenterLine()) shapes.pushBack(viewAs<mBaseShape2dC>(findChild<m3dCenterLineC>()));
    return shapes.count();
}

bool m3dSketchBaseC::getBoundingBox2d(mVectorT<2>& low, mVectorT<2>& high) const {
    // The optional tells "no box yet" from a real box at the origin. Loops with boxes (0,0)-(2,1)
    // and (5,0)-(6,3) give (0,0)-(6,3); a loop without a box is passed over, and the centre line
    // does not count.
    std::optional<mBoxT<2>> all;
    getLoops().forEach([&](const m3dLoopC& loop) {
        mBoxT<2> box;
        if (!loop.getBoundingBox(box.low, box.high)) return;
        if (all) box.enclose(*all);
        all = box;
    });
    if (!all) return false;
    low = all->low;
    high = all->high;
    return true;
}

bool m3dSketchBaseC::isSingleCircle(mVectorT<2>* center, double* radius) const {
    if (getLoopCount() != 1) return false;
    const m3dLoopC loop = getLoop(0);
    // The results are gathered in locals, so `center` and `radius` stay untouched when the answer
    // is false. Either pointer may be null.
    mVectorT<2> middle, otherMiddle;
    double size = 0;
    if (mBaseCircle2dC circle = wholeCircleOf(loop); circle.isValid()) {
        middle = circle.getCenter();
        size = circle.getRadius();
    } else {
        mBaseArc2dC first(loop.getChildAt(0)), second(loop.getChildAt(1));
        if (loop.getChildCount() != 2 || !findArcCenter(first, middle) || !findArcCenter(second, otherMiddle) ||
            !middle.isEqual(otherMiddle, 1e-6))
            return false;
        // The first arc's radius will do: in a closed loop both arcs share their ends, so with one
        // centre they also have one radius.
        size = first.getRadius();
    }
    if (center) *center = middle;
    if (radius) *radius = size;
    return true;
}

void m3dSketchBaseC::mergeCollinearLines() {
    getLoops().forEach([](m3dLoopC& loop) { loop.mergeCollinearLines(); });
}

// Leaves out the centre line because `movePlacement` has already mirrored it when
// `m3dSketchC::transform` calls this. Mirroring it a second time would undo the first.
void m3dSketchBaseC::transformProfile(const mMatrixT<3>& matrix) {
    getLoops().transform(matrix);
    child<m3dSketchShapeCollectionC>().transform(matrix);
}

int m3dSketchBaseC::transformShapes(const mMatrixT<3>& matrix) {
    transformProfile(matrix);
    if (hasCenterLine()) getCenterLine().transform(matrix);
    return 1;
}

bool m3dSketchBaseC::getCenterLinePoints(mVectorT<2>& start, mVectorT<2>& end) const {
    return hasCenterLine() && findChild<m3dCenterLineC>().getEndPoints(start, end);
}

bool m3dSketchBaseC::getCenterLinePoints3d(mVectorT<3>& start, mVectorT<3>& end) {
    // Read into locals first, so that `start` and `end` keep their values when there is no centre
    // line.
    mVectorT<2> a, b;
    if (!getCenterLinePoints(a, b)) return false;
    const mMatrixT<4> placement = getMatrix();
    start = placement.transformPoint2d(a);
    end = placement.transformPoint2d(b);
    return true;
}

bool m3dSketchBaseC::isOnCenterLine(const m3dLineC& line) const {
    return sketchAxisS(*this).carries(viewAs<mBaseLine2dC>(line));
}

metaBlockArrayT<m3dLineC> m3dSketchBaseC::getLinesOnCenterLine() const {
    const sketchAxisS axis(*this);
    metaBlockArrayT<m3dLineC> lines;
    forEachSketchLine(*this, [&](const m3dLineC& line) {
        if (axis.carries(line)) lines.pushBack(line);
    });
    return lines;
}

int m3dSketchBaseC::snapToCenterLine(double tolerance) {
    if (!hasCenterLine()) return 1;
    const sketchAxisS axis(*this);
    forEachSketchLine(*this, [&](m3dLineC& line) {
        // Both ends are worked out before the line is changed, so neither depends on the other's
        // move.
        line.setEndPoints(axis.snap(line.getStartPoint(), tolerance), axis.snap(line.getEndPoint(), tolerance));
    });
    return 1;
}

int m3dSketchBaseC::startLoopsAtCenterLine(double tolerance) {
    const sketchAxisS axis(*this);
    getLoops().forEach([&](m3dLoopC& loop) {
        // Each match replaces the one before, so the last one stays. The loop is then turned by
        // moving its first shape to the end until this line leads: with A B C D and C found, it
        // becomes B C D A, then C D A B. The cyclic order, and so the outline, is kept.
        metaTreePtrT first;
        loop.forEachChildByKey<m3dLineC>([&](m3dLineC& line) {
            if (axis.distanceOf(line.getStartPoint()) < tolerance && axis.distanceOf(line.getEndPoint()) < tolerance)
                first = line.getNode();
        });
        while (first.previousSibling() && loop.appendChild(loop.getFirst())) continue;
    });
    return 1;
}

// The loops and the shape collection are not scaled here; `m3dSketchC::scale` adds them.
int m3dSketchBaseC::scale(double factor) {
    getMatrixObject().scale(factor);
    if (hasCenterLine()) getCenterLine().scale(factor);
    return getSketchOn().scale(factor);
}

bool m3dSketchBaseC::movePlacement(const mMatrixT<4>& matrix) {
    const bool mirrored = moveRightHanded(getMatrixObject(), matrix);
    // Reversing the y axis would carry the line to the other side. Mirrored as well, a point (3,
    // 2) becomes (3, -2) and lies in space where it should.
    if (mirrored && hasCenterLine()) getCenterLine().transform(sketchMirror);
    return mirrored;
}

m3dFeatBodyC m3dSketchC::getUsingBodyFeature() const {
    const m3dFeatureBaseCollectionC list = getOwningList();
    // In a list of another kind the sketch counts as unused, and no names are searched.
    if (!list.hasKey<m3dPartItemsC>()) return {};
    const m3dNameListC users = list.getReferencingNames(getName());
    return users.size() == 1 ? viewAs<m3dFeatBodyC>(list.findByName(users[0])) : m3dFeatBodyC();
}

bool m3dSketchC::isUsedByPatternedBody() const { return getUsingBodyFeature().getReferencingPattern().isValid(); }

int m3dSketchC::scale(double factor) {
    // This covers the placement, the centre line and the support, so only the loops and the shape
    // collection remain to be scaled below. Scaling the centre line here again would apply the
    // factor twice.
    m3dSketchBaseC::scale(factor);
    m3dFeatGenC::scale(factor);
    getLoops().scale(factor);
    findChild<m3dSketchShapeCollectionC>().scale(factor);
    return 1;
}

int m3dSketchC::transform(const mMatrixT<4>& matrix) {
    m3dFeatGenC::transform(matrix);
    // Calls `movePlacement` and not the base class's `transform`, which drops the answer needed
    // for the profile below.
    const bool mirrored = movePlacement(matrix);
    // The support takes the full matrix, mirrored or not, because its face is given in the part's
    // coordinates and not in the sketch's.
    getSketchOn().transform(matrix);
    if (mirrored) transformProfile(sketchMirror);
    return 1;
}

// Adds one name at most to what the list already holds. The 1 is no count: it is answered for a
// sketch without a support too.
int m3dSketchC::getReferencedNames(m3dNameListC& names) {
    m3dSketchOnC support = getSketchOn();
    if (support.hasPlaneParam())
        names.pushBack(support.getPlaneName());
    else if (support.hasFaceParam())
        names.pushBack(support.getFaceParam().getName());
    return 1;
}

int m3dSketchC::renameReference(const mzComStringC& oldName, const mzComStringC& newName) {
    const int own = renamePlaneReference(oldName, newName);
    return own + renameInHistory(oldName, newName);
}
