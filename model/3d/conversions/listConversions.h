// Rewrites a whole feature list for a system that doesn't know patterns, drafts, symmetric bodies or long sweeps.
// The solid stays the same, but for `swapBaseAndCut` and a pattern of a pattern, whose copies lie on the first row.
#pragma once

#include "model/3d/features/featureList.h"

// Which bodies `convertBodyFeatures` takes, of those that are symmetric.
enum m3dBodySelectionE : uint32_t { allBodies = 1, draftedExtrusions = 2, allExtrusions = 4, allRotations = 8 };

// From last to first. True when the list held a pattern, even one that had to stay.
bool explodeFeaturePatterns(const m3dFeatureBaseCollectionC& list);
// Always 1.
int explodeDraftedExtrusions(const m3dFeatureBaseCollectionC& list);
// With mode 0 the items that carry one of the tags, with 1 the others, and then what comes out of them. False at the
// first that can't be exploded; those before it stay so.
bool explodeByTags(const m3dFeatureBaseCollectionC& list, int mode, const m3dNameListC& tags);

// These two are true when they have changed the list.
bool convertBodyFeatures(const m3dFeatureBaseCollectionC& list, uint32_t flags);
bool convertSweepFeatures(const m3dFeatureBaseCollectionC& list);

// Also in every history that is there. A missing expansion will be made of the swapped base. A drilling still answers
// that it removes material.
void swapBaseAndCut(const m3dFeatureBaseCollectionC& list);
