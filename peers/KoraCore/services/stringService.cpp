#include "libs/KoraCore/interfaces/stringService.h"

#include "libs/platform/export.h"
#include "libs/platform/platform.h"
#include "peers/KoraCore/permanent.h"
#include "peers/KoraCore/services/cells.h"
#include "peers/KoraCore/services/characters.h"
#include "peers/KoraCore/services/numbers.h"

namespace {

using view = std::u16string_view;

template<class Char>
std::basic_string_view<Char> measured(const Char* text, int32_t length) {
    if (!text) return {};
    return {text, length < 0 ? std::char_traits<Char>::length(text) : size_t(length)};
}

// A converted character is one code unit again, so positions in the result hold for the text.
sharedTextC converted(view text, char16_t (*convert)(char16_t)) {
    sharedTextC result(text);
    for (char16_t& code : result.writable()) code = convert(code);
    return result;
}

int32_t compareIgnoringCase(view a, view b) {
    for (size_t i = 0; i < std::min(a.size(), b.size()); ++i) {
        if (a[i] != b[i] && lowerCase(a[i]) != lowerCase(b[i])) return lowerCase(a[i]) - lowerCase(b[i]);
    }
    return int32_t(a.size() - b.size());
}

size_t findFrom(view text, view part, size_t start, int32_t caseFlag) {
    if (caseFlag != ignoreCase) return text.find(part, start);
    for (; start + part.size() <= text.size(); ++start) {
        if (compareIgnoringCase(text.substr(start, part.size()), part) == 0) return start;
    }
    return view::npos;
}

sharedTextC replaced(view text, view before, view after, int32_t caseFlag) {
    sharedTextC result;
    for (size_t found = 0; !before.empty() && (found = findFrom(text, before, 0, caseFlag)) != view::npos;) {
        result.append(text.substr(0, found));
        result.append(after);
        text.remove_prefix(found + before.size());
    }
    result.append(text);
    return result;
}

template<class Receiver, class Text>
mzResult send(Receiver* receiver, const Text& text) {
    return text.empty() ? mzOk : receiver->receive(text.data(), uint32_t(text.size()));
}

template<class Number>
mzResult answerNumber(std::optional<Number> number, Number* out, bool* ok) {
    if (ok) *ok = number.has_value();
    return number ? answer(out, *number) : mzFailed;
}

class stringServiceC final : public permanentObjectT<mzIStringService> {
    using handle = mzStringHandle;

    mzResult create(handle* out) override { return issue(out, {}); }
    mzResult duplicate(handle text, handle* out) override { return issue(out, contentOf(text)); }
    mzResult assign(handle text, handle source) override {
        // Without the detour of `store`: no destructor of a text comes back to its cell.
        if (!text) return mzFailed;
        text->content = contentOf(source);
        return mzOk;
    }
    mzResult releaseHandle(handle* text) override { return discard(text); }

    mzResult fromWide(const char16_t* chars, int32_t length, handle* out) override {
        return issue(out, sharedTextC(measured(chars, length)));
    }
    mzResult fromEncoded(const char* encoding, const char* bytes, int32_t length, handle* out) override {
        const auto text = platform::decode(platform::fromUtf8(measured(encoding, -1)), measured(bytes, length));
        return text ? issue(out, sharedTextC(*text)) : mzFailed;
    }
    mzResult from8bit(const char* bytes, int32_t length, handle* out) override {
        const std::string_view local = measured(bytes, length);
        // Most such texts are literals, and ASCII is the same in every local code page.
        if (std::any_of(local.begin(), local.end(), [](char byte) { return byte & 0x80; }))
            return issue(out, sharedTextC(platform::fromLocal(local)));
        issue(out, sharedTextC(local.size()));
        std::copy(local.begin(), local.end(), (*out)->content.writable().begin());
        return mzOk;
    }
    mzResult fromChars(const mzComCharC* chars, uint32_t count, handle* out) override {
        sharedTextC text;
        for (uint32_t i = 0; chars && (count == mzComStringC::all ? chars[i].code() != 0 : i < count); ++i) {
            const auto code = char16_t(chars[i].code());
            text.append({&code, 1});
        }
        return issue(out, std::move(text));
    }

    mzResult toLocal(handle text, mzIByteReceiver* receiver) override {
        return send(receiver, platform::toLocal(viewOf(text)));
    }
    mzResult toEncoded(handle text, const char* encoding, mzIByteReceiver* receiver) override {
        const auto bytes = platform::encode(platform::fromUtf8(measured(encoding, -1)), viewOf(text));
        return bytes ? send(receiver, *bytes) : mzFailed;
    }
    mzResult toBytesC(handle text, mzIByteReceiver* receiver) override {
        return send(receiver, platform::toUtf8(viewOf(text)));
    }
    mzResult toBytesD(handle text, mzIByteReceiver* receiver) override { return toBytesC(text, receiver); }
    mzResult toWide(handle text, mzIWCharReceiver* receiver) override { return send(receiver, viewOf(text)); }
    mzResult toWide2(handle text, mzIWCharReceiver* receiver) override { return toWide(text, receiver); }

