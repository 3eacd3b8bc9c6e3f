#include "peers/KoraMetaApi/characters.h"
#include "peers/KoraMetaApi/textForm.h"

#include <cmath>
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
        flush();
        return std::move(text_);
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
        withCharacters(text, [&](std::u16string_view characters) { putEscaped(characters, u'"'); });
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
        const auto millionths = size < 5e9 ? (int64_t(size * 2 * million) + 1) / 2 : 0;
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
            while (buffer_[size_ - 1] == u'0') --size_;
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
        } else if (!value.isEmpty()) {
            throw std::invalid_argument("script value");
        }
        put(u'>');
    }

    void put(char16_t code) { *extend(1) = code; }
    void put(std::u16string_view text) {
        for (const char16_t code : text) put(code);
    }

    // Room for a few characters in a row.
    char16_t* extend(std::size_t count) {
        if (size_ + count > std::size(buffer_)) [[unlikely]]
            flush();
        return buffer_ + std::exchange(size_, size_ + count);
    }

    [[gnu::noinline]] void flush() {
        if (text_.length() + size_ > INT32_MAX) throw std::bad_alloc();
        text_ += mzComStringC(buffer_, int32_t(std::exchange(size_, 0)));
    }

    mzComStringC text_;
    std::size_t size_ = 0;
    char16_t buffer_[8192];
};

} // namespace

mzComStringC writeText(nodeC start, extentE extent) {
    writerC writer;
    return writer.write(start, extent);
}
