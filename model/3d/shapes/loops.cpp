/*
 * Treats the shapes of a loop as a ring, where the last is followed by the first, and simplifies
 * or splits them in place. Merging goes through the shapes once, comparing each with the one kept
 * before it, and then closes the seam between last and first. The functions for a set of loops
 * hand the work to each loop in turn.
 */
#include "model/3d/shapes/loops.h"

#include <deque>

namespace {

// A shape of a loop whose lines are being merged. What is no line has no direction, and so is parallel to nothing.
struct loopSideS {
    metaTreePtrT node;
    mVectorT<2> direction;
};

// The later line survives and takes over the earlier one's start: (0,0)-(1,0) and (1,0)-(3,0)
// become (0,0)-(3,0). The earlier node is destroyed, so after true the caller must remove its
// entry from `kept`. Only directions are compared; that the lines meet is presumed.
bool takeInEarlier(const loopSideS& side, loopSideS& earlier) {
    if (!side.direction.isParallel(earlier.direction)) return false;
    m3dLineC(side.node).getStartPointObj().set(m3dLineC(earlier.node).getStartPoint());
    earlier.node.destroy();
    return true;
}

// The last remaining shape stays even without length, so merging never empties the loop.
bool dropIfOfNoLength(metaTreePtrT node) {
    const bool alone = !node.nextSibling() && !node.previousSibling();
    if (alone || !isLineShape(node) || m3dLineC(node).length() != 0) return false;
    node.destroy();
    return true;
}

} // namespace

// An only child is its own neighbour, and a shape with another parent gets the first one.
m3dShapeBaseC m3dShapesC::getNextShape(const m3dShapeBaseC& shape) const {
    const metaTreePtrT next = shape.getParent() == getNode() ? shape.getNode().nextSibling() : metaTreePtrT();
    return m3dShapeBaseC(next ? next : getFirst());
}

m3dShapeBaseC m3dShapesC::getPreviousShape(const m3dShapeBaseC& shape) const {
    const metaTreePtrT previous = shape.getParent() == getNode() ? shape.getNode().previousSibling() : metaTreePtrT();
    return m3dShapeBaseC(previous ? previous : getLast());
}

void m3dShapesC::mergeCollinearLines() {
    if (count() < 2) return;
    std::deque<loopSideS> kept;
    forEachChild<m3dShapeBaseC>([&](const m3dShapeBaseC& shape) {
        const loopSideS side{shape.getNode(), isLineShape(shape) ? lineDirection(shape) : mVectorT<2>()};
        if (!kept.empty() && takeInEarlier(side, kept.back())) kept.pop_back();
        // Also the line that has just taken in its own way back.
        if (!dropIfOfNoLength(side.node)) kept.push_back(side);
    });
    // The first line may continue the last one across the seam. It repeats because the new
    // neighbours may be parallel too, and stops at one shape, which would otherwise merge with
    // itself.
    while (kept.size() > 1 && takeInEarlier(kept.front(), kept.back())) {
        kept.pop_back();
        if (dropIfOfNoLength(kept.front().node)) kept.pop_front();
    }
}

int m3dShapesC::splitCircle() {
    m3dCircleC circle(getFirst());
    if (count() != 1 || !circle.hasKey<m3dCircleC>()) return 1;
    // Read before removeAllShapes, which takes the circle away. The arcs run from right over the
    // top to left, and back below, so each starts where the other ends.
    const mVectorT<2> center = circle.getCenter(), right(circle.getRadius(), 0), up(0, circle.getRadius());
    removeAllShapes();
    addShape(m3dArcC::create(center + right, center + up, center - right, false));
    addShape(m3dArcC::create(center - right, center - up, center + right, false));
    return 1;
}

int32_t m3dLoopsC::getTotalShapeCount() const {
    int32_t total = 0;
    forEach([&](const m3dLoopC& loop) { total += loop.getChildCount(); });
    return total;
}

void m3dLoopsC::scale(double factor) {
    forEach([&](m3dLoopC& loop) { loop.scale(factor); });
}

void m3dLoopsC::transform(const mMatrixT<3>& matrix) {
    forEach([&](m3dLoopC& loop) { loop.transform(matrix); });
}

int m3dLoopsC::splitCircles() {
    forEach([](m3dLoopC& loop) { loop.splitCircle(); });
    return 1;
}
