// The sources of variables that lie outside the store: the process environment, the registry and a few folders of the
// system. They are read afresh on every look-up, and an empty value counts as none.
#pragma once

#include "libs/KoraCadSystem/sysString.h"

#include <string_view>

// The process environment, the user's and the machine's environment in the registry, then the built-in names
// SystemRoot, SystemTemp and UserAppData.
bool systemVariableLookup(std::u16string_view name, mzSysStringC& out);

// The product's path keys.
bool installPathLookupUser(std::u16string_view name, mzSysStringC& out);
bool installPathLookupMachine(std::u16string_view name, mzSysStringC& out);
