/*
 * Passes each operation on a plain shape view to the class for its node's tag, and holds the
 * fallbacks. Those for the box, the end points and the conversion are built on `getPolyline`, so a
 * class that supplies only that gets all three. The list's methods walk the children and call the
 * same operations on each.
 */
#include "model/2d/shapes/shape.h"

#include "model/2d/shapes/fit.h"
#include "model/core/registry.h"

namespace {

using shapeBindingC = metaObjectInterfaceBindingT<mBaseShape2dC>;

} // namespace

double mBaseShape2dC::length() {
    // A class without its own version enters this method again through the binding, which must
    // then test false, or the call would never end. The same holds for the methods below.
    if (shapeBindingC shape{*this}) return shape->length();
    return 0;
}

bool mBaseShape2dC::getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) {
    if (shapeBindingC shape{*this}) return shape->getBoundingBox(min, max);
    return getPolylineBox(min, max);
}

bool mBaseShape2dC::transform(const mMatrixT<3>& matrix) {
    if (shapeBindingC shape{*this}) return shape->transform(matrix);
    return false;
}

int32_t mBaseShape2dC::getPolyline(mPolyline2dC& points, double step) {
    if (shapeBindingC shape{*this}) return shape->getPolyline(points, step);
    return 0;
}

bool mBaseShape2dC::scale(double factor) {
    if (shapeBindingC shape{*this}) return shape->scale(factor);
    return true;
}

int32_t mBaseShape2dC::toLinesAndArcs(double step, double tolerance, mBaseShapes2dC* out) {
    if (shapeBindingC shape{*this}) return shape->toLinesAndArcs(step, tolerance, out);
    mPolyline2dC points;
    getPolyline(points, step);
    return fitPolyline(points, tolerance, out);
}

bool mBaseShape2dC::getEndPoints(mVectorT<2>& start, mVectorT<2>& end) {
    if (shapeBindingC shape{*this}) return shape->getEndPoints(start, end);
    mPolyline2dC points;
    // The step may be coarse because only the first and last points are used. A shape with a
    // single point has no ends.
    if (getPolyline(points, 0) < 2) return false;
    start = points[0];
    end = points.back();
    return true;
}

bool mBaseShape2dC::setEndPoints(const mVectorT<2>& start, const mVectorT<2>& end) {
    if (shapeBindingC shape{*this}) return shape->setEndPoints(start, end);
    return false;
}

bool mBaseShape2dC::reverse() {
    if (shapeBindingC shape{*this}) return shape->reverse();
    return false;
}

bool mBaseShape2dC::getPolylineBox(mVectorT<2>& min, mVectorT<2>& max) {
    mPolyline2dC points;
    // The virtual call samples the actual class. At the default 5 degrees, the box of an arc of
    // radius 100 can fall short by 100 * (1 - cos 2.5°), about 0.1.
    if (getPolyline(points, 0) == 0) return false;
    mBoxT<2> box = emptyBox2d;
    for (const mVectorT<2>& point : points) box.enclose(point);
    min = box.low;
    max = box.high;
    return true;
}

double mBaseShape2dC::usableStep(double step) {
    // Passing 0 is how the methods above ask for the default. The lower limit of 1e-6 still allows
    // some 6.3 million samples in a turn.
    return std::isfinite(step) && step > 0 ? std::max(step, 1e-6) : 0.08726646259971647;
}

void mBaseShapes2dC::transform(const mMatrixT<3>& matrix) {
    forEach([&](mBaseShape2dC& shape) { shape.transform(matrix); });
}

void mBaseShapes2dC::scale(double factor) {
    if (factor == 0) return;
    // No shape leaves the list, and `forEach` would fetch a long one from memory twice.
    for (metaTreePtrT node = getFirst(); node; node = node.nextSibling()) mBaseShape2dC(node).scale(factor);
}

// Unlike a single shape's box, this writes `min` and `max` even when it answers false, so test the
// answer before using them.
bool mBaseShapes2dC::getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) const {
    return getBoxOfChildren<mBaseShape2dC>(*this, min, max);
}

int32_t mBaseShapes2dC::toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags, double step,
                                       double tolerance, mBaseShapes2dC* out) const {
    return toLinesAndArcs(
        mode, tags, step, [&](const mBaseShape2dC&) { return tolerance; }, out);
}

int32_t mBaseShapes2dC::toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags, double step,
                                       const std::function<double(const mBaseShape2dC&)>& toleranceOf,
                                       mBaseShapes2dC* out) const {
    int32_t made = 0;
    if (!out) return made;
    forEach([&](mBaseShape2dC& shape) {
        const bool listed = tags.indexOf(shape.getKey()) >= 0;
        // With mode 0 and the tag ARC listed, an arc is converted and a line copied; mode 1 swaps
        // the two. Mode 2 matches neither constant, so every child is copied and the count stays
        // 0.
        if (mode == (listed ? convertListed : convertUnlisted))
            made += shape.toLinesAndArcs(step, toleranceOf(shape), out);
        else
            out->append(shape.getNode(), true);
    });
    return made;
}
