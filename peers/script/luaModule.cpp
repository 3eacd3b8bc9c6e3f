#include "peers/script/luaModule.h"

#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/loader/proxy/proxyObject.h"
#include "peers/script/luaState.h"
#include "peers/script/luaValues.h"

namespace {

// In the registry.
constexpr const char* moduleMembers = "module members";

// The file gets globals of its own, so that Lua's libraries do not become members.
void runModuleFile(lua_State* lua, const mzComStringC& path) {
    lua_newtable(lua);
    lua_createtable(lua, 0, 1);
    lua_pushglobaltable(lua);
    lua_setfield(lua, -2, "__index");
    lua_setmetatable(lua, -2);

    pushScriptFile(lua, path);
    lua_pushvalue(lua, -2);
    lua_setupvalue(lua, -2, 1);
    lua_call(lua, 0, 1);
    if (!lua_istable(lua, -1)) lua_pop(lua, 1);
    lua_setfield(lua, LUA_REGISTRYINDEX, moduleMembers);
}

// Leaves the member on top of the stack when there is one. The exact spelling wins.
bool findMember(lua_State* lua, const mzComStringC& name) {
    lua_getfield(lua, LUA_REGISTRYINDEX, moduleMembers);
    pushText(lua, name);
    if (lua_rawget(lua, -2) != LUA_TNIL) return true;
    for (; lua_next(lua, -2); lua_pop(lua, 1))
        if (lua_type(lua, -2) == LUA_TSTRING && name.compare(toText(lua, -2), ignoreCase) == 0) return true;
    return false;
}

class luaModuleC : public proxyClassT<luaModuleC> {
public:
    static constexpr namesS names{"luaModuleC"};

    mzResult load(const mzComStringC& path, mzComPtrT<mzIException>& error) {
        return state_.protect([&](lua_State* lua) { runModuleFile(lua, path); }, error);
    }

    // The base, whose table is empty, brings a foreign thread's call back here and words the lack of a member.
    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override {
        if (getCurrentThreadId() != creatorThreadId())
            return proxyObjectC::invokeByName(name, flags, args, result, error);

        bool answered = false;
        const auto answer = [&](lua_State* lua) {
            if (!findMember(lua, name)) return;
            const bool isMethod = lua_isfunction(lua, -1);
            answered = isMethod ? flags & callMethod : (flags & callPropertyGet) && args.count() == 0;
            if (!answered) return;
            if (isMethod) lua_call(lua, pushElements(lua, args), 1);
            result = toValue(lua, -1);
        };
        const mzComPtrT<mzIDispatch> keptAlive = this; // the script may unload its own module
        const mzResult status = state_.protect(answer, error);
        // An idle state never collects: it would keep the call's objects alive, which may include this one.
        state_.collectGarbage();
        if (status != mzOk) {
            result.clear();
            return mzFailed;
        }
        return answered ? mzOk : proxyObjectC::invokeByName(name, flags, args, result, error);
    }

private:
    luaStateC state_;
};

} // namespace

mzResult loadLuaModule(const mzComStringC& path, mzComPtrT<mzIDispatch>& module, mzComPtrT<mzIException>& error) {
    const mzComPtrT<luaModuleC> loaded = new luaModuleC;
    const mzResult status = loaded ? loaded->load(path, error) : mzFailed;
    module = status == mzOk ? loaded.get() : nullptr;
    return status;
}
