/*
 * Tests whether points lie at equal steps on a circle or in a grid, which may be oblique, by
 * taking the greatest common divisor of their angles or distances as the step. The constructor
 * gathers the points, detectCircularPattern and detectGridPattern store the step, directions and
 * counts in the members, and the index functions read these to number each point's place.
 * Detection must therefore have succeeded before indices are asked for; otherwise they answer
 * false. A pattern without gaps is one whose sorted indices count up from 0.
 */
#include "model/3d/recognition/patternGeometry.h"

#include "model/2d/shapes/polar.h"

namespace {

constexpr double patternTolerance = 1e-6;

using positionListC = featPatternGeomDetectionBaseC::indexListC;

// All points but the first, from the last backwards: the order decides to what a common divisor's tolerance refers.
std::vector<double> measureOtherPoints(const std::vector<mVectorT<2>>& points, auto&& measure) {
    std::vector<double> values;
    for (std::size_t i = points.size(); i-- > 1;) values.push_back(measure(points[i]));
    return values;
}

// Where the point comes to lie on the line from the origin, when it is moved across.
mVectorT<2> gridOffset(const mVectorT<2>& origin, const mVectorT<2>& across, const mVectorT<2>& along,
                       const mVectorT<2>& point) {
    // The axes need not be at right angles. With `along` (1, 0) and `across` (1, 1), the point (3,
    // 1) slides back to (2, 0), where a perpendicular would have met the line at (3, 0).
    mVectorT<2> foot = point;
    intersectLines2d(origin, origin + along, point, point + across, foot);
    return foot - origin;
}

// A spacing of 0 means no extent in that direction, so the step is 0 and nothing is divided by 0.
double gridStepsIn(double length, double spacing) { return spacing == 0 ? 0 : std::round(length / spacing); }

// The fmod turns 360 into 0, so that a direction of 359.9999999 is sorted with those at 0 and not
// at the far end.
double snappedToWholeDegrees(double degrees) {
    const double whole = std::round(degrees);
    return std::abs(degrees - whole) < patternTolerance ? std::fmod(whole, 360) : degrees;
}

// The directions that bound the sector in which all others lie; at right angles when that is a line.
std::pair<double, double> boundingDirections(std::vector<double> degrees) {
    // A gap of more than 180 degrees means that the sector spans zero: 10, 300 and 350 are bounded
    // by 10 and 300, not by 10 and 350. The list must not be empty, which detectGridPattern
    // ensures by asking for two points.
    std::sort(degrees.begin(), degrees.end());
    const auto gap = std::adjacent_find(degrees.begin(), degrees.end(), [](double a, double b) { return b - a > 180; });
    const bool aroundZero = gap != degrees.end();
    const double first = aroundZero ? gap[0] : degrees.front(), second = aroundZero ? gap[1] : degrees.back();
    const bool straight = second - first < patternTolerance || std::abs(second - first - 180) < patternTolerance;
    return {first, straight ? first + 90 : second};
}

// The leading 0 is the base point, which measureOtherPoints leaves out. Two points at one place
// stay in the list twice.
void listPositions(const std::vector<double>& ofOtherPoints, positionListC& indices) {
    std::vector<int32_t> sorted{0};
    for (const double position : ofOtherPoints) sorted.push_back(toInteger(position));
    std::sort(sorted.begin(), sorted.end());
    indices.clear();
    for (const int32_t index : sorted) indices.pushBack(index);
}

// Gaps and repeats both fail, as in 0, 1, 3 or 0, 1, 1. An empty list passes.
bool countsUpFromZero(const positionListC& indices) {
    int32_t expected = 0;
    return std::all_of(indices.begin(), indices.end(), [&](int32_t index) { return index == expected++; });
}

} // namespace

double fmodSnapped(double x, double y) {
    const double remainder = std::fmod(x, y);
    return std::abs(remainder - y) < 1e-10 ? 0 : remainder;
}

// Near a multiple of y the two remainders fall on opposite sides of the jump. For x = 3 and y = 1
// they are 0.000003 and 0.999998, more than half of y apart, hence 0. For x = 2.5 they are
// 0.500002 and 0.499998, and their mean 0.5 is the answer.
double fmodTolerant(double x, double y) {
    const double ofShorter = std::fmod(x, y - patternTolerance), ofLonger = std::fmod(x, y + patternTolerance);
    const double mean = (ofShorter + ofLonger) / 2;
    return std::abs(ofLonger - ofShorter) > y / 2 || mean < 0 || std::abs(mean - y) < patternTolerance ? 0 : mean;
}

