#include "peers/script/luaObjects.h"

#include "libs/KoraCore/loader/calls/symbols.h"
#include "peers/script/luaErrors.h"
#include "peers/script/luaValues.h"

#include <algorithm>
#include <tuple>
#include <vector>

namespace {

using objectHolder = mzComPtrT<mzIUnknown>;

constexpr const char* objectType = "object";
// In the registry: from an object's identity to its Lua value, without keeping that alive.
constexpr const char* knownObjects = "known objects";
// For the members that one class declares as a method and another as a property.
constexpr uint32_t callEither = callMethod | callPropertyGet;

mzComPtrT<mzIDispatch> checkDispatch(lua_State* lua, int index) {
    mzComPtrT<mzIDispatch> target = queryAs<mzIDispatch>(toObject(lua, index));
    if (!target) luaL_error(lua, "this object has no members");
    return target;
}

// False when a quiet call finds no member; every other failure is raised.
bool tryCall(lua_State* lua, const mzComPtrT<mzIDispatch>& target, const mzComStringC& name, uint32_t flags,
             const mzComVariantArrayC& args, mzComVariantC& result) {
    mzComPtrT<mzIException> error;
    const mzResult status = target->invokeByName(name, flags, args, result, error);
    if (status == mzOk) return true;
    if (status == mzNoMember && (flags & callQuiet)) return false;
    raiseError(lua, error ? error : makeException("'" + name + "'", "The call did not reach the object"), status);
}

mzComVariantC call(lua_State* lua, const mzComPtrT<mzIDispatch>& target, const mzComStringC& name, uint32_t flags,
                   const mzComVariantArrayC& args = {}) {
    mzComVariantC result;
    tryCall(lua, target, name, flags, args, result);
    return result;
}

int32_t countOf(lua_State* lua, const mzComPtrT<mzIDispatch>& collection) {
    return variantToInt(call(lua, collection, "Count", callEither));
}

mzComVariantC itemOf(lua_State* lua, const mzComPtrT<mzIDispatch>& collection, const mzComVariantC& key) {
    return call(lua, collection, "Item", callEither, mzComVariantArrayC::of(key));
}

// The variable behind `ref`, when the member asked for is its `value`.
mzComPtrT<mzScriptSymbolRefI> askedVariable(lua_State* lua) {
    if (lua_type(lua, 2) != LUA_TSTRING)
        luaL_error(lua, "a member is named by a string: use object(key) for an item, pairs(object) for all");
    return queryAs<mzScriptSymbolRefI>(lua_tostring(lua, 2) == std::string_view("value") ? toObject(lua, 1) : nullptr);
}

// Upvalues: the object and the name. The object as the first argument is the one that `object:name(...)` passes.
int callBoundMethod(lua_State* lua) {
    const int first = lua_rawequal(lua, 1, lua_upvalueindex(1)) ? 2 : 1;
    pushValue(lua, call(lua, checkDispatch(lua, lua_upvalueindex(1)), toText(lua, lua_upvalueindex(2)), callMethod,
                        toArguments(lua, first)));
    return 1;
}

int readMember(lua_State* lua) {
    if (const auto variable = askedVariable(lua))
        pushValue(lua, symbolValue(variable));
    else if (mzComVariantC value;
             tryCall(lua, checkDispatch(lua, 1), toText(lua, 2), callPropertyGet | callQuiet, {}, value))
        pushValue(lua, value);
    else
        lua_pushcclosure(lua, guarded<callBoundMethod>, 2);
    return 1;
}

int writeMember(lua_State* lua) {
    const mzComStringC name = askedVariable(lua) ? mzComStringC() : toText(lua, 2);
    call(lua, checkDispatch(lua, 1), name, callPropertySet, toArguments(lua, 3));
    return 0;
}

int callDefaultMember(lua_State* lua) {
    pushValue(lua, call(lua, checkDispatch(lua, 1), {}, callEither, toArguments(lua, 2)));
    return 1;
}

int countItems(lua_State* lua) {
    lua_pushinteger(lua, countOf(lua, checkDispatch(lua, 1)));
    return 1;
}

// Upvalues: the collection, its list of keys or nil, and the next position.
int nextItem(lua_State* lua) {
    const mzComPtrT<mzIDispatch> collection = checkDispatch(lua, lua_upvalueindex(1));
    const mzComPtrT<mzIDispatch> keys = queryAs<mzIDispatch>(toObject(lua, lua_upvalueindex(2)));
    const auto position = int32_t(lua_tointeger(lua, lua_upvalueindex(3)));
    if (position >= countOf(lua, keys ? keys : collection)) return 0;
    lua_pushinteger(lua, position + 1);
    lua_replace(lua, lua_upvalueindex(3));

    const mzComVariantC key = keys ? itemOf(lua, keys, position) : position;
    pushValue(lua, key);
    pushValue(lua, itemOf(lua, collection, key));
    return 2;
}

// The keys of a list are the positions that its "Item" takes, which start at 0.
int iterateItems(lua_State* lua) {
    mzComVariantC keys;
    tryCall(lua, checkDispatch(lua, 1), "Keys", callEither | callQuiet, {}, keys);
    lua_pushvalue(lua, 1);
    pushValue(lua, keys);
    lua_pushinteger(lua, 0);
    lua_pushcclosure(lua, guarded<nextItem>, 3);
    return 1;
}

// Another finalizer may still get at the value afterwards, so the holder stays, empty.
int releaseObject(lua_State* lua) {
    static_cast<objectHolder*>(luaL_checkudata(lua, 1, objectType))->reset();
    return 0;
}

mzComPtrT<mzIDispatch> pushNew(lua_State* lua, const char* className) {
    mzComPtrT<mzIDispatch> object;
    if (const mzResult status = createDispatchInstance(className, object)) {
        lua_pushfstring(lua, "Cannot create an object of class '%s'", className);
        raiseError(lua, makeException("create", toText(lua, -1)), status);
    }
    pushObject(lua, object.get());
    return object;
}

int create(lua_State* lua) {
    pushNew(lua, luaL_checkstring(lua, 1));
    return 1;
}

int array(lua_State* lua) {
    const mzComVariantArrayC items = lua_isnoneornil(lua, 1) ? mzComVariantArrayC() : toList(lua, 1);
    const mzComPtrT<mzIDispatch> object = pushNew(lua, "tvxtools.array");
    for (uint32_t i = 0; i < items.count(); ++i) call(lua, object, "Add", callMethod, items.slice(i, 1));
    return 1;
}

struct entryS {
    mzComVariantC key, item;
};

// A dictionary keeps the order of its entries, and the order in which Lua lists a table changes from run to run.
std::vector<entryS> sortedEntries(lua_State* lua, int index) {
    luaL_checktype(lua, index, LUA_TTABLE);
    std::vector<entryS> entries;
    for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1))
        entries.push_back({toValue(lua, -2), toValue(lua, -1)});
    const auto rank = [](const entryS& entry) {
        return std::tuple(!entry.key.isInt(), variantToInt(entry.key), entry.key.valueText());
    };
    std::sort(entries.begin(), entries.end(), [&](const entryS& a, const entryS& b) { return rank(a) < rank(b); });
    return entries;
}

