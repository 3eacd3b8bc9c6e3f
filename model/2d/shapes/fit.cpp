#include "model/2d/shapes/fit.h"

#include "model/2d/shapes/arcs.h"
#include "model/2d/shapes/lines.h"

namespace {

// Each of `fitLine` and `fitRound` appends the shape that begins at a point, and answers where the next one begins.
class polylineFitC {
public:
    polylineFitC(const mPolyline2dC& points, double tolerance, mBaseShapes2dC& out)
        : points_(points), tolerance_(tolerance), out_(out) {}

    int32_t run() {
        int32_t made = 0;
        for (std::size_t at = 0; at + 1 < points_.size(); ++made) at = beginsRound(at) ? fitRound(at) : fitLine(at);
        return made;
    }

private:
    // The last three points begin no arc and lengthen no line.
    bool hasFourPoints(std::size_t from) const { return from + 4 <= points_.size(); }

    // Points that a curve reaches by resting or turning back can lie on a circle that it doesn't follow.
    static bool turnsBack(const mVectorT<2>& before, const mVectorT<2>& after) {
        const double product = before.dot(after);
        return product < 0 && product <= -0.9 * before.length() * after.length();
    }
    bool movesOnAt(std::size_t at) const {
        const mVectorT<2> before = points_[at - 1], here = points_[at], after = points_[at + 1];
        return !here.isEqual(before, negligibleLength) && !here.isEqual(after, negligibleLength) &&
               !turnsBack(here - before, after - here);
    }
    // Whether the point after `last` lies on the circle of the run so far, and not back along it.
    bool staysOnCircle(std::size_t first, std::size_t last) const {
        const mVectorT<2> start = points_[first], second = points_[first + 1], end = points_[last];
        const mVectorT<2> next = points_[last + 1];
        if (!isOnCircle3Points(start, second, end, next, tolerance_)) return false;
        const mVectorT<2> toStart = start - end, toSecond = second - end;
        // The circle's tangent at `end`.
        const mVectorT<2> ahead = toStart / toStart.dot(toStart) - toSecond / toSecond.dot(toSecond);
        return !turnsBack(ahead, next - end);
    }
    bool beginsRound(std::size_t first) const {
        return hasFourPoints(first) && staysOnCircle(first, first + 2) && movesOnAt(first + 1) && movesOnAt(first + 2);
    }

    bool keepsDirection(std::size_t first, std::size_t last) const {
        const auto direction = [&](std::size_t from, std::size_t to) {
            return (points_[to] - points_[from]).setLength(1);
        };
        return direction(last, last + 1).dot(direction(first, last)) > 1.0 - tolerance_ / 100.0;
    }

    std::size_t fitLine(std::size_t first) {
        std::size_t last = first + 1;
        while (hasFourPoints(last) && !beginsRound(last) && keepsDirection(first, last)) ++last;
        addThrough<mBaseLine2dC>({first, last});
        return last;
    }

    std::size_t fitRound(std::size_t first) {
        std::size_t last = first + 2;
        for (; last + 1 < points_.size() && movesOnAt(last); ++last) {
            if (points_[last + 1].isEqual(points_[first], negligibleLength)) {
                addCircle(first, last);
                return last + 1;
            }
            if (!staysOnCircle(first, last)) break;
        }
        addThrough<mBaseArc2dC>({first, first + 1, last});
        return last;
    }

    template<class Shape>
    void addThrough(std::initializer_list<std::size_t> indices) {
        metaObjectC shape(out_.addChild(classKeyOf<Shape>()));
        for (const std::size_t index : indices) shape.createChild<mObjPoint2dC>().set(points_[index]);
    }

    void addCircle(std::size_t first, std::size_t last) {
        const mVectorT<2> start = points_[first], second = points_[first + 1];
        mVectorT<2> center;
        // The run may have gone back to its second point, but its first three always have a circle.
        if (!circleCenter3Points(start, second, points_[last], center))
            circleCenter3Points(start, second, points_[first + 2], center);
        auto circle = out_.add<mBaseCircle2dC>();
        circle.getCenterNode().set(center);
        circle.setRadius((center - start).length());
    }

    const mPolyline2dC& points_;
    double tolerance_;
    mBaseShapes2dC& out_;
};

} // namespace

int32_t fitPolyline(const mPolyline2dC& points, double tolerance, mBaseShapes2dC* out) {
    return out && out->isValid() ? polylineFitC(points, tolerance, *out).run() : 0;
}
