#include "peers/KoraCore/services/numbers.h"

#include "libs/KoraCore/loader/values/text.h"
#include "libs/platform/platform.h"
#include "peers/KoraCore/services/characters.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace {

using limits = std::numeric_limits<double>;

template<class Number>
std::optional<Number> parse(std::u16string_view text) {
    while (!text.empty() && isSpaceCode(text.front())) text.remove_prefix(1);
    while (!text.empty() && isSpaceCode(text.back())) text.remove_suffix(1);
    if (text.starts_with(u'+') && !text.starts_with(u"+-")) text.remove_prefix(1);

    const std::string bytes = platform::toUtf8(text);
    const char* end = bytes.data() + bytes.size();
    Number number{};
    const auto parsed = std::from_chars(bytes.data(), end, number);
    if (parsed.ec != std::errc{} || parsed.ptr != end || !std::isfinite(number)) return std::nullopt;
    return number;
}

constexpr int32_t mostDecimals = 100;

std::u16string print(auto... args) {
    char digits[limits::max_exponent10 + mostDecimals + sizeof "-0."];
    return {digits, std::to_chars(digits, std::end(digits), args...).ptr};
}

} // namespace

std::optional<int32_t> parseInteger(std::u16string_view text) { return parse<int32_t>(text); }
std::optional<double> parseDouble(std::u16string_view text) { return parse<double>(text); }

std::u16string integerText(int32_t value, int32_t base) { return print(value, base >= 2 && base <= 36 ? base : 10); }

std::u16string doubleText(double value, char format, int32_t precision) {
    const char16_t letter = foldAscii(char16_t(format));
    const auto style = letter == u'e'   ? std::chars_format::scientific
                       : letter == u'f' ? std::chars_format::fixed
                                        : std::chars_format::general;
    std::u16string text = print(value, style, std::min(precision, mostDecimals));
    if (letter != format) std::transform(text.begin(), text.end(), text.begin(), upperCase);
    return text;
}

// The shortest form of std::to_chars would write 100000 as 1e+05.
std::u16string doubleText(double value) {
    for (int32_t digits = limits::digits10;; ++digits) {
        std::u16string text = doubleText(value, 'g', digits);
        if (digits == limits::max_digits10 || parseDouble(text) == value) return text;
    }
}
