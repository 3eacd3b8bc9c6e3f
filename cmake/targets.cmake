# The kinds of target this project has, and the settings that all of our code is compiled with.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_CXX_VISIBILITY_PRESET hidden)
set(CMAKE_VISIBILITY_INLINES_HIDDEN ON)
set(CMAKE_POSITION_INDEPENDENT_CODE ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

set(KORA_PRODUCT_DIR ${PROJECT_BINARY_DIR}/TALVERO)
set(KORA_BIN_DIR ${KORA_PRODUCT_DIR}/bin/x86/64)

# Parts of the build for those who run only some tests: all modules and programs, and these with the THREADED tests.
add_custom_target(product)
add_custom_target(threaded)
add_dependencies(threaded product)

# Optimising a test's own code takes far longer than running it. Unoptimised, it has more sections than a plain Windows
# object file can number.
set(KORA_TEST_OPTIONS -O0 $<$<BOOL:${WIN32}>:-Wa,-mbig-obj>)

if(WIN32)
    set(KORA_OTHER_SYSTEM posix)
else()
    set(KORA_OTHER_SYSTEM windows)
endif()

# Without SOURCES a target is made of the .cpp files in and below its folder, but for those whose path there matches
# EXCEPT and those in a folder named after the other system.
function(kora_configure target)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "SOURCES;EXCEPT;USES")
    if(NOT arg_SOURCES)
        file(GLOB_RECURSE arg_SOURCES CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.cpp)
        foreach(pattern IN LISTS arg_EXCEPT ITEMS "(^|/)${KORA_OTHER_SYSTEM}/")
            list(FILTER arg_SOURCES EXCLUDE REGEX ${pattern})
        endforeach()
    endif()
    target_sources(${target} PRIVATE ${arg_SOURCES})
    target_link_libraries(${target} PUBLIC ${arg_USES})
    target_include_directories(${target} PRIVATE ${PROJECT_SOURCE_DIR})
    target_compile_options(${target} PRIVATE -Wall -Wextra -Wpedantic $<$<BOOL:${KORA_WERROR}>:-Werror>
                           -fmacro-prefix-map=${PROJECT_SOURCE_DIR}/=)
endfunction()

# kora_library(NAME [SOURCES ... | EXCEPT REGEX] [USES ...])
# An object library, because a static archive would silently drop the files whose only job is to register a class.
function(kora_library target)
    add_library(${target} OBJECT)
    kora_configure(${target} ${ARGN})
    target_sources(${target} INTERFACE $<TARGET_OBJECTS:${target}>)
endfunction()

# kora_module(NAME [EXPORTS ...] [SOURCES ...] [USES ...])
# A shared library of the product folder that exports the listed KORA_EXPORT functions and nothing else.
function(kora_module target)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "EXPORTS;SOURCES;USES")
    add_library(${target} MODULE)
    kora_configure(${target} SOURCES ${arg_SOURCES} USES ${arg_USES})
    set_target_properties(${target} PROPERTIES PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${KORA_BIN_DIR})
    add_dependencies(product ${target})

    if(WIN32)
        # Left to itself the linker exports everything from a module that marks nothing.
        target_link_options(${target} PRIVATE LINKER:--exclude-all-symbols)
    else()
        # Hidden visibility does not reach the standard library's templates.
        set(exports ${CMAKE_CURRENT_BINARY_DIR}/${target}.exports)
        set(visible "")
        if(arg_EXPORTS)
            set(visible "global: ${arg_EXPORTS};")
        endif()
        file(CONFIGURE OUTPUT ${exports} CONTENT "{ ${visible} local: *; };\n")
        target_link_options(${target} PRIVATE LINKER:--version-script=${exports} LINKER:--no-undefined)
        set_target_properties(${target} PROPERTIES LINK_DEPENDS ${exports})
    endif()
endfunction()

# kora_subfolders()
# Adds every folder below this one that has a CMakeLists.txt, and lists their targets in `subfolderTargets`.
function(kora_subfolders)
    file(GLOB lists CONFIGURE_DEPENDS */CMakeLists.txt)
    foreach(list IN LISTS lists)
        cmake_path(GET list PARENT_PATH folder)
        add_subdirectory(${folder})
        get_directory_property(targets DIRECTORY ${folder} BUILDSYSTEM_TARGETS)
        list(APPEND all ${targets})
    endforeach()
    set(subfolderTargets ${all} PARENT_SCOPE)
endfunction()

# Programs lie below the product folder, where they find its start.env by walking up.
function(kora_executable target folder)
    add_executable(${target})
    kora_configure(${target} ${ARGN})
    set_target_properties(${target} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${folder})
endfunction()

# kora_program(NAME [SOURCES ...] [USES ...])
function(kora_program target)
    kora_executable(${target} ${KORA_BIN_DIR} ${ARGN})
    add_dependencies(product ${target})
endfunction()

# kora_benchmark(NAME [USES ...])
# The program NAMEBench, made of NAME.cpp.
function(kora_benchmark name)
    kora_executable(${name}Bench ${KORA_PRODUCT_DIR}/bench SOURCES ${name}.cpp ${ARGN} USES benchmark::benchmark_main)
    add_dependencies(${name}Bench KoraCore KoraMetaApi teamcenter)
endfunction()

function(kora_add_test name threaded)
    add_test(NAME ${name} COMMAND ${ARGN} WORKING_DIRECTORY ${KORA_PRODUCT_DIR})
    set_tests_properties(${name} PROPERTIES TIMEOUT 120)
    if(threaded)
        set_tests_properties(${name} PROPERTIES LABELS threaded)
    endif()
endfunction()

# kora_test(NAME [THREADED] [SOURCES ... | EXCEPT REGEX] [USES ...])
# A GoogleTest program. THREADED has it run under the thread sanitizer as well.
function(kora_test target)
    cmake_parse_arguments(PARSE_ARGV 1 arg "THREADED" "" "")
    kora_executable(${target} ${KORA_PRODUCT_DIR}/tests ${arg_UNPARSED_ARGUMENTS} USES GTest::gmock_main)
    target_compile_options(${target} PRIVATE ${KORA_TEST_OPTIONS})
    target_precompile_headers(${target} REUSE_FROM testHeaders)
    add_dependencies(${target} KoraCore KoraMetaApi)
    kora_add_test(${target} ${arg_THREADED} ${target})
    set_tests_properties(${target} PROPERTIES FAIL_REGULAR_EXPRESSION "Running 0 tests")
    if(arg_THREADED)
        add_dependencies(threaded ${target})
    endif()
endfunction()

# kora_test_files(FILE...)
# Copies files into the product folder, each to the path it has in the project: a script finds tests/check.lua
# with require "tests.check".
function(kora_test_files)
    foreach(file IN LISTS ARGN)
        cmake_path(ABSOLUTE_PATH file NORMALIZE)
        file(RELATIVE_PATH path ${PROJECT_SOURCE_DIR} ${file})
        configure_file(${file} ${KORA_PRODUCT_DIR}/${path} COPYONLY)
    endforeach()
endfunction()

# kora_script_test(FILE [THREADED])
# A Lua file that korahost runs in the product folder; it passes with exit code 0. Its path is the test's name.
function(kora_script_test file)
    cmake_parse_arguments(PARSE_ARGV 1 arg "THREADED" "" "")
    kora_test_files(${file})
    cmake_path(ABSOLUTE_PATH file NORMALIZE)
    file(RELATIVE_PATH path ${PROJECT_SOURCE_DIR} ${file})
    kora_add_test(${path} ${arg_THREADED} korahost ${path})
endfunction()
