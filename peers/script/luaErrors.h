// Errors on both sides of the binding. In Lua an error object is the table {source, description, code, inner}, whose
// text form is the whole chain.
#pragma once

#include "libs/KoraCore/loader/calls/exception.h"

#include <exception>
#include <lua.hpp>

// A status that says more than "failed" takes the place of the outermost code.
[[noreturn]] void raiseError(lua_State* lua, const mzComPtrT<mzIException>& error, mzResult status = mzFailed);
// For any value that a script may raise.
mzComPtrT<mzIException> toError(lua_State* lua, int index);
// The message handler that adds to an error table the place in the script, which Lua's own messages already hold.
int addErrorPlace(lua_State* lua);

// One line each for the sources and descriptions of the chain, in UTF-8.
std::string errorText(const mzComPtrT<mzIException>& error);

// Every function given to Lua is wrapped in this: Lua would catch a C++ exception and lose its text.
template<lua_CFunction Function>
int guarded(lua_State* lua) {
    try {
        return Function(lua);
    } catch (const std::exception& thrown) {
        return luaL_error(lua, "%s", thrown.what());
    }
}
