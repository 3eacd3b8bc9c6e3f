// The unit of a document is the length of one of its numbers.
#pragma once

#include <cmath>

// Any other number would collapse, mirror or destroy the geometry that is converted to it.
inline bool isUnit(double unit) { return std::isfinite(unit) && unit > 0; }
// What a stored unit counts as.
inline double unitOrOne(double stored) { return isUnit(stored) ? stored : 1.0; }