int dictionary(lua_State* lua) {
    const std::vector<entryS> entries = lua_isnoneornil(lua, 1) ? std::vector<entryS>() : sortedEntries(lua, 1);
    const mzComPtrT<mzIDispatch> object = pushNew(lua, "scripting.dictionary");
    call(lua, object, "CompareMode", callMethod, mzComVariantArrayC::of(1));
    for (const auto& [key, item] : entries) call(lua, object, "Add", callMethod, mzComVariantArrayC::of(key, item));
    return 1;
}

int ref(lua_State* lua) {
    const mzComVariantArrayC value = mzComVariantArrayC::of(toValue(lua, 1));
    call(lua, pushNew(lua, "MZSCR.Symbol"), {}, callPropertySet, value);
    return 1;
}

} // namespace

void openObjects(lua_State* lua) {
    static constexpr luaL_Reg operators[] = {{"__index", guarded<readMember>},
                                             {"__newindex", guarded<writeMember>},
                                             {"__call", guarded<callDefaultMember>},
                                             {"__len", guarded<countItems>},
                                             {"__pairs", guarded<iterateItems>},
                                             {"__gc", guarded<releaseObject>},
                                             {}};
    static constexpr luaL_Reg globals[] = {{"create", guarded<create>},
                                           {"array", guarded<array>},
                                           {"dictionary", guarded<dictionary>},
                                           {"ref", guarded<ref>},
                                           {}};
    luaL_newmetatable(lua, objectType);
    luaL_setfuncs(lua, operators, 0);
    lua_pushglobaltable(lua);
    luaL_setfuncs(lua, globals, 0);

    luaL_getsubtable(lua, LUA_REGISTRYINDEX, knownObjects);
    lua_createtable(lua, 0, 1);
    lua_pushliteral(lua, "v");
    lua_setfield(lua, -2, "__mode");
    lua_setmetatable(lua, -2);
    lua_pop(lua, 3);
}

void pushObject(lua_State* lua, mzIUnknown* object) {
    const objectHolder identity = queryAs<mzIUnknown>(object);
    if (!identity) return lua_pushnil(lua);
    lua_getfield(lua, LUA_REGISTRYINDEX, knownObjects);
    if (lua_rawgetp(lua, -1, identity.get()) == LUA_TNIL) {
        lua_pop(lua, 1);
        new (lua_newuserdatauv(lua, sizeof(objectHolder), 0)) objectHolder(identity);
        luaL_setmetatable(lua, objectType);
        lua_pushvalue(lua, -1);
        lua_rawsetp(lua, -3, identity.get());
    }
    lua_remove(lua, -2);
}

mzIUnknown* toObject(lua_State* lua, int index) {
    const auto* holder = static_cast<objectHolder*>(luaL_testudata(lua, index, objectType));
    return holder ? holder->get() : nullptr;
}
