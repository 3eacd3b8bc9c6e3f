/*
 * Checks the conversions between UTF-16 and bytes along three routes: plain UTF-8, an encoding
 * chosen by name, and the local code page. Plain UTF-8 puts U+FFFD in place of malformed input and
 * carries on, while the named route answers nullopt for an unknown name or for text it cannot
 * convert.
 */
#include "libs/platform/platform.h"

#include <gtest/gtest.h>

using namespace std::literals;

TEST(utf8, convertsEveryLengthBothWays) {
    // These are the values at which the UTF-8 length changes, such as U+007F and U+0080, and the
    // neighbours of the surrogate range. The s suffix keeps the NUL inside the string.
    const auto text = u"a\0\x7F\u0080\u07FF\u0800\uD7FF\uE000\uFFFF\U00010000\U0010FFFF"s;
    const auto bytes = "a\0\x7F\xC2\x80\xDF\xBF\xE0\xA0\x80\xED\x9F\xBF\xEE\x80\x80\xEF\xBF\xBF"
                       "\xF0\x90\x80\x80\xF4\x8F\xBF\xBF"s;
    EXPECT_EQ(platform::toUtf8(text), bytes);
    EXPECT_EQ(platform::fromUtf8(bytes), text);
}

TEST(utf8, replacesMalformedBytesAndKeepsWhatFollows) {
    // A sequence that starts validly but is cut short gives one replacement, as E2 82 does. Where
    // the second byte cannot follow the first, each byte is replaced by itself, so E0 80 AF gives
    // three.
    const std::pair<std::string_view, std::u16string> cases[] = {
        {"\x80x", u"\uFFFDx"},
        {"\xC0\xAF", u"\uFFFD\uFFFD"},
        {"\xE0\x80\xAF", u"\uFFFD\uFFFD\uFFFD"},
        {"\xED\xA0\x80", u"\uFFFD\uFFFD\uFFFD"},
        {"\xF0\x8F\xBF\xBF", u"\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"\xE2\x82x", u"\uFFFDx"},
        {"x\xF0\x9F\x98", u"x\uFFFD"},
        {"\xFF", u"\uFFFD"},
    };
    for (const auto& [bytes, text] : cases) EXPECT_EQ(platform::fromUtf8(bytes), text);
}

TEST(utf8, replacesLoneSurrogates) {
    // DC00 before D800 is the wrong order for a pair, so both are replaced separately.
    EXPECT_EQ(platform::toUtf8(u"\xD800x\xDC00\xD800"), "\xEF\xBF\xBDx\xEF\xBF\xBD\xEF\xBF\xBD");
}

TEST(namedEncodings, convertBothWays) {
    // The names vary in case and separators. Byte A4 is ¤ in ISO-8859-1 but € in ISO-8859-15, so
    // mixing up the two would show.
    const struct {
        std::u16string_view name;
        std::u16string text;
        std::string bytes;
    } cases[] = {
        {u"cp1252", u"ä€\0z"s, "\xE4\x80\0z"s},
        {u"Windows-1252", u"", ""},
        {u"CP1251", u"Ж", "\xC6"},
        {u"IBM850", u"ä", "\x84"},
        {u"cp65001", u"ä", "\xC3\xA4"},
        {u"UTF-8", u"\U0001F600", "\xF0\x9F\x98\x80"},
        {u"utf8", u"\uFFFD", "\xEF\xBF\xBD"},
        {u"ISO-8859-1", u"ä¤", "\xE4\xA4"},
        {u"iso8859_15", u"€", "\xA4"},
        {u"cp932", u"日本", "\x93\xFA\x96\x7B"},
        {u"Shift_JIS", u"\\ｱ", "\\\xB1"},
        {u"US-ASCII", u"plain", "plain"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(platform::toUtf8(c.name));
        EXPECT_EQ(platform::encode(c.name, c.text), c.bytes);
        EXPECT_EQ(platform::decode(c.name, c.bytes), c.text);
    }
}

TEST(namedEncodings, refuseUnknownNames) {
    // 66788 is 65536 + 1252 and would pass for cp1252 if the number were cut to 16 bits.
    for (const auto* name : {u"", u"klingon", u"cp", u"cp0", u"cp9999", u"cp1252x", u"cp66788", u"iso-8859-99"}) {
        SCOPED_TRACE(platform::toUtf8(name));
        // Even an empty text is refused, so the name is checked when there is nothing to convert.
        EXPECT_EQ(platform::encode(name, u""), std::nullopt);
        EXPECT_EQ(platform::decode(name, "a"), std::nullopt);
    }
}

TEST(namedEncodings, refuseWhatTheyCannotHold) {
    EXPECT_EQ(platform::encode(u"cp1252", u"a日"), std::nullopt);
    EXPECT_EQ(platform::encode(u"cp1252", u"Ā"), std::nullopt) << "a look-alike is not the character";
    EXPECT_EQ(platform::encode(u"cp932", u"¥"), std::nullopt) << "nor is the backslash the yen sign";
    EXPECT_EQ(platform::encode(u"ISO-8859-1", u"€"), std::nullopt);
    EXPECT_EQ(platform::encode(u"UTF-8", u"\xD800"), std::nullopt);
    EXPECT_EQ(platform::decode(u"UTF-8", "\xE4"), std::nullopt);
    EXPECT_EQ(platform::decode(u"cp932", "a\x93"), std::nullopt);
}

TEST(localText, isInTheLocalCodePage) {
    // The code page differs between machines, so the expected bytes are worked out at run time;
    // value() throws if that page has no degree sign.
    const std::u16string encoding = platform::fromUtf8("cp" + std::to_string(platform::localCodePage()));
    const std::string bytes = platform::encode(encoding, u"a°").value();
    EXPECT_EQ(platform::toLocal(u"a°"), bytes);
    EXPECT_EQ(platform::fromLocal(bytes), u"a°");
    EXPECT_EQ(platform::fromLocal(""), u"");
}
