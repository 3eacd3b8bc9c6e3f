// Placements whose numbers are exact, so that a moved mesh can be compared as text.
#pragma once

#include "model/mesh/assembly.h"
#include "model/mesh/part.h"
#include "tests/model/core/matchers.h"
#include "tests/model/core/shapes.h"

// About z; then 10 along x.
inline mMatrixT<4> quarterTurnAndShift() { return shiftBy({10, 0, 0}).setXAxis({0, 1, 0}).setYAxis({-1, 0, 0}); }

// An eighth of a turn about z that stretches: the images of two corners of a box don't enclose the others.
inline mMatrixT<4> diagonalTurn() { return shiftBy({}).setXAxis({1, 1, 0}).setYAxis({-1, 1, 0}); }
