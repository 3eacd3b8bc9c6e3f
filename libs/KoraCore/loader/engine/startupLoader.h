// Finds the modules of the product in "$TALVERO/bin/x86/64", loads each on first need and looks up its exports.
// A module that failed to load is not tried again, and none is ever unloaded.
#pragma once

// True when `*slot` is set afterwards; a set slot is left alone. Without an export name it only loads the module.
bool lookupModuleExport(const char16_t* moduleName, const char* exportName, void** slot);
// The same in the engine module.
bool lookupExport(const char* exportName, void** slot);
