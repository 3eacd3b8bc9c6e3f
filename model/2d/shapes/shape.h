// The base of all plane shapes, and the list of them. A plain view does what the class of its node's tag does; where
// there is none, or that class has no version of its own, the operation works on the shape's polyline or declines.
#pragma once

#include "model/core/geometry/box.h"
#include "model/core/geometry/points.h"

#include <functional>

using mPolyline2dC = metaBlockArrayT<mVectorT<2>>;

// Where every search for a box starts.
inline constexpr mBoxT<2> emptyBox2d{{1e10, 1e10}, {-1e10, -1e10}};

// The box around those of all children, each seen as an Item. False, with the empty box, when none has one.
template<class Item>
bool getBoxOfChildren(const metaObjectVirtualDataBaseC& list, mVectorT<2>& min, mVectorT<2>& max) {
    mBoxT<2> all = emptyBox2d;
    bool found = false;
    list.forEachChild<Item>([&](Item& item) {
        if (mBoxT<2> box; item.getBoundingBox(box.low, box.high)) {
            all.enclose(box);
            found = true;
        }
    });
    min = all.low;
    max = all.high;
    return found;
}

class mBaseShapes2dC;

// False says that the shape has no such thing or can't do it; the arguments and the shape then stay as they are.
class mBaseShape2dC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    virtual double length();
    virtual bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max);
    // Maps the defining points. A stored radius stays: only `scale` changes it.
    virtual bool transform(const mMatrixT<3>& matrix);
    // Replaces the points, from start to end, and counts them. A curve is sampled every `step` radians.
    virtual int32_t getPolyline(mPolyline2dC& points, double step);
    virtual bool scale(double factor);
    // Appends the lines, arcs and circles that fit the polyline, and counts them.
    virtual int32_t toLinesAndArcs(double step, double tolerance, mBaseShapes2dC* out);
    virtual bool getEndPoints(mVectorT<2>& start, mVectorT<2>& end);
    virtual bool setEndPoints(const mVectorT<2>& start, const mVectorT<2>& end);
    virtual bool reverse();

protected:
    bool getPolylineBox(mVectorT<2>& min, mVectorT<2>& max);
    // 5 degrees for a step that is no finite positive number, and never so fine that a turn would exhaust the memory.
    static double usableStep(double step);
};

// Every child is a shape, whatever its tag.
class mBaseShapes2dC : public metaObjListObjectCommonBaseTemplateC<mBaseShape2dC> {
public:
    using metaObjListObjectCommonBaseTemplateC::metaObjListObjectCommonBaseTemplateC;

    // The modes of a conversion; any other converts nothing.
    static constexpr int32_t convertListed = 0, convertUnlisted = 1;

    void transform(const mMatrixT<3>& matrix);
    // Ignores 0.
    void scale(double factor);
    bool getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) const;
    // Appends, child by child, its conversion or its copy. Counts only what the conversions made.
    int32_t toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags, double step, double tolerance,
                           mBaseShapes2dC* out) const;
    // With a tolerance for each shape.
    int32_t toLinesAndArcs(int32_t mode, const metaBlockArrayT<mzComStringC>& tags, double step,
                           const std::function<double(const mBaseShape2dC&)>& toleranceOf, mBaseShapes2dC* out) const;
};
