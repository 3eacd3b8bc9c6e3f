#include "peers/host/teamcenterLibrary.h"

#include "peers/script/luaErrors.h"
#include "peers/teamcenter/control.h"

#include <algorithm>

namespace {

using Teamcenter::messageC;

constexpr int deepestNesting = 32;

messageC toMessage(lua_State* lua, int index, int depth = 0);

// Bytes as they are: the content of a file is no text.
std::string toBytes(lua_State* lua, int index) {
    std::size_t size = 0;
    const char* bytes = lua_tolstring(lua, index, &size);
    return {bytes, size};
}

messageC tableToMessage(lua_State* lua, int table, int depth) {
    if (depth == deepestNesting) luaL_error(lua, "the table is nested too deeply");
    luaL_checkstack(lua, 3, nullptr);
    messageC::recordS record;
    for (lua_pushnil(lua); lua_next(lua, table); lua_pop(lua, 1)) {
        if (lua_type(lua, -2) == LUA_TSTRING) record.push_back({toBytes(lua, -2), toMessage(lua, -1, depth + 1)});
    }
    // Lua's order differs from run to run.
    std::sort(record.begin(), record.end(), [](const auto& a, const auto& b) { return a.name < b.name; });
    if (!record.empty()) return record;

    messageC::listS list;
    for (lua_Integer place = 1; lua_rawgeti(lua, table, place) != LUA_TNIL; ++place, lua_pop(lua, 1))
        list.push_back(toMessage(lua, -1, depth + 1));
    lua_pop(lua, 1);
    return list;
}

messageC toMessage(lua_State* lua, int index, int depth) {
    if (lua_isboolean(lua, index)) return lua_toboolean(lua, index) != 0;
    if (lua_isinteger(lua, index)) return int64_t(lua_tointeger(lua, index));
    if (lua_type(lua, index) == LUA_TNUMBER) return lua_tonumber(lua, index);
    if (lua_isstring(lua, index)) return toBytes(lua, index);
    if (lua_istable(lua, index)) return tableToMessage(lua, lua_absindex(lua, index), depth);
    if (!lua_isnoneornil(lua, index)) luaL_error(lua, "the server takes no %s, but a UID", luaL_typename(lua, index));
    return {};
}

void pushMessage(lua_State* lua, const messageC& message) {
    luaL_checkstack(lua, 3, nullptr);
    if (message.isNothing())
        lua_pushnil(lua);
    else if (message.is<bool>())
        lua_pushboolean(lua, message.flag());
    else if (message.is<int64_t>())
        lua_pushinteger(lua, message.integer());
    else if (message.is<double>())
        lua_pushnumber(lua, std::get<double>(message.value));
    else if (message.is<std::string>())
        lua_pushlstring(lua, message.text().data(), message.text().size());
    else
        lua_newtable(lua);

    lua_Integer place = 0;
    for (const messageC& element : message.list()) {
        pushMessage(lua, element);
        lua_rawseti(lua, -2, ++place);
    }
    for (const auto& [name, value] : message.record()) {
        pushMessage(lua, value);
        lua_setfield(lua, -2, name.c_str());
    }
}

// Its upvalue is the command's name.
int runCommand(lua_State* lua) {
    pushMessage(lua, Teamcenter::control(lua_tostring(lua, lua_upvalueindex(1)), toMessage(lua, 1)));
    return 1;
}

int findCommand(lua_State* lua) {
    luaL_checkstring(lua, 2);
    lua_pushcclosure(lua, guarded<runCommand>, 1);
    return 1;
}

} // namespace

void openTeamcenterLibrary(lua_State* lua) {
    static constexpr luaL_Reg metamethods[] = {{"__index", guarded<findCommand>}, {}};
    lua_newtable(lua);
    luaL_newlib(lua, metamethods);
    lua_setmetatable(lua, -2);
    lua_setglobal(lua, "teamcenter");
}
