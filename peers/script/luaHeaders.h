// Lua's headers, but not <lua.hpp>, which declares C names: the functions of a Lua compiled as C++ can have C++ names,
// and have them on Debian 13.
#pragma once

#include <lauxlib.h>
#include <lua.h>
#include <lualib.h>
