// Numbers as text, in one form whatever the locale: a point before the decimals and nothing between the thousands.
// A text is a number only as a whole, apart from white space around it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

std::optional<int32_t> parseInteger(std::u16string_view text);
// Finite numbers only.
std::optional<double> parseDouble(std::u16string_view text);

// A base outside 2 to 36 counts as 10.
std::u16string integerText(int32_t value, int32_t base = 10);
// As printf does with the format e, f or g, of either case.
std::u16string doubleText(double value, char format, int32_t precision);
// With as few digits as give the same number back.
std::u16string doubleText(double value);
