# The target GTest::gmock_main: Debian's library, or for Windows one built from Debian's sources of it.

if(WIN32)
    set(googletest /usr/src/googletest/googletest)
    set(googlemock /usr/src/googletest/googlemock)
    add_library(gmock_main STATIC
        ${googletest}/src/gtest-all.cc ${googlemock}/src/gmock-all.cc ${googlemock}/src/gmock_main.cc)
    target_include_directories(gmock_main SYSTEM
        PUBLIC ${googletest}/include ${googlemock}/include
        PRIVATE ${googletest} ${googlemock})
    target_compile_options(gmock_main PRIVATE -O0)
    add_library(GTest::gmock_main ALIAS gmock_main)
else()
    find_package(GTest REQUIRED)
endif()
