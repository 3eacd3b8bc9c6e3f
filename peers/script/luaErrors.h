// Errors on both sides of the binding. In Lua an error object is the table {source, description, code, inner}, whose
// text form is the whole chain.
#pragma once

#include "libs/KoraCore/loader/calls/exception.h"
#include "peers/script/luaHeaders.h"

#include <exception>

struct errorFieldsS {
    mzComStringC source, description;
    uint32_t code = mzFailed;
    mzComPtrT<mzIException> inner;
};
errorFieldsS fieldsOf(const mzComPtrT<mzIException>& error);

// A status that says more than "failed" takes the place of the outermost code.
[[noreturn]] void raiseError(lua_State* lua, const mzComPtrT<mzIException>& error, mzResult status = mzFailed);
// For any value that a script may raise.
mzComPtrT<mzIException> toError(lua_State* lua, int index);
// The message handler that adds the place in the script to an error, unless it is a message that already holds one.
// The place ends the chain: an error from `luaSource` whose description begins with `placePrefix`.
int addErrorPlace(lua_State* lua);
inline constexpr const char* luaSource = "Lua";
inline constexpr const char* placePrefix = "raised at ";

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
