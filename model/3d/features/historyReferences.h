// What the features of a history name outside of it. A copied feature's history moves with the copy, but these don't.
#pragma once

#include "model/3d/features/featureList.h"

#include <functional>

// Visits each such name with the feature that bears the reference, also in the histories within, and these first.
// A name means a feature of the list that it is used in, or of the nearest history around that, before an outer one.
void forEachOuterReference(const m3dFeatAlternateHistoryC& history,
                           const std::function<void(m3dFeatGenC& user, const mzComStringC& name)>& visit);
