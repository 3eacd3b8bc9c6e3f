// Whether the instances of a feature pattern stand at regular places, on a circle or in a grid, and at which of them.
// Points and lengths are those of the pattern's sketch, angles are degrees.
#pragma once

#include "model/3d/features/pattern.h"

#include <vector>

// 0 for a remainder that rounding has left just short of `y`.
double fmodSnapped(double x, double y);
// 0 when `x` is a multiple of something within 1e-6 of `y`.
double fmodTolerant(double x, double y);
// The largest length of which both are multiples, in that sense.
double gcdReal(double a, double b);
// Of the values that are not negligible; 0 when there is none. Its tolerance is relative to the first of them.
double gcdRealOfArray(const std::vector<double>& values);

// A detector derives from it, sets `angularTolerance`, and asks for one of the two analyses.
class featPatternGeomDetectionBaseC {
public:
    using indexListC = metaBlockArrayT<int32_t>;

    // An instance on the base's own point does not count; without the base point, one on the sketch's origin.
    featPatternGeomDetectionBaseC(m3dFeatPatternC& pattern, bool withBasePoint);
    virtual ~featPatternGeomDetectionBaseC() = default;

    virtual void prepare() {}
    virtual bool detect() = 0;

    // Indices count from the base point, which they need, and come sorted. A pattern is complete when they are 0, 1,
    // 2 and so on; without a list, its own are asked for.

    bool detectCircularPattern();
    // About `centre`, in the sense that gives the larger one; 0 when there is none.
    double computeAngularStep();
    bool getCircularIndices(indexListC& indices) const;
    bool isCompleteCircularPattern(const indexListC* indices = nullptr) const;
    // From the base point to the last instance, the gaps included.
    int32_t getCircularPositionCount() const;

    // The base point must be a corner, and the pattern must not turn its instances.
    bool detectGridPattern();
    // -1 when a point lies behind the base point.
    double computeGridSpacing(const mVectorT<2>& across, const mVectorT<2>& along, double& extent) const;
    static double getGridCoordinate(const mVectorT<2>& origin, const mVectorT<2>& across, const mVectorT<2>& along,
                                    const mVectorT<2>& point);
    // Row by row, each along `direction1`.
    bool getGridIndices(indexListC& indices) const;
    bool isCompleteGridPattern(const indexListC* indices = nullptr) const;

    // The base point first.
    std::vector<mVectorT<2>> points;
    bool hasRotationCentre, includeBasePoint;

    double angularTolerance = 0;
    bool isCircular = false, counterClockwise = false;
    mVectorT<2> centre;
    double radius = 0, angularStep = 0;

    bool isGrid = false;
    mVectorT<2> direction1, direction2;
    // 0 in a direction in which the points have no extent.
    double spacing1 = 0, spacing2 = 0;
    int32_t count1 = 0, count2 = 0;
};
