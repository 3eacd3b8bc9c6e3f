// Makes the features that a pattern stands for: a copy of its base on each point, the copies of the sketches that these
// are built on, and a plane for every such sketch that lies in none of the planes before the pattern.
#pragma once

#include "model/3d/features/pattern.h"

// The motion that carries the base onto a point of the pattern's sketch.
mMatrixT<4> computeInstancePlacement(m3dFeatPatternC& pattern, const mVectorT<2>& point);

// The pattern's HISTORY: planes, then sketches, then the copies. One that is there is not built again, and that of a
// pattern without a base is empty.
m3dFeatAlternateHistoryC getExpandedHistory(const m3dFeatPatternC& pattern);
// Makes a missing one. Call `names.expand`, which knows the copies then.
void expandPattern(m3dFeatPatternC pattern, m3dFeatureNamesC& names);

// Before a pattern explodes, or all of them: a sketch or a plane gets another name where it would have a namesake among
// the items, such as that of an earlier pattern with the same name.
void nameCopiesApart(const m3dFeatureBaseCollectionC& list, m3dFeatureNamesC& names, const m3dFeatPatternC& only = {});
// Before any of a list's patterns explodes: what the others repeat would be taken from among its copies, or be gone.
void expandPatterns(const m3dFeatureBaseCollectionC& list);
