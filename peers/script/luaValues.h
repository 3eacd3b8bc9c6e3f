// Script values as Lua values and back: nil is the empty value, texts are UTF-8, and a sequence is a list.
// What has no counterpart raises a Lua error; nothing is cut to fit.
#pragma once

#include "libs/KoraCore/loader/values/variant.h"
#include "peers/script/luaHeaders.h"

void pushText(lua_State* lua, const mzComStringC& text);
void pushValue(lua_State* lua, const mzComVariantC& value);
// Each element on its own; gives their number.
int pushElements(lua_State* lua, const mzComVariantArrayC& list);

mzComStringC toText(lua_State* lua, int index);
mzComVariantC toValue(lua_State* lua, int index);
mzComVariantArrayC toList(lua_State* lua, int index);
// The values from `first` to the top of the stack.
mzComVariantArrayC toArguments(lua_State* lua, int first);
