// Script variables, and following a value through variables and default members to what it stands for.
// Scripts can close such chains into rings; every walk ends at an object that it has already visited.
#pragma once

#include "libs/KoraCore/loader/calls/dispatch.h"

uint32_t symbolFlags(const mzComPtrT<mzScriptSymbolRefI>& symbol);
mzComVariantC symbolValue(const mzComPtrT<mzScriptSymbolRefI>& symbol);
mzResult getSymbolValue(const mzComPtrT<mzScriptSymbolRefI>& symbol, mzComVariantC& out);
mzResult setSymbolValue(const mzComPtrT<mzScriptSymbolRefI>& symbol, const mzComVariantC& value);

mzComPtrT<mzScriptSymbolRefI> toSymbolRef(const mzIDispatchC& client);
bool isSymbolReference(const mzIDispatchC& client);

// The last object on the way through script variables.
mzComVariantC resolveSymbolObject(const mzIDispatchC& client);
// The first value on the way through default members that is no object; empty when a call fails.
mzComVariantC resolveDefaultValue(const mzIDispatchC& client);
