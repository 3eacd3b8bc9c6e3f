// Between directions and angles, which count counter-clockwise from the x axis. Shapes store degrees.
#pragma once

#include "model/core/geometry/vector.h"

#include <numbers>

inline constexpr double fullTurnRadians = 2 * std::numbers::pi;

constexpr double degreesToRadians(double degrees) { return degrees / 180.0 * std::numbers::pi; }
inline mVectorT<2> directionAtRadians(double radians) { return {std::cos(radians), std::sin(radians)}; }
// At least 0 and below 360.
inline double degreesOfDirection(const mVectorT<2>& direction) { return angleDeg2d({1, 0}, direction); }