// Euclid's algorithm, ended by a negligible remainder: 1.5 and 1 leave 0.5, then 1 and 0.5 leave
// 0, so the answer is 0.5.
double gcdReal(double a, double b) {
    if (a == 0) return b;
    if (b == 0) return a;
    // A remainder that is no number ends it too.
    for (double remainder = fmodTolerant(a, b); remainder >= negligibleLength; remainder = fmodTolerant(a, b))
        a = std::exchange(b, remainder);
    return b;
}

// Works on ratios to the first usable value, whose own ratio is the initial divisor 1. For 20 and
// 30 the ratio 1.5 gives the divisor 0.5, and so 10.
double gcdRealOfArray(const std::vector<double>& values) {
    double unit = 0, divisor = 1;
    for (const double value : values) {
        // Written as a negation so that a value that is no number is skipped too.
        if (!(value > negligibleLength)) continue;
        if (unit == 0)
            unit = value;
        else
            divisor = gcdReal(value / unit, divisor);
    }
    return divisor * unit;
}

featPatternGeomDetectionBaseC::featPatternGeomDetectionBaseC(m3dFeatPatternC& pattern, bool withBasePoint)
    : hasRotationCentre(pattern.getPatternSketch().hasRotCenterPoint()), includeBasePoint(withBasePoint) {
    m3dFeatPatternSketchC sketch = pattern.getPatternSketch();
    mVectorT<2> base;
    if (includeBasePoint) {
        // The base feature's point is in other coordinates than the sketch's points, so the
        // inverse of the sketch's matrix brings it into theirs before they are compared.
        const mMatrixT<4> intoSketch = sketch.findChild<mObjMatrix4x4C>().toMatrix4x4().getInverse();
        base = mVectorT<2>(intoSketch * pattern.getPatternBaseFeat().getPoint().getVector());
        points.push_back(base);
    }
    for (const mVectorT<2>& point : sketch.getPoints().getPoints())
        if (!point.isEqual(base, patternTolerance)) points.push_back(point);
}

// The last three points fix the centre. `centre` and `radius` are overwritten even when the answer
// is false, so they count only while `isCircular` is set.
bool featPatternGeomDetectionBaseC::detectCircularPattern() {
    isCircular = false;
    const std::size_t count = points.size();
    if (count < 3) return false;
    const mVectorT<2>&a = points[count - 1], &b = points[count - 2];
    if (!circleCenter3Points(a, b, points[count - 3], centre)) return false;
    radius = (a - centre).length();
    // Compares centres, not distances from the centre: the circle through the last two points and
    // this one must have the same centre.
    const auto isOnCircle = [&](const mVectorT<2>& point) {
        mVectorT<2> other;
        return circleCenter3Points(a, b, point, other) && (other - centre).length() <= patternTolerance;
    };
    if (!std::all_of(points.begin(), points.end() - 2, isOnCircle)) return false;

    const double step = computeAngularStep();
    // Rounding can bend a straight row into a huge circle with the step 360, which no three points on a circle have.
    isCircular = step > 0 && step <= 180 && step >= angularTolerance;
    if (isCircular) angularStep = step;
    return isCircular;
}

// With gaps the two senses can differ. Points at 50 and 100 degrees have the divisor 50, but seen
// the other way they are at 310 and 260, with the divisor 10; the larger step leaves fewer empty
// places. A tie, as for 90, 180 and 270, counts as counterclockwise.
double featPatternGeomDetectionBaseC::computeAngularStep() {
    std::vector<double> angles = measureOtherPoints(
        points, [&](const mVectorT<2>& point) { return angleDeg2d(points[0] - centre, point - centre); });
    const double forwards = gcdRealOfArray(angles);
    for (double& angle : angles) angle = 360 - angle;
    const double backwards = gcdRealOfArray(angles);
    if (forwards < angularTolerance && backwards < angularTolerance) return 0;
    counterClockwise = backwards - forwards < patternTolerance;
    return counterClockwise ? forwards : backwards;
}

bool featPatternGeomDetectionBaseC::getCircularIndices(indexListC& indices) const {
    indices.clear();
    if (!isCircular || !includeBasePoint) return false;
    bool regular = true;
    // A point just short of a place leaves almost a full step as its rest, so both ends of the
    // step are accepted. The position is the nearest whole number of steps: 100 degrees at a step
    // of 50 gives ceil(1.5) = 2. One point out of place leaves the list empty.
    const std::vector<double> positions = measureOtherPoints(points, [&](const mVectorT<2>& point) {
        const double turn = angleDeg2d(points[0] - centre, point - centre);
        const double angle = counterClockwise ? turn : 360 - turn, rest = fmodSnapped(angle, angularStep);
        regular &= rest < angularTolerance || angularStep - rest < angularTolerance;
        return std::ceil(angle / angularStep - 0.5);
    });
    if (regular) listPositions(positions, indices);
    return regular;
}

