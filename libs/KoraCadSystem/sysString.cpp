#include "libs/KoraCadSystem/sysString.h"

#include "libs/platform/platform.h"

#include <algorithm>

mzSysStringC::mzSysStringC(const char* text) : std::u16string(platform::fromLocal(text ? text : "")) {}

int mzSysStringC::compare(view a, view b, bool caseSensitive) {
    if (caseSensitive) return a.compare(b);
    const auto [inA, inB] = std::mismatch(a.begin(), a.end(), b.begin(), b.end(),
                                          [](char16_t x, char16_t y) { return foldAscii(x) == foldAscii(y); });
    if (inA == a.end() || inB == b.end()) return (inA != a.end()) - (inB != b.end());
    return foldAscii(*inA) - foldAscii(*inB);
}

std::size_t mzSysStringC::find(view text, view what, bool caseSensitive) {
    return caseSensitive ? text.find(what) : toLower(text).find(toLower(what));
}

mzSysStringC mzSysStringC::replace(view source, view what, view with, std::size_t start, int count,
                                   bool caseSensitive) {
    mzSysStringC result = source;
    if (what.empty() || start > source.size()) return result;
    for (int made = 0; count < 0 || made < count; ++made) {
        const std::size_t found = find(view(result).substr(start), what, caseSensitive);
        if (found == npos) break;
        result.replace(start + found, what.size(), with);
    }
    return result;
}

void mzSysStringC::toLower() {
    for (char16_t& c : *this) c = foldAscii(c);
}

mzSysStringC mzSysStringC::toLower(view text) {
    mzSysStringC result = text;
    result.toLower();
    return result;
}
