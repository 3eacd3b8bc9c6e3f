// Everyday work with files and the environment, for the CAD interfaces. The engine does it; each function writes what
// it was asked and what it answered to the code-tracking log.
#pragma once

#include "libs/KoraCore/loader/values/text.h"

namespace KoraCadSystem {

// Expands the references to environment variables, from every source.
mzComStringC resolveEnvironment(const mzComStringC& text);

bool fileExists(const mzComStringC& path);
// True for a folder only.
bool pathExists(const mzComStringC& path);
bool copyFile(const mzComStringC& source, const mzComStringC& destination);
bool deleteFile(const mzComStringC& path);

// This module's file name, without and with its folder.
mzComStringC currentModulName();
mzComStringC currentModulPath();
// In the translation context of this module.
mzComStringC translateString(const mzComStringC& text);

} // namespace KoraCadSystem
