// Where `require` looks first: beside the script, then in the current folder.
// Lua's own search, which follows, cannot open every path on Windows.
#pragma once

#include "libs/KoraCore/loader/values/text.h"
#include "peers/script/luaHeaders.h"

void searchScriptsBeside(lua_State* lua, const mzComStringC& script);
