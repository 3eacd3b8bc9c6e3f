// Expands the references $NAME, $(NAME), ${NAME} and %NAME% in a text, and those in their values, from the sources
// that the flags of environment.h select. A reference that no source knows stays as written.
#pragma once

#include "libs/KoraCadSystem/sysString.h"

#include <cstdint>
#include <string_view>
#include <vector>

mzSysStringC expandLocked(const mzSysStringC& text, uint32_t flags);
// For a caller that holds the environment lock.
mzSysStringC expandReferences(std::u16string_view text, uint32_t flags);

// Both are views of the parsed text.
struct referenceS {
    std::u16string_view text;
    std::u16string_view name;
};

std::vector<referenceS> parseReferences(std::u16string_view text);
