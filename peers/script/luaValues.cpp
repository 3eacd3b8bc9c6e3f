#include "peers/script/luaValues.h"

#include "libs/platform/platform.h"
#include "peers/script/luaObjects.h"

#include <utility>

namespace {

// Also what ends the walk through a table that holds itself.
constexpr int deepestList = 100;
constexpr lua_Integer largestExactDouble = lua_Integer(1) << 53;

mzComVariantC readValue(lua_State* lua, int index, int depth);

// The engine's integers have 32 bits. A larger one travels as a double where that keeps all its digits.
mzComVariantC readInteger(lua_State* lua, int index) {
    const lua_Integer number = lua_tointeger(lua, index);
    if (std::in_range<int32_t>(number)) return int32_t(number);
    if (number < -largestExactDouble || number > largestExactDouble)
        luaL_error(lua, "the integer %I is too large for a script value", number);
    return double(number);
}

mzComVariantArrayC readList(lua_State* lua, int index, int depth) {
    if (depth == deepestList) luaL_error(lua, "a list holds itself or is nested too deeply");
    luaL_checkstack(lua, 4, nullptr);
    index = lua_absindex(lua, index);
    const auto length = lua_Integer(lua_rawlen(lua, index));
    for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1)) {
        const lua_Integer position = lua_isinteger(lua, -2) ? lua_tointeger(lua, -2) : 0;
        if (position < 1 || position > length)
            luaL_error(lua, "a list cannot have the key '%s': use dictionary{...}", luaL_tolstring(lua, -2, nullptr));
    }

    mzComVariantArrayC list;
    for (lua_Integer position = 1; position <= length; ++position) {
        lua_rawgeti(lua, index, position);
        list << readValue(lua, -1, depth + 1);
        lua_pop(lua, 1);
    }
    return list;
}

mzComVariantC readValue(lua_State* lua, int index, int depth) {
    switch (lua_type(lua, index)) {
    case LUA_TNONE:
    case LUA_TNIL: return {};
    case LUA_TBOOLEAN: return lua_toboolean(lua, index) != 0;
    case LUA_TNUMBER: return lua_isinteger(lua, index) ? readInteger(lua, index) : lua_tonumber(lua, index);
    case LUA_TSTRING: return toText(lua, index);
    case LUA_TTABLE: return readList(lua, index, depth);
    }
    mzIUnknown* object = toObject(lua, index);
    if (!object) luaL_error(lua, "a %s cannot become a script value", luaL_typename(lua, index));
    return object;
}

void pushList(lua_State* lua, const mzComVariantArrayC& list) {
    const uint32_t count = list.count();
    lua_createtable(lua, int(count), 0);
    for (uint32_t i = 0; i < count; ++i) {
        pushValue(lua, list[i]);
        lua_rawseti(lua, -2, i + 1);
    }
}

} // namespace

void pushText(lua_State* lua, const mzComStringC& text) {
    const std::string bytes = text.toStdString();
    lua_pushlstring(lua, bytes.data(), bytes.size());
}

void pushValue(lua_State* lua, const mzComVariantC& value) {
    luaL_checkstack(lua, 4, nullptr);
    if (bool flag = false; value.getBool(flag) == mzOk) return lua_pushboolean(lua, flag);
    if (int32_t number = 0; value.getInt(number) == mzOk) return lua_pushinteger(lua, number);
    if (double number = 0; value.getDouble(number) == mzOk) return lua_pushnumber(lua, number);
    if (auto text = mzComStringC::adopt(nullptr); value.getString(text) == mzOk) return pushText(lua, text);
    if (auto list = mzComVariantArrayC::adopt(nullptr); value.getArray(list) == mzOk) return pushList(lua, list);
    mzComPtrT<mzIUnknown> object;
    value.getObject(object);
    pushObject(lua, object.get());
}

int pushElements(lua_State* lua, const mzComVariantArrayC& list) {
    const uint32_t count = list.count();
    for (uint32_t i = 0; i < count; ++i) pushValue(lua, list[i]);
    return int(count);
}

mzComStringC toText(lua_State* lua, int index) {
    size_t length = 0;
    const char* bytes = luaL_checklstring(lua, index, &length);
    return mzComStringC(platform::fromUtf8({bytes, length}));
}

mzComVariantC toValue(lua_State* lua, int index) { return readValue(lua, index, 0); }

mzComVariantArrayC toList(lua_State* lua, int index) {
    luaL_checktype(lua, index, LUA_TTABLE);
    return readList(lua, index, 0);
}

mzComVariantArrayC toArguments(lua_State* lua, int first) {
    mzComVariantArrayC args;
    for (int index = first; index <= lua_gettop(lua); ++index) args << toValue(lua, index);
    return args;
}
