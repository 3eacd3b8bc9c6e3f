// Which loaded module holds an address, answered from a cache of the process's modules, and the names of this module
// and of the host. "This module" is the one that this copy of the library is linked into.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// The module's full file name; empty when no module holds the address. With `refresh` a miss has the modules that
// were loaded since the last one added to the cache.
std::u16string moduleInfoLookup(const void* address, bool refresh);
inline std::u16string moduleFileNameOf(const void* address) { return moduleInfoLookup(address, true); }
// A name that does not fit with its terminator leaves the empty text.
void moduleFileOfAddress(const void* address, char16_t* buffer, std::size_t capacity);

// These two texts live as long as the process.
const char16_t* thisModuleFileName();
const char16_t* thisModuleBaseName();

std::u16string hostExecutableFileName();
std::u16string hostExecutableBaseName();

// What follows the last slash or backslash.
inline std::u16string_view baseNameOf(std::u16string_view path) { return path.substr(path.find_last_of(u"/\\") + 1); }

// The product's words for its platform, the same in every build.
constexpr const char16_t* osName() { return u"x86"; }
constexpr const char16_t* dllExtension() { return u"dll"; }
