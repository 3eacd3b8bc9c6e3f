// The engine's objects in Lua. `object.Name` reads a property, or gives the method of that name; `object.Name = value`
// writes one; `object(...)` calls the default member; collections answer `#` and `pairs`.
#pragma once

#include "libs/KoraCore/interfaces/objects.h"
#include "peers/script/luaHeaders.h"

// Prepares the state for objects and sets the globals `create`, `array`, `dictionary` and `ref`.
void openObjects(lua_State* lua);

// One object is one Lua value, so it compares equal to itself and serves as a table key. Null is nil.
void pushObject(lua_State* lua, mzIUnknown* object);
// Null for any other value.
mzIUnknown* toObject(lua_State* lua, int index);
