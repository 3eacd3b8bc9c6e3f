// Makes one closed outline of shapes that were drawn or imported in any order and sense.
#pragma once

#include "model/3d/shapes/loops.h"

// Orders and reverses the shapes so that each ends where the next begins. New lines lead from each connected piece to
// the nearest other one, and from the last back to the first, also where there is no gap. A shape without end points
// takes no part and comes first. Answers 1.
int chainShapes(m3dShapesC& shapes);
