// Turns one feature into simpler ones that give the same solid: a symmetric body into one-sided ones, a sweep into
// pieces between two sections. What is new has "_CPY" in its name. False means that nothing has been changed.
#pragma once

#include "model/3d/features/body.h"
#include "model/3d/features/featureNames.h"
#include "model/3d/features/sweep.h"

// Only among a part's ITEMS. The body starts from a sketch on its far side and goes twice as far. A drafted extrusion,
// which tapers from its sketch to both sides, becomes two.
bool convertSymmetric(m3dFeatBodyC& body);
// For three sections and more.
bool splitSections(m3dFeatSweepC& sweep);

// For many features of the list that `names` knows.
bool convertSymmetric(m3dFeatBodyC& body, m3dFeatureNamesC& names);
bool splitSections(m3dFeatSweepC& sweep, m3dFeatureNamesC& names);
