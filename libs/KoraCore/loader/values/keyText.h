// A literal as a template argument, and its text, which is made once in the process.
#pragma once

#include "libs/KoraCore/loader/values/text.h"

template<std::size_t N>
struct keyS {
    consteval keyS(const char (&key)[N]) {
        for (std::size_t i = 0; i < N; ++i) text[i] = key[i];
    }

    char text[N]{};
};

// Never destroyed, so that it serves while the process ends.
template<keyS Key>
const mzComStringC& keyText() {
    static const mzComStringC& text = *new mzComStringC(Key.text);
    return text;
}
