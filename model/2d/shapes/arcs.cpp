/*
 * Works out the measures of an arc stored as three points, and samples, moves and scales arcs and
 * circles. An arc's questions go through an `arcGeometryS` built afresh from the points, so no
 * derived value can go stale after an edit, and changes write only the points. The circle stores
 * its centre and radius and works from those directly.
 */
#include "model/2d/shapes/arcs.h"

#include "model/2d/shapes/polar.h"
#include "model/core/registry.h"

namespace {

const bool arcsRegistered = registerClasses<mBaseShape2dC, mBaseArc2dC, mBaseCircle2dC>();

// An arc's points, read once, and what follows from them.
struct arcGeometryS {
    explicit arcGeometryS(mBaseArc2dC& arc)
        : start(arc.getStartPoint()), mid(arc.getMidPoint()), end(arc.getEndPoint()),
          hasCircle(circleCenter3Points(start, mid, end, center)) {}

    double radius() const { return (start - center).length(); }
    double angleOf(const mVectorT<2>& point) const { return degreesOfDirection(point - center); }
    double chords() const { return (mid - start).length() + (end - mid).length(); }
    bool isPoint() const { return start.isEqual(end, 0); }
    // Points on one line seldom stay exactly so when they are moved, and a centre that far out is rounding noise.
    bool isRound() const { return hasCircle && radius() < 1e8 * chords(); }

    // Counter-clockwise from the first to the second, which may be the smaller.
    struct spanS {
        double from, to;
        bool clockwise;

        // From 350 to 30 this is 390 - 350 = 40. Equal angles give 0, where `getOrderedAngles`
        // makes a full turn of them.
        double sweep() const { return (from > to ? to + 360.0 : to) - from; }
    };
    spanS span() const {
        const double s = angleOf(start), m = angleOf(mid), e = angleOf(end);
        // Going counter-clockwise from the start, meeting the end before the mid point means that
        // the arc runs the other way. Angles 180, 90 and 0 pass `e <= m`, so the arc is clockwise
        // and spans 0 to 180; 350, 10 and 30 pass neither test, so it runs from 350 through 0 to
        // 30.
        const bool clockwise = m > s ? s <= e && e <= m : e <= m || e >= s;
        return clockwise ? spanS{e, s, true} : spanS{s, e, false};
    }

    // The order matters: members are initialised as declared, and the call that sets `hasCircle`
    // reads the three points and writes `center`, so it must come last.
    mVectorT<2> start, mid, end, center;
    bool hasCircle;
};

} // namespace

mVectorT<2> mBaseArc2dC::getCenter() { return arcGeometryS(*this).center; }
double mBaseArc2dC::getRadius() { return arcGeometryS(*this).radius(); }
double mBaseArc2dC::getStartAngle() { return arcGeometryS(*this).angleOf(getStartPoint()); }
double mBaseArc2dC::getEndAngle() { return arcGeometryS(*this).angleOf(getEndPoint()); }
bool mBaseArc2dC::isClockwise() { return arcGeometryS(*this).span().clockwise; }
double mBaseArc2dC::getSweepAngle() { return arcGeometryS(*this).span().sweep(); }

// These follow the arc's own direction: a clockwise half circle can give 180 and 0 where
// `getOrderedAngles` gives 0 and 180.
void mBaseArc2dC::getAngles(double& start, double& end) {
    start = getStartAngle();
    end = getEndAngle();
}

void mBaseArc2dC::getOrderedAngles(double& start, double& end) {
    const auto span = arcGeometryS(*this).span();
    start = span.from;
    end = span.from >= span.to ? span.to + 360.0 : span.to;
}

double mBaseArc2dC::length() {
    const arcGeometryS arc(*this);
    if (arc.isPoint()) return 0;
    return arc.isRound() ? degreesToRadians(arc.radius() * arc.span().sweep()) : arc.chords();
}

bool mBaseArc2dC::transform(const mMatrixT<3>& matrix) {
    for (int32_t i = 0; i < 3; ++i) getAt(i).transform(matrix);
    return true;
}

int32_t mBaseArc2dC::getPolyline(mPolyline2dC& points, double step) {
    const arcGeometryS arc(*this);
    if (!arc.isPoint() && !arc.isRound()) {
        points = {arc.start, arc.mid, arc.end};
        return points.count();
    }

    const auto span = arc.span();
    const double from = degreesToRadians(span.from), to = degreesToRadians(span.to);
    const double sweep = (from > to ? to + fullTurnRadians : to) - from, radius = arc.radius();
    // Rounding must not add a step to a half circle: its samples, and so its box, would change when it is only scaled.
    const int32_t segments = toInteger(std::ceil(sweep / usableStep(step) * (1 - 1e-9)));
    // Equal angles leave no segments, and the loop below would divide 0 by 0 for its single point.
    if (segments == 0) {
        points = {arc.start};
        return points.count();
    }

    points.clear();
    for (int32_t i = 0; i <= segments; ++i) {
        // The span is always counter-clockwise, so a clockwise arc is walked backwards through it
        // to keep the points in order from start to end.
        const double angle = from + sweep / segments * (span.clockwise ? segments - i : i);
        points.pushBack(arc.center + directionAtRadians(angle) * radius);
    }
    return points.count();
}

bool mBaseArc2dC::scale(double factor) {
    for (int32_t i = 0; i < 3; ++i) getExistingAt(i).scale(factor);
    return true;
}

bool mBaseArc2dC::getEndPoints(mVectorT<2>& start, mVectorT<2>& end) {
    start = getStartPoint();
    end = getEndPoint();
    return true;
}

bool mBaseArc2dC::setEndPoints(const mVectorT<2>& start, const mVectorT<2>& end) {
    getStartPointNode().set(start);
    getEndPointNode().set(end);
    return true;
}

bool mBaseArc2dC::reverse() { return setEndPoints(getEndPoint(), getStartPoint()); }

double mBaseCircle2dC::length() { return getRadius() * fullTurnRadians; }

bool mBaseCircle2dC::getBoundingBox(mVectorT<2>& min, mVectorT<2>& max) {
    const mVectorT<2> center = getCenter(), reach(getRadius());
    min = center - reach;
    max = center + reach;
    return true;
}

bool mBaseCircle2dC::transform(const mMatrixT<3>& matrix) {
    getCenterNode().transform(matrix);
    return true;
}

int32_t mBaseCircle2dC::getPolyline(mPolyline2dC& points, double step) {
    const mVectorT<2> center = getCenter();
    const double radius = getRadius();
    step = usableStep(step);
    points.clear();
    for (double angle = 0; angle < fullTurnRadians - step; angle += step)
        points.pushBack(center + directionAtRadians(angle) * radius);
    // Added apart from the loop, so that the polyline closes at any step: with step 1 the loop
    // stops after 5, as 6 is not below 5.28, and this point lies at 6.28.
    points.pushBack(center + directionAtRadians(fullTurnRadians) * radius);
    return points.count();
}

bool mBaseCircle2dC::scale(double factor) {
    getCenterNode().scale(factor);
    setRadius(getRadius() * factor);
    return true;
}
