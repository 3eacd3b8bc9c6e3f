#include "peers/script/luaState.h"

#include "libs/platform/platform.h"
#include "peers/script/luaErrors.h"
#include "peers/script/luaObjects.h"
#include "peers/script/luaValues.h"

namespace {

// Only source text: Lua does not check precompiled code.
void pushChunk(lua_State* lua, std::string_view source, const mzComStringC& name) {
    if (luaL_loadbufferx(lua, source.data(), source.size(), name.toStdString().c_str(), "t") != LUA_OK) lua_error(lua);
}

struct protectedCallS {
    const std::function<void(lua_State*)>& body;
    mzComPtrT<mzIException> error;
};

int runBody(lua_State* lua) {
    const auto& call = *static_cast<protectedCallS*>(lua_touserdata(lua, 1));
    lua_pop(lua, 1);
    call.body(lua);
    return 0;
}

// Reading an error may run the script's code and so raise another.
int readError(lua_State* lua) {
    static_cast<protectedCallS*>(lua_touserdata(lua, 2))->error = toError(lua, 1);
    return 0;
}

} // namespace

luaStateC::luaStateC() : state_(luaL_newstate(), lua_close) {
    const auto open = [](lua_State* lua) {
        luaL_openlibs(lua);
        openObjects(lua);
    };
    if (mzComPtrT<mzIException> error; !state_ || protect(open, error) != mzOk) throw std::bad_alloc();
}

mzResult luaStateC::runFile(const mzComStringC& path, const mzComVariantArrayC& args, mzComPtrT<mzIException>& error) {
    mzResult failure = scriptUnreadable;
    const auto run = [&](lua_State* lua) {
        pushScriptFile(lua, path);
        failure = mzFailed;
        lua_call(lua, pushElements(lua, args), 0);
    };
    return protect(run, error) == mzOk ? mzOk : failure;
}

mzResult luaStateC::evaluate(const mzComStringC& expression, mzComVariantC& result, mzComPtrT<mzIException>& error) {
    const auto run = [&](lua_State* lua) {
        pushChunk(lua, ("return " + expression).toStdString(), "=expression");
        lua_call(lua, 0, 1);
        result = toValue(lua, -1);
    };
    return protect(run, error);
}

mzResult luaStateC::protect(const std::function<void(lua_State*)>& body, mzComPtrT<mzIException>& error) {
    lua_State* lua = state_.get();
    const int top = lua_gettop(lua);
    protectedCallS call{body, {}};
    lua_pushcfunction(lua, guarded<addErrorPlace>);
    lua_pushcfunction(lua, guarded<runBody>);
    lua_pushlightuserdata(lua, &call);
    const bool failed = lua_pcall(lua, 1, 0, top + 1) != LUA_OK;
    if (failed) {
        lua_pushcfunction(lua, guarded<readError>);
        lua_insert(lua, -2);
        lua_pushlightuserdata(lua, &call);
        error = lua_pcall(lua, 2, 0, 0) == LUA_OK ? call.error : makeException("Lua", "error in error handling");
    }
    lua_settop(lua, top);
    return failed ? mzFailed : mzOk;
}

void luaStateC::collectGarbage() { lua_gc(state_.get(), LUA_GCCOLLECT); }

// Lua's own loader cannot open every path on Windows.
void pushScriptFile(lua_State* lua, const mzComStringC& path) {
    const std::optional<std::string> content = platform::readFile(path.toStdWString());
    if (!content) raiseError(lua, makeException("Lua", "cannot read " + path));
    std::string_view source = *content;
    if (source.starts_with("\xEF\xBB\xBF")) source.remove_prefix(3);
    if (source.starts_with('#')) source.remove_prefix(std::min(source.find('\n'), source.size()));
    pushChunk(lua, source, "@" + path);
}
