// Everything that differs between operating systems. posix.cpp and windows.cpp are the two bodies of this header;
// no other file of the project includes a system header. Paths and other texts are UTF-16.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <typeinfo>

namespace platform {

uint32_t threadId();
uint32_t processId();
void sleep(uint32_t milliseconds);
int64_t wallClockMilliseconds();

using moduleHandle = void*;
// The modules that `path` depends on are searched in its own folder first. Null when it cannot be loaded.
moduleHandle loadModule(std::u16string_view path);
void* findSymbol(moduleHandle module, const char* name);
std::u16string_view moduleSuffix();

// The name is matched in any case.
std::optional<std::u16string> environmentVariable(std::u16string_view name);
void setEnvironmentVariable(std::u16string_view name, std::u16string_view value);

std::u16string currentFolder();
bool setCurrentFolder(std::u16string_view path);
// `path` with the separators that this system's calls expect.
std::u16string nativePath(std::u16string_view path);

// Local 8-bit text is the ANSI code page on Windows and UTF-8 elsewhere.
std::u16string fromLocal(std::string_view text);
std::string toLocal(std::u16string_view text);
uint32_t localCodePage();

void fatalBox(const char* caption, const char* text);
void debugOutput(const char* text);

// The qualified name of a type as it is written in source code.
std::string readableTypeName(const std::type_info& type);

} // namespace platform
