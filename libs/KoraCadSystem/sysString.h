// The string of the system layer, which has to work before the engine and its strings are there.
// Case means that of the letters A to Z, whatever locale the host has set.
#pragma once

#include <algorithm>
#include <cstddef>
#include <string>
#include <string_view>
#include <utility>

constexpr char16_t foldAscii(char16_t code) { return code >= u'A' && code <= u'Z' ? char16_t(code + 32) : code; }

class mzSysStringC : public std::u16string {
public:
    using view = std::u16string_view;

    mzSysStringC() = default;
    mzSysStringC(std::u16string text) : std::u16string(std::move(text)) {}
    mzSysStringC(view text) : std::u16string(text) {}
    // A null pointer is the empty text.
    mzSysStringC(const char16_t* text) : std::u16string(text ? text : u"") {}
    mzSysStringC(const char16_t* text, std::size_t length) : std::u16string(text ? view(text, length) : view()) {}
    // From local 8-bit text.
    explicit mzSysStringC(const char* text);

    using std::u16string::compare;
    using std::u16string::find;
    using std::u16string::replace;

    static int compare(view a, view b, bool caseSensitive);
    static int compareIgnoring(view a, view b, bool ignoringCase) { return compare(a, b, !ignoringCase); }
    static std::size_t find(view text, view what, bool caseSensitive);
    // Replaces from `start` on, `count` times or with -1 as often as it can. Every search begins at `start` again, so
    // a `with` that contains `what` needs a count.
    static mzSysStringC replace(view source, view what, view with, std::size_t start, int count, bool caseSensitive);
    void replaceInPlace(view what, view with, std::size_t start, int count, bool caseSensitive) {
        *this = replace(*this, what, with, start, count, caseSensitive);
    }

    static bool startsWith(view text, view prefix) { return text.starts_with(prefix); }
    static bool endsWith(view text, view suffix) { return text.ends_with(suffix); }
    static bool contains(view text, view part) { return text.find(part) != npos; }
    static mzSysStringC mid(view text, std::size_t start, std::size_t count = npos) {
        return text.substr(std::min(start, text.size()), count);
    }

    void toLower();
    static mzSysStringC toLower(view text);
};
