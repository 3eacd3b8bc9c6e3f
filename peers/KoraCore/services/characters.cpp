#include "peers/KoraCore/services/characters.h"

#include "libs/KoraCore/loader/values/text.h"

#include <algorithm>
#include <span>

namespace {

struct rangeS {
    constexpr bool holds(int code) const { return code >= first && code <= last; }

    int first, last;
};

// The small letter lies `distance` after its capital; with the distance 1 the two alternate.
struct capitalsS {
    constexpr bool holds(int code) const {
        return range.holds(code) && (distance != 1 || (code - range.first) % 2 == 0);
    }

    rangeS range;
    int distance;
};

constexpr capitalsS capitals[] = {
    {{0x00C0, 0x00D6}, 32}, {{0x00D8, 0x00DE}, 32}, {{0x0100, 0x012E}, 1},    {{0x0132, 0x0136}, 1},
    {{0x0139, 0x0147}, 1},  {{0x014A, 0x0176}, 1},  {{0x0178, 0x0178}, -121}, {{0x0179, 0x017D}, 1},
    {{0x01A0, 0x01A4}, 1},  {{0x01AF, 0x01AF}, 1},  {{0x01CD, 0x01DB}, 1},    {{0x01DE, 0x01EE}, 1},
    {{0x01F8, 0x021E}, 1},  {{0x0222, 0x0232}, 1},  {{0x0386, 0x0386}, 38},   {{0x0388, 0x038A}, 37},
    {{0x038C, 0x038C}, 64}, {{0x038E, 0x038F}, 63}, {{0x0391, 0x03A1}, 32},   {{0x03A3, 0x03AB}, 32},
    {{0x03D8, 0x03EE}, 1},  {{0x0400, 0x040F}, 80}, {{0x0410, 0x042F}, 32},   {{0x0460, 0x0480}, 1},
    {{0x048A, 0x04BE}, 1},  {{0x04C0, 0x04C0}, 15}, {{0x04C1, 0x04CD}, 1},    {{0x04D0, 0x052E}, 1},
    {{0x0531, 0x0556}, 48}, {{0x1E00, 0x1E94}, 1},  {{0x1EA0, 0x1EFE}, 1},    {{0xFF21, 0xFF3A}, 32},
};

// Both conversions treat it as the ordinary sigma, or a word would differ from its own capitals when case is ignored.
constexpr char16_t finalSigma = 0x03C2;

constexpr rangeS letters[] = {
    {u'A', u'Z'},     {u'a', u'z'},     {0x00AA, 0x00AA}, {0x00B5, 0x00B5}, {0x00BA, 0x00BA}, {0x00C0, 0x00D6},
    {0x00D8, 0x00F6}, {0x00F8, 0x02AF}, {0x0386, 0x0386}, {0x0388, 0x03F5}, {0x03F7, 0x0481}, {0x048A, 0x0556},
    {0x0561, 0x0587}, {0x05D0, 0x05EA}, {0x0620, 0x064A}, {0x0904, 0x0939}, {0x0E01, 0x0E30}, {0x1E00, 0x1FBC},
    {0x3041, 0x3096}, {0x30A1, 0x30FA}, {0x30FC, 0x30FF}, {0x3400, 0x4DBF}, {0x4E00, 0x9FFF}, {0xAC00, 0xD7A3},
    {0xFF21, 0xFF3A}, {0xFF41, 0xFF5A}, {0xFF66, 0xFF9F},
};
constexpr rangeS spaces[] = {{u'\t', u'\r'}, {u' ', u' '}, {0x00A0, 0x00A0}, {0x2000, 0x200A}, {0x3000, 0x3000}};
constexpr rangeS punctuation[] = {{u'!', u'/'}, {u':', u'@'}, {u'[', u'`'}, {u'{', u'~'}, {0x2010, 0x2027}};

bool isIn(std::span<const rangeS> ranges, char16_t code) {
    return std::any_of(ranges.begin(), ranges.end(), [code](rangeS range) { return range.holds(code); });
}

} // namespace

char16_t upperCase(char16_t code) {
    if (code < 0x80) return code >= u'a' && code <= u'z' ? char16_t(code - 32) : code;
    if (code == finalSigma) ++code;
    for (const capitalsS& row : capitals) {
        if (row.holds(code - row.distance)) return char16_t(code - row.distance);
    }
    return code;
}

char16_t lowerCase(char16_t code) {
    if (code < 0x80) return foldAscii(code);
    if (code == finalSigma) ++code;
    for (const capitalsS& row : capitals) {
        if (row.holds(code)) return char16_t(code + row.distance);
    }
    return code;
}

bool isLetterCode(char16_t code) { return isIn(letters, code); }
bool isSpaceCode(char16_t code) { return isIn(spaces, code); }
bool isPunctuationCode(char16_t code) { return isIn(punctuation, code); }
