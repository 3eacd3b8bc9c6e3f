// Resolves a mirror feature into ordinary features, the images of those that it names.
#pragma once

#include "model/3d/features/mirrorFeature.h"

// The reflection at the plane through the point. The normal must have the length 1.
mMatrixT<4> mirrorTransform(const mVectorT<3>& point, const mVectorT<3>& normal);

// The images of each body's plane, sketch and self take the mirror feature's place in the list, and the view then owns
// it. 0, with nothing changed, unless it names a plane and only bodies that have their sketches.
int convertMirrorFeature(m3dFeatGenC& mirror);
