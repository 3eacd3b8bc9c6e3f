#include "libs/KoraCore/interfaces/stringService.h"
#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/standIn.h"

#include <limits>

namespace {

using text = mzComStringC;

constinit text staticText;

text withoutHandle() { return text::adopt(nullptr); }

TEST(text, movingTakesTheHandleAndCopyingKeepsIt) {
    text source = "abc", target;
    const mzStringHandle sourceHandle = source.handle(), targetHandle = target.handle();
    ASSERT_NE(targetHandle, nullptr);

    target = source;
    EXPECT_EQ(target.handle(), targetHandle);
    target = std::move(source);
    EXPECT_EQ(target.handle(), sourceHandle);
    EXPECT_EQ(source.handle(), nullptr); // NOLINT(bugprone-use-after-move)
}

TEST(text, withoutAHandleIsEmptyAndLosesNoChange) {
    EXPECT_EQ(staticText.handle(), nullptr);
    EXPECT_EQ(staticText.length(), 0u);
    EXPECT_EQ(staticText, "");
    EXPECT_EQ(staticText.toStdWString(), u"");
    EXPECT_EQ(text("a") + staticText, "a");
    EXPECT_EQ(withoutHandle().append("a"), "a");
    EXPECT_EQ(withoutHandle().replace(0, 0, "a"), "a");
    EXPECT_EQ(withoutHandle() = "a", "a");
}

TEST(text, noChangeReachesACopy) {
    const std::pair<void (*)(text&), const char*> changes[] = {
        {[](text& t) { t += "x"; }, "AbcAx"},
        {[](text& t) { t.replace("A", "-"); }, "-bc-"},
        {[](text& t) { t.replace(1, 2, "x"); }, "AxA"},
        {[](text& t) { t.remove(0, 1); }, "bcA"},
        {[](text& t) { t.clear(); }, ""},
        {[](text& t) { t.foldInPlace(); }, "abca"},
        {[](text& t) { t.charRef(1) = 'x'; }, "AxcA"},
    };
    for (const auto& [change, expected] : changes) {
        text changed = "Abc";
        changed += "A";
        const text copy = changed;
        change(changed);
        EXPECT_EQ(changed, expected);
        EXPECT_EQ(copy, "AbcA") << expected;

        // Long enough to be shared, and with room to append in place.
        text shared = copy + text(std::u16string(40, u'.'));
        const std::u16string before = shared.toStdWString();
        const text sharer = shared;
        change(shared);
        EXPECT_NE(shared, sharer) << expected;
        EXPECT_EQ(sharer.toStdWString(), before) << expected;
    }
}

TEST(text, growsAndShrinksThroughEveryLength) {
    text grown;
    std::string model;
    for (char letter = '0'; letter <= 'z'; ++letter) {
        grown += text(&letter, 1);
        model += letter;
        ASSERT_EQ(text(model.c_str()), grown);
        text doubled = grown;
        ASSERT_EQ(doubled.append(doubled).toStdString(), model + model);
    }
    while (!model.empty()) ASSERT_EQ(grown.remove(0, 1).toStdString(), model.erase(0, 1));
}

TEST(text, mayBeItsOwnOperand) {
    text t = "ab";
    const text& same = t;
    EXPECT_EQ(t = same, "ab");
    EXPECT_EQ(t.append(t).append(t), "abababab");
    EXPECT_EQ(t.replace(1, 6, t), "aababababb");
    EXPECT_EQ(t.replace(t, t), "aababababb");
    EXPECT_EQ(t.takeToken(t), "");
    EXPECT_EQ(t, "");
}

TEST(text, isMadeOfEveryKindOfCharacters) {
    const mzComCharC characters[] = {'a', u'\u0416', {}, 'b'};
    EXPECT_EQ(text(characters, 2), u"a\u0416");
    EXPECT_EQ(text(characters, text::all), u"a\u0416");
    EXPECT_EQ(text(characters, 4).toStdWString(), std::u16string(u"a\u0416\0b", 4));
    EXPECT_EQ(text("abc", 2), u"ab");
    EXPECT_EQ(text("a\0b", 3).toStdString(), std::string("a\0b", 3));
    EXPECT_EQ(text(static_cast<const char*>(nullptr)), "");
    EXPECT_EQ(text(static_cast<const char16_t*>(nullptr), 3), "");
}

TEST(text, positionsAreClamped) {
    const text t = "abcd";
    EXPECT_EQ(t.mid(1, 2), "bc");
    EXPECT_EQ(t.mid(2), "cd");
    EXPECT_EQ(t.mid(9), "");
    text part = t;
    EXPECT_EQ(midString(part, part, 1, text::all), "bcd");
    EXPECT_EQ(&midString(t, part, 1, 2), &part);
    EXPECT_EQ(part, "bc");
    EXPECT_EQ(t.left(1) + t.left(9), "aabcd");
    EXPECT_EQ(t.right(1) + t.right(text::all), "dabcd");
    EXPECT_EQ(t.charAt(4).code(), 0u);
    EXPECT_EQ(text(t).remove(2, text::all), "ab");
    EXPECT_EQ(text(t).replace(text::all, text::all, "x"), "abcdx");
}

TEST(text, comparesByCodeAndOnRequestInAnyCase) {
    EXPECT_NE(text(".DLL"), ".dll");
    EXPECT_LT(text("Z"), "a");
    EXPECT_LT(text("ab"), "abc");
    EXPECT_LT(text("z"), u"\uFF21");
    EXPECT_EQ(text(".DLL").compare(".dll", ignoreCase), 0);
    EXPECT_GT(text("Z").compare("a", ignoreCase), 0);
    EXPECT_LT(text("AB").compare("abc", ignoreCase), 0);
    EXPECT_EQ(text(u"ΟΔΟΣ").compare(u"οδος", ignoreCase), 0);
}

TEST(text, convertsCase) {
    const text upper = u"AZ@[ ÄÞ× ŁŸŽȘ ΆΩΏ ЁЖЯҐ Ệ 日ß", lower = u"az@[ äþ× łÿžș άωώ ёжяґ ệ 日ß";
    EXPECT_EQ(upper.folded(), lower);
    EXPECT_EQ(lower.transformed(), upper);
    for (uint32_t code = 0; code <= 0xFFFF; ++code) {
        const mzComCharC one = char16_t(code);
        ASSERT_EQ(one.transformed().folded(), one.folded()) << code;
        ASSERT_TRUE(one.isLetter() || one.transformed() == one.folded()) << code;
    }
}

TEST(text, searches) {
    const text t = "a.Txt.txt";
    EXPECT_EQ(t.find(".txt"), 5);
    EXPECT_EQ(t.find(".txt", 0, ignoreCase), 1);
    EXPECT_EQ(t.find(".TXT", 2, ignoreCase), 5);
    EXPECT_EQ(t.find("b"), -1);
    EXPECT_EQ(t.find("t", text::all, ignoreCase), -1);
    EXPECT_EQ(t.findLast("."), 5);
    EXPECT_EQ(t.findLast(".", 4), 1);
    EXPECT_EQ(t.findLast("T", 1), -1);
    int32_t found = 0;
    stringService()->findLast(t.handle(), text(".TXT").handle(), 4, ignoreCase, &found);
    EXPECT_EQ(found, 1);

    EXPECT_TRUE(t.startsWith("A.", ignoreCase) && t.endsWith(".TXT", ignoreCase) && t.contains('T'));
    EXPECT_FALSE(t.startsWith(".") || t.endsWith(".Txt") || t.contains('A') || t.endsWith("x" + t));
    EXPECT_FALSE(text().endsWith('a'));
    EXPECT_TRUE(text(u"\u00E4b").startsWith('\xE4'));
}

TEST(text, replacesEveryOccurrenceOnce) {
    EXPECT_EQ(text("aaa").replace("a", "aa"), "aaaaaa");
    EXPECT_EQ(text("aaa").replace("aa", "b"), "ba");
    EXPECT_EQ(text("aXbx").replace("x", "", ignoreCase), "ab");
    EXPECT_EQ(text("ab").replace("", "x"), "ab");
}

TEST(text, takesTokens) {
    const std::array<const char*, 3> cases[] = {
        {"a::b::c", "a", "b::c"}, {"a", "a", ""}, {"", "", ""}, {"a::", "a", ""}, {"::a", "", "a"}};
    for (const auto& [list, token, rest] : cases) {
        text t = list;
        EXPECT_EQ(t.takeToken("::"), token) << list;
        EXPECT_EQ(t, rest) << list;
    }
}

TEST(text, printsNumbers) {
    EXPECT_EQ(text::number(-5), "-5");
    EXPECT_EQ(text::number(255, 16), "ff");
    EXPECT_EQ(text::number(255, 1), "255");
    EXPECT_EQ(text::number(std::numeric_limits<int32_t>::min(), 2).length(), 33u);
    EXPECT_EQ(text::number(0.1 + 0.2, 'g', 14), "0.3");
    EXPECT_EQ(text::number(1234.5, 'f', 2), "1234.50");
    EXPECT_EQ(text::number(1234.5, 'E', 1), "1.2E+03");
    EXPECT_EQ(text::number(-1.7e308, 'f', 100000).toDouble(), -1.7e308);
    EXPECT_EQ(text("<%1>").arg(42, 4), "<  42>");
    EXPECT_EQ(text("<%1>").arg(42, -4), "<42  >");
    EXPECT_EQ(text("<%1>").arg(-42, 5, 10, '0'), "<-0042>");
    EXPECT_EQ(text("<%1>").arg(4242, 2), "<4242>");
}

TEST(text, isANumberOnlyAsAWhole) {
    constexpr auto none = std::nullopt;
    const std::tuple<const char*, std::optional<int32_t>, std::optional<double>> cases[] = {
        {"42", 42, 42},
        {" +7\r\n", 7, 7},
        {"-2147483648", INT32_MIN, INT32_MIN},
        {"2147483648", none, 2147483648.},
        {"2.5", none, 2.5},
        {"1e3", none, 1e3},
        {"2,5", none, none},
        {"4 2", none, none},
        {"", none, none},
        {"+-1", none, none},
        {"nan", none, none},
        {"1e999", none, none},
    };
    for (const auto& [written, integer, number] : cases) {
        bool isInteger = !integer, isNumber = !number;
        EXPECT_EQ(text(written).toInt(&isInteger), integer.value_or(0)) << written;
        EXPECT_EQ(text(written).toLong(), integer.value_or(0)) << written;
        EXPECT_EQ(text(written).toDouble(&isNumber), number.value_or(0)) << written;
        EXPECT_EQ(isInteger, integer.has_value()) << written;
        EXPECT_EQ(isNumber, number.has_value()) << written;
    }
}

TEST(text, hasByteForms) {
    const text t = u"ä€";
    EXPECT_EQ(t.toStdString(), "\xC3\xA4\xE2\x82\xAC");
    EXPECT_EQ(t.toStdStringC(), "\xC3\xA4\xE2\x82\xAC");
    EXPECT_EQ(text(t.toLocalStdString().c_str()), t);

    bool ok = false;
    EXPECT_EQ(t.toEncodedStdString("CP1252", &ok), "\xE4\x80");
    EXPECT_TRUE(ok);
    EXPECT_EQ(t.toEncodedStdString("ascii", &ok), "");
    EXPECT_FALSE(ok);
    EXPECT_EQ(text::fromEncoding("cp1252", "\xE4\x80", -1, &ok), t);
    EXPECT_TRUE(ok);
    EXPECT_EQ(text::fromEncoding("no such encoding", "a", -1, &ok), "");
    EXPECT_FALSE(ok);
}

TEST(text, copiesOfOneTextChangeOnManyThreads) {
    text shared = "a text that";
    shared += " is shared";
    concurrently(4, [&] {
        for (int i = 0; i < 2000; ++i) {
            text own = shared;
            own += "!";
            own.charRef(0) = 'A';
            ASSERT_EQ(own, "A text that is shared!");
        }
    });
    EXPECT_EQ(shared, "a text that is shared");
}

TEST(text, outlivesTheThreadThatMadeIt) {
    std::vector<text> made;
    for (int32_t round = 0; round < 20; ++round) {
        std::jthread([&] {
            for (const text& each : made) ASSERT_EQ(each.toInt(), round - 1);
            made.clear();
            for (int i = 0; i < 200; ++i) made.push_back(text::number(round));
        }).join();
    }
}

TEST(character, isAnUnsignedCodeThatWrapsAround) {
    EXPECT_EQ(mzComCharC('\xE4').code(), 0xE4u);
    EXPECT_TRUE(mzComCharC(u'\u00E4') == '\xE4');
    EXPECT_TRUE(mzComCharC('z') < '\xE4');
    EXPECT_EQ((mzComCharC(u'\xFFFF') += 1).code(), 0u);
    EXPECT_EQ((mzComCharC() -= 1).code(), 0xFFFFu);
}

TEST(character, hasClasses) {
    const auto members = [](bool (mzComCharC::*test)() const) {
        std::u16string found;
        for (const char16_t code : std::u16string_view(u"aЖ日7 \t_×"))
            if ((mzComCharC(code).*test)()) found += code;
        return text(found);
    };
    EXPECT_EQ(members(&mzComCharC::isLetter), u"aЖ日");
    EXPECT_EQ(members(&mzComCharC::isDigit), u"7");
    EXPECT_EQ(members(&mzComCharC::isSpace), u" \t");
    EXPECT_EQ(members(&mzComCharC::isUpper), u"Ж");
    EXPECT_EQ(members(&mzComCharC::isLower), u"a");
    EXPECT_EQ(members(&mzComCharC::isPunctuation), u"_");
    EXPECT_EQ(members(&mzComCharC::isPrintable), u"aЖ日7 _×");
}

TEST(character, referenceWritesBack) {
    text t = "abcDe";
    t.charRef(0) = t.charRef(4);
    t.charRef(1) += 1;
    t.charRef(2).transformInPlace();
    t.charRef(3).foldInPlace();
    t.charRef(4) -= 4;
    t.charRef(5) = 'x';
    EXPECT_EQ(t, "ecCda");
}

} // namespace
