// Identifiers of interfaces and classes: a name or up to 32 bytes. They cross module borders by address, so their
// layout is fixed.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

struct mzIIDS {
    static constexpr uint32_t capacity = 32;

    uint32_t size = 0; // 0 marks a name
    char data[capacity] = {};

    constexpr std::string_view name() const { return {data, std::find(data, data + capacity, '\0')}; }
    constexpr std::string_view bytes() const { return {data, std::min(size, capacity)}; }
};

constexpr mzIIDS iidFromName(const char* name) {
    mzIIDS iid;
    for (uint32_t i = 0; name && i + 1 < mzIIDS::capacity && name[i]; ++i) iid.data[i] = name[i];
    return iid;
}

inline constexpr mzIIDS emptyIid = iidFromName("MZIIDEMTPY");
