#include "peers/KoraMetaApi/characters.h"
#include "peers/KoraMetaApi/textForm.h"

#include <cmath>
#include <limits>
#include <memory>
#include <stdexcept>

namespace {

class writerC {
public:
    mzComStringC write(nodeC start, extentE extent) {
        const auto visit = [&](nodeC node) {
            if (node != start && node->previous) put(u',');
            putOwnData(node);
        };
        walk(
            start, extent, visit, [&] { put(u'('); }, [&] { put(u')'); });
        return {buffer_.get(), int32_t(at_ - buffer_.get())};
    }

private:
    void putOwnData(nodeC node) {
        const keyId key = node.key();
        const valueKindE kind = node.kind();
        if (key) putKey(keyText(key));
        if (key && kind != valueKindE::none) put(u'=');
        switch (kind) {
        case valueKindE::number: return putNumber(node.number());
        case valueKindE::text: return putText(node.text());
        case valueKindE::scriptValue: return putScriptValue(node.scriptValue(), 0);
        case valueKindE::none:
            if (!key && !node->firstChild) put(u"()");
        }
    }

    void putKey(std::u16string_view key) {
        if (!key.empty() && !isDigit(key[0]) && std::all_of(key.begin(), key.end(), continuesKey)) return put(key);
        put(u'\'');
        putEscaped(key, u'\'');
        put(u'\'');
    }

    void putText(mzStringHandle text) {
        put(u'"');
        forEachPiece(text, [&](std::u16string_view piece) { putEscaped(piece, u'"'); });
        put(u'"');
    }

    void putEscaped(std::u16string_view text, char16_t quote) {
        for (const char16_t code : text) {
            // A surrogate on its own would not survive a file.
            if (code < u' ' || (code & 0xF800) == 0xD800) {
                put(u"\\u");
                putDigits<16>(code, 4);
            } else {
                if (code == quote || code == u'\\') put(u'\\');
                put(code);
            }
        }
    }

    // A decimal where six places give the very bits back. For the others the bits are shorter and quicker.
    void putNumber(double number) {
        constexpr uint64_t million = 1'000'000;
        const double size = std::abs(number);
        const auto millionths = size < 5e9 ? int64_t(size * million + 0.5) : 0;
        if (double(millionths) / million != size) {
            put(u'#');
            return putDigits<16>(std::bit_cast<uint64_t>(number), 16);
        }
        if (std::signbit(number)) put(u'-');
        const uint64_t whole = uint64_t(millionths) / million;
        int count = 1;
        for (uint64_t limit = 10; whole >= limit; limit *= 10) ++count;
        putDigits<10>(whole, count);
        if (const uint64_t places = uint64_t(millionths) % million) {
            put(u'.');
            putDigits<10>(places, 6);
            while (at_[-1] == u'0') --at_;
        }
    }

    template<unsigned Base>
    void putDigits(uint64_t value, int count) {
        char16_t* const digits = extend(std::size_t(count));
        for (; count > 0; value /= Base) digits[--count] = u"0123456789ABCDEF"[value % Base];
    }

    void putScriptValue(const mzComVariantC& value, int depth) {
        put(u'<');
        if (bool flag = false; value.getBool(flag) == mzOk) {
            put(flag ? u"true" : u"false");
        } else if (double number = 0; value.getDouble(number) == mzOk) {
            if (value.isInt()) put(u"int ");
            putNumber(number);
        } else if (mzComStringC text; value.getString(text) == mzOk) {
            putText(text.handle());
        } else if (mzComVariantArrayC list; value.getArray(list) == mzOk) {
            if (depth == deepestScriptList) throw std::length_error("script value");
            put(u'[');
            for (uint32_t i = 0; i < list.count(); ++i) {
                if (i > 0) put(u',');
                putScriptValue(std::as_const(list)[i], depth + 1);
            }
            put(u']');
        }
        put(u'>');
    }

    void put(char16_t code) { *extend(1) = code; }
    void put(std::u16string_view text) {
        char16_t* to = extend(text.size());
        for (const char16_t code : text) *to++ = code;
    }

    char16_t* extend(std::size_t count) {
        if (std::size_t(end_ - at_) < count) [[unlikely]]
            grow(count);
        return std::exchange(at_, at_ + count);
    }

    [[gnu::noinline]] void grow(std::size_t count) {
        constexpr std::size_t longest = std::numeric_limits<int32_t>::max();
        const auto size = std::size_t(at_ - buffer_.get());
        if (size + count > longest) throw std::bad_alloc();
        const std::size_t capacity = std::min(2 * (size + count) + 256, longest);
        auto larger = std::make_unique_for_overwrite<char16_t[]>(capacity);
        at_ = std::copy(buffer_.get(), at_, larger.get());
        end_ = larger.get() + capacity;
        buffer_ = std::move(larger);
    }

    std::unique_ptr<char16_t[]> buffer_;
    char16_t* at_ = nullptr;
    char16_t* end_ = nullptr;
};

} // namespace

mzComStringC writeText(nodeC start, extentE extent) { return writerC().write(start, extent); }
