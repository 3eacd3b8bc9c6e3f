// Paths of Teamcenter folders: names with a slash between them. Inside a name, a backslash stands before every slash
// and backslash.
#pragma once

#include "libs/KoraCore/loader/values/text.h"

// Gives what follows the first name, which goes into `element` without its escapes.
// A backslash at the very end escapes nothing and is left as the rest: a loop must also end on an empty element.
mzComStringC splitFolderPath(const mzComStringC& path, mzComStringC& element);

// Works on characters, because in some encodings a backslash is also the second byte of a letter.
mzComStringC escapeFolderPathElement(mzComStringC name);
