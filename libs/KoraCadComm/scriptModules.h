// Script modules and expressions, which run in the host's script engine. A module is a client whose members are the
// module's functions; it is empty when there is no such module.
#pragma once

#include "libs/KoraCore/loader/calls/dispatch.h"

namespace KoraCadComm {

mzIDispatchC loadVBSModule(const mzComStringC& name, const mzComStringC& file);
mzIDispatchC getVBSModule(const mzComStringC& name);
// 1 when it was evaluated. Otherwise 0, and `result` is as it was.
int32_t evalVBSExpression(const mzComStringC& expression, mzComVariantC& result);

} // namespace KoraCadComm
