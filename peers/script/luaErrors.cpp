#include "peers/script/luaErrors.h"

#include "libs/platform/platform.h"
#include "peers/script/luaValues.h"

namespace {

constexpr const char* errorType = "error";
// Scripts can change an error table, and so close its chain into a ring.
constexpr int longestChain = 100;

bool isErrorTable(lua_State* lua, int index) {
    if (!lua_istable(lua, index) || !lua_getmetatable(lua, index)) return false;
    luaL_getmetatable(lua, errorType);
    const bool same = lua_rawequal(lua, -1, -2);
    lua_pop(lua, 2);
    return same;
}

mzComStringC displayText(lua_State* lua, int index) {
    luaL_tolstring(lua, index, nullptr);
    mzComStringC text = toText(lua, -1);
    lua_pop(lua, 1);
    return text;
}

mzComPtrT<mzIException> readChain(lua_State* lua, int index, int length) {
    if (!lua_istable(lua, index) || length == longestChain) return {};
    luaL_checkstack(lua, 8, nullptr);
    index = lua_absindex(lua, index);
    for (const char* field : {"code", "source", "description", "inner"}) lua_getfield(lua, index, field);
    mzComPtrT<mzIException> error = new mzComExceptionC(uint32_t(lua_tointeger(lua, -4)), displayText(lua, -3),
                                                        displayText(lua, -2), readChain(lua, -1, length + 1));
    lua_pop(lua, 4);
    return error;
}

int errorToString(lua_State* lua) {
    const std::string text = errorText(readChain(lua, 1, 0));
    lua_pushlstring(lua, text.data(), text.size());
    return 1;
}

void pushError(lua_State* lua, const mzComPtrT<mzIException>& error) {
    const auto [source, description, code, inner] = fieldsOf(error);
    luaL_checkstack(lua, 4, nullptr);
    lua_createtable(lua, 0, 4);
    pushText(lua, source);
    lua_setfield(lua, -2, "source");
    pushText(lua, description);
    lua_setfield(lua, -2, "description");
    lua_pushinteger(lua, code);
    lua_setfield(lua, -2, "code");
    if (inner) {
        pushError(lua, inner);
        lua_setfield(lua, -2, "inner");
    }
    if (luaL_newmetatable(lua, errorType)) {
        lua_pushcfunction(lua, guarded<errorToString>);
        lua_setfield(lua, -2, "__tostring");
    }
    lua_setmetatable(lua, -2);
}

// "file:line" of the innermost running function that is written in Lua.
mzComStringC currentPlace(lua_State* lua) {
    lua_Debug frame;
    for (int level = 0; lua_getstack(lua, level, &frame); ++level) {
        lua_getinfo(lua, "Sl", &frame);
        if (frame.currentline <= 0) continue;
        return mzComStringC(platform::fromUtf8(frame.short_src)) + ":" + mzComStringC::number(frame.currentline);
    }
    return {};
}

// Lua begins its own messages with "file:line: ", but not that of `assert` and none that a C function is blamed for.
bool holdsPlace(lua_State* lua, int index) {
    if (lua_type(lua, index) != LUA_TSTRING) return false;
    std::string_view head = lua_tostring(lua, index);
    head = head.substr(0, head.find(": "));
    const size_t colon = head.find_last_not_of("0123456789");
    return colon != head.npos && colon + 1 < head.size() && head[colon] == ':';
}

} // namespace

errorFieldsS fieldsOf(const mzComPtrT<mzIException>& error) {
    errorFieldsS fields;
    error->getSource(fields.source);
    error->getDescription(fields.description);
    error->getCode(fields.code);
    error->getInnerException(fields.inner);
    return fields;
}

void raiseError(lua_State* lua, const mzComPtrT<mzIException>& error, mzResult status) {
    pushError(lua, error);
    if (status != mzFailed) {
        lua_pushinteger(lua, status);
        lua_setfield(lua, -2, "code");
    }
    lua_error(lua);
    std::terminate(); // lua_error does not return, but is not declared so
}

mzComPtrT<mzIException> toError(lua_State* lua, int index) {
    return isErrorTable(lua, index) ? readChain(lua, index, 0) : makeException(luaSource, displayText(lua, index));
}

int addErrorPlace(lua_State* lua) {
    const mzComPtrT<mzIException> error = toError(lua, 1);
    if (const mzComStringC place = currentPlace(lua); !place.isEmpty() && !holdsPlace(lua, 1))
        error->appendInnerException(makeException(luaSource, placePrefix + place).get());
    pushError(lua, error);
    return 1;
}

std::string errorText(const mzComPtrT<mzIException>& error) {
    // Empty sources, and descriptions that begin with a line break, would leave empty lines.
    std::string text;
    for (const char each : exceptionChainText(error, "\n").toStdString())
        if (each != '\n' || !(text.empty() || text.ends_with('\n'))) text += each;
    return text;
}
