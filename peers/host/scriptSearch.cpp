#include "peers/host/scriptSearch.h"

#include "libs/KoraCadSystem/modules.h"
#include "libs/platform/platform.h"
#include "peers/script/luaErrors.h"
#include "peers/script/luaState.h"
#include "peers/script/luaValues.h"

namespace {

// One of `package.searchers`. Its upvalue is the script's folder.
int findScript(lua_State* lua) {
    const mzComStringC file = toText(lua, 1).replace(".", "/") + ".lua";
    const mzComStringC besideScript = toText(lua, lua_upvalueindex(1)) + file;
    for (const mzComStringC& path : {besideScript, file}) {
        if (!platform::pathExists(path.toStdWString())) continue;
        pushScriptFile(lua, path);
        pushText(lua, path);
        return 2;
    }
    pushText(lua, "no file '" + besideScript + "'");
    return 1;
}

} // namespace

void searchScriptsBeside(lua_State* lua, const mzComStringC& script) {
    lua_getglobal(lua, "package");
    lua_getfield(lua, -1, "searchers");
    // The first place stays with `package.preload`.
    for (lua_Integer place = luaL_len(lua, -1); place >= 2; --place) {
        lua_rawgeti(lua, -1, place);
        lua_rawseti(lua, -2, place + 1);
    }
    pushText(lua, script.left(script.length() - uint32_t(baseNameOf(script.toStdWString()).size())));
    lua_pushcclosure(lua, guarded<findScript>, 1);
    lua_rawseti(lua, -2, 2);
    lua_pop(lua, 2);
}
