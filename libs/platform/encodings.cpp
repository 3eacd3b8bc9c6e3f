/*
 * Converts text between UTF-16 and bytes in a named encoding. UTF-8 is done here: transcode takes
 * code points off the input with takeCharacter and adds them to the result with append, the
 * overloads deciding the direction. For other encodings codePageOf turns the name into a code page
 * number, which goes to toCodePage or fromCodePage. Malformed input is replaced in fromUtf8 and
 * toUtf8, but makes encode and decode refuse when the encoding is UTF-8.
 */
#include "libs/platform/codePages.h"
#include "libs/platform/platform.h"

#include <charconv>

namespace platform {
namespace {

constexpr char32_t replacementCharacter = 0xFFFD;
// Lies beyond U+10FFFF, so no decoded character equals it. A genuine U+FFFD in the input therefore
// passes even where malformed text is refused.
constexpr char32_t malformed = 0xFFFFFFFF;

// Takes one character off `text`; of a malformed sequence, as many bytes as could still have begun a sound one.
char32_t takeCharacter(std::string_view& text) {
    const auto lead = static_cast<uint8_t>(text.front());
    text.remove_prefix(1);
    if (lead < 0x80) return lead;
    // 0x80 to 0xBF only continue a sequence, and 0xC0 and 0xC1 could begin only over-long forms.
    if (lead < 0xC2 || lead > 0xF4) return malformed;

    // The range of the second byte rules out over-long forms, surrogates and what lies beyond U+10FFFF.
    uint8_t lowest = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    uint8_t highest = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    int following = lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
    // Keeps the payload bits of the lead byte: five, four or three for one, two or three following
    // bytes. E2 82 AC starts as 2, becomes 0x82 and ends as 0x20AC.
    char32_t character = lead & (0x3F >> following);
    for (; following > 0; --following) {
        // At the end of the text 0 stands for the missing byte; it is below every lower bound, so
        // a cut-off sequence counts as malformed.
        const auto next = static_cast<uint8_t>(text.empty() ? 0 : text.front());
        // The unfitting byte stays in the text and begins the next character: E2 41 gives one
        // malformed character, then "A".
        if (next < lowest || next > highest) return malformed;
        text.remove_prefix(1);
        character = character << 6 | (next & 0x3F);
        lowest = 0x80;
        highest = 0xBF;
    }
    return character;
}

char32_t takeCharacter(std::u16string_view& text) {
    const char32_t first = text.front();
    text.remove_prefix(1);
    if (first < 0xD800 || first > 0xDFFF) return first;
    if (first > 0xDBFF || text.empty() || text.front() < 0xDC00 || text.front() > 0xDFFF) return malformed;
    const char32_t second = text.front();
    text.remove_prefix(1);
    // D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
    return 0x10000 + ((first - 0xD800) << 10) + (second - 0xDC00);
}

void append(std::string& text, char32_t character) {
    constexpr uint8_t leadMarks[] = {0x00, 0xC0, 0xE0, 0xF0};
    int following = character < 0x80 ? 0 : character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    text += static_cast<char>(leadMarks[following] | character >> 6 * following);
    while (following-- > 0) text += static_cast<char>(0x80 | (character >> 6 * following & 0x3F));
}

void append(std::u16string& text, char32_t character) {
    if (character < 0x10000) {
        text += static_cast<char16_t>(character);
    } else {
        text += static_cast<char16_t>(0xD800 + ((character - 0x10000) >> 10));
        // The low ten bits need no subtraction, because 0x10000 is a multiple of 0x400.
        text += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
    }
}

enum class malformedE { replace, refuse };

template<class Result, class View>
std::optional<Result> transcode(View text, malformedE whenMalformed) {
    Result result;
    result.reserve(text.size());
    while (!text.empty()) {
        const char32_t character = takeCharacter(text);
        if (character == malformed && whenMalformed == malformedE::refuse) return std::nullopt;
        append(result, character == malformed ? replacementCharacter : character);
    }
    return result;
}

// Lower case, without the punctuation in which the spellings of one name differ.
std::string plainName(std::u16string_view encoding) {
    std::string name;
    for (const char c : toUtf8(encoding)) {
        if (c != '-' && c != '_' && c != ' ') name += c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
    }
    return name;
}

std::optional<uint32_t> numberAfter(std::string_view prefix, std::string_view name) {
    if (!name.starts_with(prefix)) return std::nullopt;
    // Sixteen bits hold every accepted number; from_chars reports a larger one, as in "cp70000",
    // as an error.
    uint16_t number = 0;
    const char* end = name.data() + name.size();
    const auto parsed = std::from_chars(name.data() + prefix.size(), end, number);
    // The digits must reach the end of the name, so "cp1252x" has no number, and neither has a
    // bare "cp".
    if (parsed.ec != std::errc{} || parsed.ptr != end) return std::nullopt;
    return number;
}

std::optional<uint32_t> codePageOf(std::u16string_view encoding) {
    static constexpr std::pair<std::string_view, uint32_t> named[] = {
        {"utf8", utf8CodePage}, {"ascii", 20127}, {"usascii", 20127}, {"latin1", iso8859CodePages + 1},
        {"shiftjis", 932},      {"sjis", 932},    {"gbk", 936},       {"gb2312", 936},
        {"euckr", 949},         {"big5", 950},    {"koi8r", 20866},   {"eucjp", 20932},
        {"gb18030", 54936},
    };
    // Windows takes the numbers below this one to mean "whatever this machine uses".
    constexpr uint32_t firstCodePage = 37;

    const std::string name = plainName(encoding);
    for (const std::string_view prefix : {"cp", "windows", "ibm"}) {
        // An empty optional compares less than any number, so a name without this prefix fails the
        // same test as one with too low a number.
        if (const auto number = numberAfter(prefix, name); number >= firstCodePage) return number;
    }
    for (const auto& [known, codePage] : named) {
        if (name == known) return codePage;
    }
    // The lower bound also rejects the empty optional, which would pass the upper one.
    // "ISO-8859-15" becomes "iso885915", then 28590 + 15 = 28605.
    if (const auto part = numberAfter("iso8859", name); part >= 1u && part <= 16u) return iso8859CodePages + *part;
    return std::nullopt;
}

} // namespace

// Dereferencing without a check holds because transcode returns nothing only when told to refuse.
std::u16string fromUtf8(std::string_view text) { return *transcode<std::u16string>(text, malformedE::replace); }

std::string toUtf8(std::u16string_view text) { return *transcode<std::string>(text, malformedE::replace); }

std::optional<std::string> encode(std::u16string_view encoding, std::u16string_view text) {
    const auto codePage = codePageOf(encoding);
    if (!codePage) return std::nullopt;
    if (codePage == utf8CodePage) return transcode<std::string>(text, malformedE::refuse);

    // Only the way back shows, for every code page, whether a character was exchanged for a look-alike.
    auto bytes = toCodePage(*codePage, text);
    // A failed way back is an empty optional, which is unequal to any text and so refuses too.
    if (!bytes || fromCodePage(*codePage, *bytes) != text) return std::nullopt;
    return bytes;
}

std::optional<std::u16string> decode(std::u16string_view encoding, std::string_view bytes) {
    const auto codePage = codePageOf(encoding);
    if (!codePage) return std::nullopt;
    if (codePage == utf8CodePage) return transcode<std::u16string>(bytes, malformedE::refuse);
    return fromCodePage(*codePage, bytes);
}

} // namespace platform
