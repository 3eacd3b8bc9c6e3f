// A Lua file as an object. Its members are the fields of the table that the file returns, or else the globals that it
// sets: functions are methods, other values are properties to read, and names match in any case.
#pragma once

#include "libs/KoraCore/loader/values/variant.h"

// Runs the file in a Lua state that lives as long as the object, which is bound to the calling thread.
mzResult loadLuaModule(const mzComStringC& path, mzComPtrT<mzIDispatch>& module, mzComPtrT<mzIException>& error);
