// What portable.cpp needs from a system's body. Not for use outside this folder.
#pragma once

#include <cstdio>
#include <filesystem>

namespace platform {

// Open for writing bytes. Null when anything has that name.
std::FILE* createFile(const std::filesystem::path& path);

} // namespace platform
