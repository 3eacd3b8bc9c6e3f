#include "libs/KoraCore/loader/values/identifiers.h"

#include "libs/KoraCore/loader/values/text.h"
#include "libs/platform/platform.h"

#include <charconv>
#include <cstdio>
#include <cstring>

namespace {

constexpr std::string_view namePrefix = "0000:";

int compareFolded(std::string_view a, std::string_view b) {
    for (size_t i = 0; i < a.size() && i < b.size(); ++i)
        if (int difference = foldAscii(uint8_t(a[i])) - foldAscii(uint8_t(b[i]))) return difference;
    return int(a.size()) - int(b.size());
}

// Reads exactly `digits` hexadecimal digits off the front of `text`.
bool takeHex(std::string_view& text, size_t digits, uint32_t& value) {
    if (text.size() < digits) return false;
    const char* end = text.data() + digits;
    if (std::from_chars(text.data(), end, value, 16).ptr != end) return false;
    text.remove_prefix(digits);
    return true;
}

} // namespace

mzIIDS iidFromBytes(const void* bytes, uint32_t count) {
    mzIIDS iid{std::min(count, mzIIDS::capacity)};
    std::copy_n(static_cast<const char*>(bytes), iid.size, iid.data);
    return iid;
}

bool iidIsName(const mzIIDS& iid, const char* name) { return iid.size == 0 && compareFolded(iid.name(), name) == 0; }

bool iidEquals(const mzIIDS& a, const mzIIDS& b) {
    if (a.size == 0 && b.size == 0 && std::memcmp(a.data, "mzI", 3) == 0)
        return std::strncmp(a.data, b.data, mzIIDS::capacity) == 0;
    return iidCompare(a, b) == 0;
}

int iidCompare(const mzIIDS& a, const mzIIDS& b) {
    if (a.size != b.size) return a.size < b.size ? -1 : 1;
    return a.size == 0 ? compareFolded(a.name(), b.name()) : a.bytes().compare(b.bytes());
}

std::string iidToText(const mzIIDS& iid) {
    if (iid.size == 0) return std::string(namePrefix).append(iid.name());
    std::string text;
    const auto appendByte = [&](uint8_t byte) {
        constexpr const char* digits = "0123456789abcdef";
        text += {digits[byte >> 4], digits[byte & 0xF]};
    };
    appendByte(uint8_t(iid.size >> 8));
    appendByte(uint8_t(iid.size));
    text += ':';
    for (char byte : iid.bytes()) appendByte(uint8_t(byte));
    return text;
}

mzComStringC iidToString(const mzIIDS& iid) { return iidToText(iid).c_str(); }

bool iidFromText(const char* text, uint32_t length, mzIIDS& out) {
    std::string_view rest(text, length);
    if (rest.starts_with(namePrefix)) {
        out = iidFromName(std::string(rest.substr(namePrefix.size())).c_str());
        return true;
    }
    uint32_t size = 0;
    if (!takeHex(rest, 4, size) || !rest.starts_with(':') || size > mzIIDS::capacity) return false;
    rest.remove_prefix(1);
    out = {size};
    for (uint32_t i = 0; i < size; ++i) {
        uint32_t byte = 0;
        if (!takeHex(rest, 2, byte)) return false;
        out.data[i] = char(byte);
    }
    return true;
}

mzIIDS iidFromText(std::string_view text) {
    mzIIDS iid;
    iidFromText(text.data(), uint32_t(text.size()), iid);
    return iid;
}

mzIIDS iidFromString(const mzComStringC& text) { return iidFromText(text.toStdString()); }

mzResult makeUniqueId(const char* prefix, mzIIDS& out) {
    if (std::strlen(prefix) > 6) return mzFailed;
    static constinit std::atomic<uint32_t> counter{1};
    char text[64];
    const int length = std::snprintf(text, sizeof text, "%3s:%8x:%8x:%4x", prefix, platform::processId(),
                                     platform::threadId(), counter++);
    out = iidFromBytes(text, uint32_t(length));
    return mzOk;
}
