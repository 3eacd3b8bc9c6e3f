// The collections of scripts: the list "tvxtools.array" and the keyed record "scripting.dictionary".
#pragma once

#include "peers/KoraCore/components.h"

// A new "tvxtools.array" of these items.
mzIDispatchC makeScriptList(mzComVariantArrayC items);
