// One Lua state with the standard libraries and `create`, `array`, `dictionary` and `ref`.
// It runs on one thread at a time and never leaves the module that made it.
#pragma once

#include "libs/KoraCore/loader/values/variant.h"

#include <functional>
#include <memory>

struct lua_State;

// The status for a script that cannot be read or is not Lua: nothing of it has run.
inline constexpr mzResult scriptUnreadable = 2;

// No Lua error leaves these operations: a failure is a status other than mzOk and an error object.
class luaStateC {
public:
    luaStateC();

    // The script gets the arguments as `...`.
    mzResult runFile(const mzComStringC& path, const mzComVariantArrayC& args, mzComPtrT<mzIException>& error);
    // A failure leaves `result` alone.
    mzResult evaluate(const mzComStringC& expression, mzComVariantC& result, mzComPtrT<mzIException>& error);
    // For work with Lua's own interface. `body` starts with an empty stack and may raise errors.
    mzResult protect(const std::function<void(lua_State*)>& body, mzComPtrT<mzIException>& error);
    // Releases the objects that the scripts no longer reach.
    void collectGarbage();

private:
    const std::unique_ptr<lua_State, void (*)(lua_State*)> state_;
};

// Pushes the file as a function, or raises an error.
void pushScriptFile(lua_State* lua, const mzComStringC& path);