bool featPatternGeomDetectionBaseC::isCompleteCircularPattern(const indexListC* indices) const {
    indexListC own;
    return indices ? countsUpFromZero(*indices) : getCircularIndices(own) && countsUpFromZero(own);
}

int32_t featPatternGeomDetectionBaseC::getCircularPositionCount() const {
    indexListC indices;
    // The list is sorted, so its last index is the highest: 0, 1, 3 make 4 positions.
    return getCircularIndices(indices) ? toInteger(indices.back() + 1.0) : 0;
}

bool featPatternGeomDetectionBaseC::detectGridPattern() {
    const auto isFinite = [](const mVectorT<2>& point) { return std::isfinite(point.length()); };
    if (!includeBasePoint || hasRotationCentre || points.size() < 2 ||
        !std::all_of(points.begin(), points.end(), isFinite))
        return false;
    // Seen from a corner, the outermost directions are the grid's axes, and no other point then
    // has a negative coordinate. A base point inside a row fails later, in computeGridSpacing.
    const auto [first, second] = boundingDirections(measureOtherPoints(points, [&](const mVectorT<2>& point) {
        return snappedToWholeDegrees(degreesOfDirection(point - points[0]));
    }));
    direction1 = directionAtRadians(degreesToRadians(first));
    direction2 = directionAtRadians(degreesToRadians(second));

    double extent1 = 0, extent2 = 0;
    spacing1 = computeGridSpacing(direction2, direction1, extent1);
    if (spacing1 < 0) return false;
    spacing2 = computeGridSpacing(direction1, direction2, extent2);
    // Also turns away the -1 that the second spacing may be.
    const auto isUsable = [](double spacing) { return spacing == 0 || spacing >= patternTolerance; };
    if (!isUsable(spacing1) || !isUsable(spacing2)) return false;

    // Any points lie in a grid that is fine enough.
    const int32_t mostPositions = 4 * (int32_t(points.size()) - 1);
    // One more than the steps: an extent of 30 at a spacing of 10 has 4 positions. Three points
    // allow at most 8 in each direction.
    count1 = toInteger(gridStepsIn(extent1, spacing1) + 1);
    count2 = toInteger(gridStepsIn(extent2, spacing2) + 1);
    if (count1 > mostPositions || count2 > mostPositions) return false;
    isGrid = true;
    return true;
}

double featPatternGeomDetectionBaseC::computeGridSpacing(const mVectorT<2>& across, const mVectorT<2>& along,
                                                         double& extent) const {
    std::vector<double> distances = measureOtherPoints(
        points, [&](const mVectorT<2>& point) { return gridOffset(points[0], across, along, point).dot(along); });
    if (!std::all_of(distances.begin(), distances.end(), [](double each) { return each >= -patternTolerance; }))
        return -1;
    // Puts the smallest distance first, because gcdRealOfArray takes its unit, and with it the
    // tolerance, from the first usable value.
    std::sort(distances.begin(), distances.end());
    extent = distances.empty() ? 0 : distances.back();
    return gcdRealOfArray(distances);
}

double featPatternGeomDetectionBaseC::getGridCoordinate(const mVectorT<2>& origin, const mVectorT<2>& across,
                                                        const mVectorT<2>& along, const mVectorT<2>& point) {
    // A length has no sign, so a point behind the origin would look like one ahead; the detection
    // has ruled those out for the stored directions.
    return gridOffset(origin, across, along, point).length();
}

bool featPatternGeomDetectionBaseC::getGridIndices(indexListC& indices) const {
    if (!isGrid) return false;
    const auto positionOf = [&](const mVectorT<2>& point) {
        // With 4 positions in a row, the point 2 steps along `direction1` and 1 along `direction2`
        // has the index 2 + 1 * 4 = 6.
        return gridStepsIn(getGridCoordinate(points[0], direction2, direction1, point), spacing1) +
               gridStepsIn(getGridCoordinate(points[0], direction1, direction2, point), spacing2) * count1;
    };
    listPositions(measureOtherPoints(points, positionOf), indices);
    return true;
}

bool featPatternGeomDetectionBaseC::isCompleteGridPattern(const indexListC* indices) const {
    indexListC own;
    return indices ? countsUpFromZero(*indices) : getGridIndices(own) && countsUpFromZero(own);
}
