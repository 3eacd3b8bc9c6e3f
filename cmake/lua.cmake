# The target `lua`: Lua 5.4 compiled as C++, so that a Lua error runs the destructors it passes.

if(WIN32)
    execute_process(COMMAND ${PROJECT_SOURCE_DIR}/tools/debian-source lua5.4
        OUTPUT_VARIABLE luaFolder OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
    file(GLOB luaSources ${luaFolder}/src/*.c)
    list(FILTER luaSources EXCLUDE REGEX "/luac?\\.c$")
    set_source_files_properties(${luaSources} PROPERTIES LANGUAGE CXX)
    add_library(lua STATIC EXCLUDE_FROM_ALL ${luaSources})
    target_include_directories(lua SYSTEM PUBLIC ${luaFolder}/src)
else()
    find_path(LUA_HEADERS lua.h PATH_SUFFIXES lua5.4 REQUIRED)
    find_library(LUA_LIBRARY lua5.4-c++ REQUIRED)
    add_library(lua INTERFACE)
    target_include_directories(lua SYSTEM INTERFACE ${LUA_HEADERS})
    target_link_libraries(lua INTERFACE ${LUA_LIBRARY})
endif()
