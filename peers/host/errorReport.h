// What the user reads of an error that no script has caught.
#pragma once

#include "libs/KoraCore/interfaces/objects.h"

#include <string>

// "file:line: cause", and the other texts of the chain indented below it, each on a line of its own. In UTF-8.
std::string errorReport(const mzComPtrT<mzIException>& error);