    mzResult length(handle text, uint32_t* out) override { return answer(out, uint32_t(contentOf(text).size())); }
    mzResult mid(handle text, uint32_t start, uint32_t count, handle* out) override {
        return issue(out, sharedTextC(partOf(contentOf(text).items(), start, count)));
    }
    mzResult left(handle text, uint32_t count, handle* out) override { return mid(text, 0, count, out); }
    mzResult right(handle text, uint32_t count, handle* out) override {
        const auto size = uint32_t(contentOf(text).size());
        return mid(text, size - std::min(count, size), count, out);
    }
    mzResult charAt(handle text, uint32_t index, char16_t* out) override {
        return index < contentOf(text).size() ? answer(out, viewOf(text)[index]) : mzFailed;
    }

    mzResult append(handle text, handle other) override { return extend(text, viewOf(other)); }
    mzResult replace(handle text, handle before, handle after, int32_t caseFlag) override {
        return store(text, replaced(viewOf(text), viewOf(before), viewOf(after), caseFlag));
    }
    mzResult replaceRange(handle text, uint32_t position, uint32_t count, handle after) override {
        return splice(text, position, count, viewOf(after));
    }
    mzResult remove(handle text, uint32_t position, uint32_t count) override {
        return replaceRange(text, position, count, nullptr);
    }
    mzResult clear(handle text) override { return store(text, {}); }
    mzResult setCharAt(handle text, uint32_t index, char16_t character) override {
        return index < contentOf(text).size() ? answer(&text->content.writable()[index], character) : mzFailed;
    }

    mzResult compare(handle text, handle other, int32_t caseFlag, int32_t* out) override {
        const view a = viewOf(text), b = viewOf(other);
        return answer(out, caseFlag == ignoreCase ? compareIgnoringCase(a, b) : a.compare(b));
    }
    mzResult find(handle text, handle other, uint32_t start, int32_t caseFlag, int32_t* out) override {
        return answer(out, int32_t(findFrom(viewOf(text), viewOf(other), start, caseFlag)));
    }
    mzResult findLast(handle text, handle other, uint32_t start, int32_t caseFlag, int32_t* out) override {
        if (caseFlag != ignoreCase) return answer(out, int32_t(viewOf(text).rfind(viewOf(other), start)));
        const sharedTextC whole = converted(viewOf(text), lowerCase), part = converted(viewOf(other), lowerCase);
        return answer(out, int32_t(viewOf(whole.items()).rfind(viewOf(part.items()), start)));
    }

    // A negative width puts the filling behind the number.
    mzResult argInt(handle text, int32_t value, int32_t width, int32_t base, char16_t fill, handle* out) override {
        std::u16string number = integerText(value, base);
        const size_t filling = std::max(size_t(std::abs(int64_t{width})), number.size()) - number.size();
        const size_t front = value < 0 && fill == u'0' ? 1 : 0;
        number.insert(width < 0 ? number.size() : front, filling, fill);
        return issue(out, replaced(viewOf(text), u"%1", number, exactCase));
    }
    mzResult numDouble(double value, char format, int32_t precision, handle* out) override {
        return issue(out, sharedTextC(doubleText(value, format, precision)));
    }
    mzResult numInt(int32_t value, int32_t base, handle* out) override {
        return issue(out, sharedTextC(integerText(value, base)));
    }
    mzResult toDouble(handle text, double* out, bool* ok) override {
        return answerNumber(parseDouble(viewOf(text)), out, ok);
    }
    mzResult toInt(handle text, int32_t* out, bool* ok) override {
        return answerNumber(parseInteger(viewOf(text)), out, ok);
    }
    mzResult toLong(handle text, int32_t* out, bool* ok) override { return toInt(text, out, ok); }

    mzResult upperChar(mzComCharC* one) override { return answer(one, upperCase(char16_t(one->code()))); }
    mzResult lowerChar(mzComCharC* one) override { return answer(one, lowerCase(char16_t(one->code()))); }
    mzResult upperInPlace(handle text) override { return store(text, converted(viewOf(text), upperCase)); }
    mzResult lowerInPlace(handle text) override { return store(text, converted(viewOf(text), lowerCase)); }
    mzResult upperCopy(handle text, handle* out) override { return issue(out, converted(viewOf(text), upperCase)); }
    mzResult lowerCopy(handle text, handle* out) override { return issue(out, converted(viewOf(text), lowerCase)); }

    mzResult isLetter(char16_t code, uint32_t* out) override { return answer(out, isLetterCode(code)); }
    mzResult isDigit(char16_t code, uint32_t* out) override { return answer(out, isDigitCode(code)); }
    mzResult isSpace(char16_t code, uint32_t* out) override { return answer(out, isSpaceCode(code)); }
    mzResult isUpper(char16_t code, uint32_t* out) override {
        return answer(out, upperCase(code) == code && lowerCase(code) != code);
    }
    mzResult isLower(char16_t code, uint32_t* out) override { return answer(out, upperCase(code) != code); }
    mzResult isPunctuation(char16_t code, uint32_t* out) override { return answer(out, isPunctuationCode(code)); }
    mzResult isPrintable(char16_t code, uint32_t* out) override { return answer(out, isPrintableCode(code)); }

    // The stand-in knows no translations.
    mzResult translate(handle text, handle, handle* out) override { return duplicate(text, out); }
};

} // namespace

KORA_EXPORT void getStringService(void** slot) { handOutService(permanent<stringServiceC>(), slot); }
