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

# Without SOURCES a target is made of the .cpp files of its folder.
function(kora_configure target)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "SOURCES;USES")
    if(NOT arg_SOURCES)
        file(GLOB arg_SOURCES CONFIGURE_DEPENDS *.cpp)
    endif()
    target_sources(${target} PRIVATE ${arg_SOURCES})
    target_link_libraries(${target} PUBLIC ${arg_USES})
    target_include_directories(${target} PRIVATE ${PROJECT_SOURCE_DIR})
    target_compile_options(${target} PRIVATE -Wall -Wextra -Wpedantic -Werror -fmacro-prefix-map=${PROJECT_SOURCE_DIR}/=)
endfunction()

# kora_library(NAME [SOURCES ...] [USES ...])
# An object library, because a static archive would silently drop the files whose only job is to register a class.
function(kora_library target)
    add_library(${target} OBJECT)
    kora_configure(${target} ${ARGN})
    target_sources(${target} INTERFACE $<TARGET_OBJECTS:${target}>)
endfunction()

# kora_module(NAME [EXPORTS ...] [SOURCES ...] [USES ...])
# A shared library of the product folder that exports the listed extern "C" functions and nothing else.
function(kora_module target)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "EXPORTS;SOURCES;USES")
    add_library(${target} MODULE)
    kora_configure(${target} SOURCES ${arg_SOURCES} USES ${arg_USES})
    set_target_properties(${target} PROPERTIES PREFIX "" LIBRARY_OUTPUT_DIRECTORY ${KORA_BIN_DIR})

    set(exports ${CMAKE_CURRENT_BINARY_DIR}/${target}.exports)
    set(visible "")
    if(arg_EXPORTS)
        set(visible "global: ${arg_EXPORTS};")
    endif()
    file(CONFIGURE OUTPUT ${exports} CONTENT "{ ${visible} local: *; };\n")
    target_link_options(${target} PRIVATE LINKER:--version-script=${exports} LINKER:--no-undefined)
    set_target_properties(${target} PROPERTIES LINK_DEPENDS ${exports})
endfunction()

# kora_program(NAME [SOURCES ...] [USES ...])
# Programs lie below the product folder, where they find its start.env by walking up.
function(kora_program target)
    add_executable(${target})
    kora_configure(${target} ${ARGN})
    set_target_properties(${target} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${KORA_BIN_DIR})
endfunction()

# kora_test(NAME [THREADED] [SOURCES ...] [USES ...])
# A GoogleTest program. THREADED has it run under the thread sanitizer as well.
function(kora_test target)
    cmake_parse_arguments(PARSE_ARGV 1 arg "THREADED" "" "SOURCES;USES")
    kora_program(${target} SOURCES ${arg_SOURCES} USES ${arg_USES} GTest::gmock_main)
    set_target_properties(${target} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${KORA_PRODUCT_DIR}/tests)
    add_test(NAME ${target} COMMAND ${target} WORKING_DIRECTORY ${KORA_PRODUCT_DIR})
    if(arg_THREADED)
        set_tests_properties(${target} PROPERTIES LABELS threaded)
    endif()
endfunction()

# kora_benchmark(NAME SOURCES ... [USES ...])
function(kora_benchmark target)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "SOURCES;USES")
    kora_program(${target} SOURCES ${arg_SOURCES} USES ${arg_USES} benchmark::benchmark_main)
    set_target_properties(${target} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${KORA_PRODUCT_DIR}/bench)
endfunction()
