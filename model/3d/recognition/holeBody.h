// Whether a body has the shape of a drilled hole: one extruded circle, or a hole's profile turned fully about the
// sketch's centre line. After false the record holds nothing of use.
#pragma once

#include "model/3d/features/body.h"
#include "model/3d/recognition/holeProfile.h"

// Of either kind, and with one thread at most.
bool recogniseHoleBody(m3dHoleDescriptionS& hole, m3dSketchC& sketch, m3dFeatBodyC& body);
bool recogniseExtrudedHole(m3dHoleDescriptionS& hole, m3dFeatExtrudeC& extrusion, m3dSketchBaseC& sketch);
bool recogniseRotatedHole(m3dHoleDescriptionS& hole, m3dFeatRotateC& rotation, m3dSketchBaseC& sketch);
