// What encodings.cpp needs from a system's body: conversion by Windows code page number, which is how both systems
// come to know the same encodings under the same names. Not for use outside this folder.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

constexpr uint32_t utf8CodePage = 65001;
// ISO 8859-n is this number plus n.
constexpr uint32_t iso8859CodePages = 28590;

// May put a look-alike in the place of a character that the code page lacks.
std::optional<std::string> toCodePage(uint32_t codePage, std::u16string_view text);
std::optional<std::u16string> fromCodePage(uint32_t codePage, std::string_view bytes);

} // namespace platform
