// The start.env files in which an installation defines its variables: sections that apply always, by a process
// variable or by a path's existence, and includes. They are read once; what is missing or malformed is passed over.
// Callers hold the environment lock.
#pragma once

#include "libs/KoraCadSystem/environment.h"

#include <string_view>

// Loads the files first when that has not happened yet.
bool startEnvVariableLookup(std::u16string_view name, mzSysStringC& out);

// Reads the start.env nearest above `moduleFile`, then the one above the TALVERO_INSTALLDIR that it may define.
// Only the first call does anything, and not even that one when the process variable TALVERO_NOSTARTENV is 1.
void loadStartEnv(std::u16string_view moduleFile);

// The folders in which a start.env is looked for, nearest first. The last component of `path` is taken for a file.
std::vector<mzSysStringC> startEnvFolders(std::u16string_view path);
