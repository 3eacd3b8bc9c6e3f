// Replaces the bodies that make drilled holes by drillings, which say what the hole measures and keep a copy of the
// sketch and the body as their history. The solid stays as it was.
#pragma once

#include "model/3d/features/drilling.h"
#include "model/3d/recognition/holeBody.h"

// The holes of a part are its CUT items, those of a negative part its BASE items. Whatever named a body names its
// drilling afterwards, and a sketch that nothing uses any more goes. `hole` is only room to work in.
void detectDrillingsInList(m3dHoleDescriptionS& hole, const m3dFeatureBaseCollectionC& items, bool negative);

// "Drilling <number>", detached and owned by the view. It has the body's thread and the sketch's cosmetic drawings,
// and runs the way of its thread unless a conical bottom or a taper says where it starts.
m3dFeatDrillingC buildDrillingFeature(const m3dHoleDescriptionS& hole, int32_t number, const m3dSketchC& sketch,
                                      const m3dFeatBodyC& body);

// In the part that holds the list: a level that leaves out features of a drilling's history leaves out the drilling
// instead. A name that an item still bears means that item, and stays.
void replaceHistoryNamesInDetailLevels(const m3dFeatureBaseCollectionC& items);
