#include "peers/host/engineLibrary.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/expansion.h"
#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/loader/calls/dispatch.h"
#include "libs/KoraCore/loader/engine/services.h"
#include "libs/KoraCore/loader/engine/startupLoader.h"
#include "peers/KoraCore/standIn.h"
#include "peers/script/luaErrors.h"
#include "peers/script/luaObjects.h"
#include "peers/script/luaValues.h"

#include <utility>

namespace {

template<class Integer>
Integer checkInteger(lua_State* lua, int index) {
    const lua_Integer number = luaL_checkinteger(lua, index);
    luaL_argcheck(lua, std::in_range<Integer>(number), index, "out of range");
    return Integer(number);
}

int setLog(lua_State* lua) {
    engineService<standInI>()->setLogLevel(checkInteger<int32_t>(lua, 1), lua_toboolean(lua, 2));
    return 0;
}

int64_t callStack(void* state) {
    auto* lua = static_cast<lua_State*>(state);
    return lua_pcall(lua, lua_gettop(lua) - 1, LUA_MULTRET, 0);
}

// The other thread has the Lua state to itself: no object leads into it, so neither does a call that is served here.
int runOnThread(lua_State* lua) {
    luaL_checktype(lua, 1, LUA_TFUNCTION);
    mzThreadC thread;
    if (!thread.start(callStack, lua)) return luaL_error(lua, "cannot start a thread");
    while (thread.isRunning()) engineService<standInI>()->serve(1);
    uint32_t status = LUA_ERRRUN;
    thread.join(&status);
    return status == LUA_OK ? lua_gettop(lua) : lua_error(lua);
}

int runningObject(lua_State* lua) {
    mzComPtrT<mzIDispatch> object;
    if (const mzResult status = getRunningObject(luaL_checkstring(lua, 1), 0, object))
        raiseError(lua, makeException("engine.object", "No object '" + toText(lua, 1) + "' is running"), status);
    pushObject(lua, object.get());
    return 1;
}

int loadModule(lua_State* lua) {
    if (mzComPtrT<mzIException> error; loadProductModule(toText(lua, 1), error) != mzOk) raiseError(lua, error);
    return 0;
}

int setVariable(lua_State* lua) {
    engineService<standInI>()->setVariable(toText(lua, 1), toText(lua, 2));
    return 0;
}

int playFault(lua_State* lua) {
    engineService<standInI>()->play(luaL_checkstring(lua, 1), checkInteger<mzResult>(lua, 2));
    return 0;
}

int takeJournal(lua_State* lua) {
    mzComVariantArrayC lines;
    engineService<standInI>()->takeJournal(lines);
    pushValue(lua, lines);
    return 1;
}

} // namespace

void openEngineLibrary(lua_State* lua) {
    static constexpr luaL_Reg functions[] = {{"log", guarded<setLog>},           {"thread", guarded<runOnThread>},
                                             {"object", guarded<runningObject>}, {"load", guarded<loadModule>},
                                             {"variable", guarded<setVariable>}, {"play", guarded<playFault>},
                                             {"journal", guarded<takeJournal>},  {}};
    luaL_newlib(lua, functions);
    lua_setglobal(lua, "engine");
}

mzResult loadProductModule(const mzComStringC& name, mzComPtrT<mzIException>& error) {
    if (lookupModuleExport(name.toStdWString().c_str(), nullptr, nullptr)) return mzOk;
    const std::u16string folder = expandLocked(u"$TALVERO/bin/x86/64", fromEverySource);
    error = makeException("korahost", "Cannot load the module " + name + " from " + mzComStringC(folder));
    return mzFailed;
}
