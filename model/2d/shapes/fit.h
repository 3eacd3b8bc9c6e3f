// Replaces a polyline by lines, arcs and circles, greedily and in one pass: four or more points on one circle make an
// arc, or the circle when they come back to the first, unless the polyline rests or turns back at one of them; segments
// that keep their direction make one line.
#pragma once

#include "model/2d/shapes/shape.h"

// Appends the shapes in the order of the points, and counts them. `tolerance` is how far a point may lie off a circle,
// and a hundredth of it how far the cosine between two segments of a line may fall short of 1.
// Only the next point is tested, so the arc of a small, densely sampled curve can stray far beyond the tolerance.
int32_t fitPolyline(const mPolyline2dC& points, double tolerance, mBaseShapes2dC* out);
