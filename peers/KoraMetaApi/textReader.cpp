/*
 * Turns the text form into a list of nodes in one pass. read loops over the nodes and leaves the
 * nesting to listBuilderC, so its own stack does not grow with the tree; only script values
 * recurse, up to deepestScriptList. White space is skipped by peek, on which accept rests, whereas
 * current looks at the very next character and so keeps words and numbers in one piece. Malformed
 * input throws malformedS at whatever depth it is met, and readText turns that into no node.
 */
#include "peers/KoraMetaApi/textForm.h"

#include <charconv>
#include <limits>

namespace {

struct malformedS {};

void require(bool condition) {
    if (!condition) throw malformedS{};
}

class readerC {
public:
    explicit readerC(std::u16string_view text) : at_(text.data()), end_(at_ + text.size()) {}

    nodeC read() {
        listBuilderC list;
        for (;;) {
            readOwnData(list.add());
            // For A(1,B),C the builder descends after A, ascends at the bracket after B and goes
            // on with C. An empty pair of brackets is taken here and leaves the node without
            // children.
            if (accept(u'(') && !accept(u')')) {
                list.descend();
                continue;
            }
            while (!list.isAtTop() && accept(u')')) list.ascend();
            if (!accept(u',')) break;
        }
        // The failed accept has already skipped white space at the end, so anything left over, or
        // an open bracket, is malformed.
        require(list.isAtTop() && at_ == end_);
        return list.take();
    }

private:
    void readOwnData(nodeC node) {
        const char16_t first = peek();
        // Set after peek, so this is the line of the node's first character, not of the comma
        // before it.
        node->location = line_;
        if (first == u'(') return;
        if (startsKey(first) || first == u'\'') {
            node.setKey(internKey(first == u'\'' ? readQuoted() : readWord()));
            if (!accept(u'=')) return;
        }
        if (peek() == u'"')
            node.setText(readQuoted());
        else if (current() == u'<')
            node.setScriptValue(readScriptValue(0));
        else
            node.setNumber(readNumber());
    }

    std::u16string_view readWord() {
        const char16_t* const start = at_;
        while (continuesKey(current())) ++at_;
        return {start, at_};
    }

    // Good until the next call.
    std::u16string_view readQuoted() {
        const char16_t quote = *at_++;
        unescaped_.clear();
        for (;;) {
            const char16_t* const start = at_;
            for (; at_ != end_ && *at_ != quote && *at_ != u'\\'; ++at_) line_ += *at_ == u'\n';
            require(at_ != end_);
            const std::u16string_view plain(start, at_);
            // Without an escape this is a view of the text itself. Each escape adds a character to
            // unescaped_, so empty means there was none.
            if (*at_++ == quote) return unescaped_.empty() ? plain : unescaped_.append(plain);

            require(current() == quote || current() == u'\\' || current() == u'u');
            const char16_t escaped = *at_++;
            unescaped_.append(plain) += escaped == u'u' ? char16_t(readHexadecimal(4)) : escaped;
        }
    }

    uint64_t readHexadecimal(int count) {
        uint64_t value = 0;
        for (; count > 0; --count, ++at_) {
            // Without a branch on digit or letter, which would be guessed wrong all the time.
            const unsigned code = current();
            require((code - u'0' < 10) | ((code | 32) - u'a' < 6));
            // For 7 (0x37) this adds 7 + 0, for A (0x41) 1 + 9 = 10, for f (0x66) 6 + 9 = 15.
            value = value << 4 | ((code & 15) + 9 * (code >> 6));
        }
        return value;
    }

    double readNumber() {
        if (accept(u'#')) return std::bit_cast<double>(readHexadecimal(16));
        const char16_t* const start = at_;
        const bool negative = current() == u'-';
        at_ += negative;
        uint64_t digits = 0;
        const auto readDigits = [&] {
            const char16_t* const first = at_;
            for (require(isDigit(current())); isDigit(current()); ++at_) digits = digits * 10 + (current() - u'0');
            return std::size_t(at_ - first);
        };
        const std::size_t whole = readDigits(), places = current() == u'.' ? (++at_, readDigits()) : 0;

        // The quotient of two exact doubles is rounded correctly.
        constexpr double powersOfTen[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6};
        // Up to 15 digits stay below 2^53 and are exact, so -2.5 is 25 / 10, negated. With more
        // digits the sum may have wrapped around, but then it is not used.
        if (whole + places <= 15 && places < std::size(powersOfTen) && (current() | 32) != u'e') {
            const double size = double(int64_t(digits)) / powersOfTen[places];
            return negative ? -size : size;
        }
        while (isDigit(current()) || (current() | 32) == u'e' || current() == u'+' || current() == u'-') ++at_;
        const std::string bytes(start, at_);
        double number = 0;
        const std::from_chars_result result = std::from_chars(bytes.data(), bytes.data() + bytes.size(), number);
        // Refuses numbers out of range, such as 1e999, and leftovers, as in 1e5-3, where the parse
        // stops before the string's closing NUL.
        require(result.ec == std::errc() && *result.ptr == '\0');
        return number;
    }

    mzComVariantC readScriptValue(int depth) {
        require(accept(u'<'));
        if (accept(u'>')) return {};
        mzComVariantC value = readScriptContent(depth);
        require(accept(u'>'));
        return value;
    }

    mzComVariantC readScriptContent(int depth) {
        if (peek() == u'"') return mzComStringC(readQuoted());
        if (accept(u'[')) {
            // The outermost list has depth 0, so 200 lists fit inside each other.
            require(depth < deepestScriptList);
            mzComVariantArrayC list;
            for (bool first = true; !accept(u']'); first = false) {
                require(first || accept(u','));
                list.append(readScriptValue(depth + 1));
            }
            return list;
        }
        if (!startsKey(current())) return readNumber();

        const std::u16string_view word = readWord();
        if (word == u"true" || word == u"false") return word == u"true";
        require(word == u"int");
        const double number = readNumber();
        using limits = std::numeric_limits<int32_t>;
        // The range is tested first, since converting a double outside it to int32_t is undefined;
        // 1.5 fails the last test.
        require(number >= limits::min() && number <= limits::max() && number == int32_t(number));
        return int32_t(number);
    }

    // NUL at the end, which belongs to no part.
    char16_t current() const { return at_ != end_ ? *at_ : 0; }

    // The first character of the next part.
    char16_t peek() {
        for (; current() <= u' ' && (current() == u' ' || (current() >= u'\t' && current() <= u'\r')); ++at_)
            line_ += current() == u'\n';
        return current();
    }

    bool accept(char16_t mark) {
        if (peek() != mark) return false;
        ++at_;
        return true;
    }

    const char16_t* at_;
    const char16_t* const end_;
    int32_t line_ = 1;
    std::u16string unescaped_;
};

} // namespace

// Other exceptions, such as std::bad_alloc, pass on to the caller.
nodeC readText(std::u16string_view text) try { return readerC(text).read(); } catch (const malformedS&) {
    return nodeC();
}
