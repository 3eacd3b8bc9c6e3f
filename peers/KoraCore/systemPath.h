// From a name that a module or script gives to the path that the engine's file operations work on.
#pragma once

#include "libs/platform/platform.h"

#include <filesystem>

// A name with a NUL in it names nothing; the system would take it for the file that its first part names.
inline std::filesystem::path systemPath(std::u16string_view name) {
    if (name.find(u'\0') != name.npos) return {};
    const std::string bytes = platform::toUtf8(platform::nativePath(name));
    return std::u8string(bytes.begin(), bytes.end());
}
