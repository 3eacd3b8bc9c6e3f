// The text type of the whole system, and its characters. A text is a handle of the engine's string service, which does
// all the work; without a handle it is the empty text.
#pragma once

#include "libs/KoraCadSystem/sysString.h"
#include "libs/KoraCore/interfaces/handles.h"

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

class _bstr_t; // of libs/platform/automation.h
struct mzIStringService;
mzIStringService* stringService();

enum caseFlagE : int32_t { ignoreCase = 0, exactCase = 1 };

// One UTF-16 code unit.
class mzComCharC {
public:
    constexpr mzComCharC() = default;
    constexpr mzComCharC(char16_t code) : code_(code) {}
    constexpr mzComCharC(char byte) : code_(uint8_t(byte)) {}

    constexpr uint32_t code() const { return code_; }
    constexpr mzComCharC& operator+=(uint16_t offset) { return *this = char16_t(code_ + offset); }
    constexpr mzComCharC& operator-=(uint16_t offset) { return *this = char16_t(code_ - offset); }
    constexpr auto operator<=>(const mzComCharC&) const = default;

    bool isLetter() const;
    bool isDigit() const;
    bool isSpace() const;
    bool isUpper() const;
    bool isLower() const;
    bool isPunctuation() const;
    bool isPrintable() const;
    mzComCharC transformed() const;
    mzComCharC folded() const;

private:
    char16_t code_ = 0;
};

// A character of a text that writes every change back. It must not outlive the text.
class mzComCharRefC {
public:
    mzComCharRefC(mzStringHandle text, uint32_t index);
    mzComCharRefC(const mzComCharRefC&) = default;

    mzComCharRefC& operator=(mzComCharC character);
    mzComCharRefC& operator=(const mzComCharRefC& other) { return *this = other.value_; }
    mzComCharRefC& operator+=(uint16_t offset) { return *this = (value_ += offset); }
    mzComCharRefC& operator-=(uint16_t offset) { return *this = (value_ -= offset); }
    void transformInPlace() { *this = value_.transformed(); }
    void foldInPlace() { *this = value_.folded(); }
    operator mzComCharC() const { return value_; }

private:
    mzComCharC value_;
    mzStringHandle text_;
    uint32_t index_;
};

class mzComStringC {
public:
    // As a count: up to the end. As the start of a backward search: from the end.
    static constexpr uint32_t all = ~0u;

    // A static text is constant-initialised and asks the engine for nothing.
    constexpr mzComStringC() {
        if (!std::is_constant_evaluated()) ensureHandle();
    }
    // 8-bit text is in the local code page. A length of -1 reads up to the terminating NUL.
    mzComStringC(const char* text, int32_t length = -1);
    mzComStringC(const char16_t* text, int32_t length = -1);
    mzComStringC(const mzComCharC* characters, uint32_t count);
    explicit mzComStringC(std::u16string_view text) : mzComStringC(text.data(), int32_t(text.size())) {}
    mzComStringC(const mzComStringC& other) { *this = other; }
    mzComStringC(mzComStringC&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    ~mzComStringC() {
        if (handle_) releaseHandle();
    }

    mzComStringC& operator=(const mzComStringC& other);
    mzComStringC& operator=(mzComStringC&& other) noexcept {
        mzComStringC taken(std::move(other));
        std::swap(handle_, taken.handle_);
        return *this;
    }

    // Takes over a handle that the service has just issued; null gives an empty text for free.
    static mzComStringC adopt(mzStringHandle handle) { return mzComStringC(handle, adoptS{}); }
    mzStringHandle handle() const { return handle_; }
    // For an operation that changes the text in place.
    mzStringHandle ensureHandle();

    static mzComStringC fromChars(const char* text, int32_t length = -1) { return {text, length}; }
    static mzComStringC fromWChars(const char16_t* text, int32_t length = -1) { return {text, length}; }
    // Empty, with `*ok` false, when the encoding is unknown or the bytes are not of it.
    static mzComStringC fromEncoding(const char* encoding, const char* bytes, int32_t length = -1, bool* ok = nullptr);
    static mzComStringC number(int32_t value, int32_t base = 10);
    static mzComStringC number(double value, char format, int32_t precision);
    static mzComStringC translate(const mzComStringC& text, const mzComStringC& context);

    // These three exist on Windows only. Reading ends at the first NUL.
    explicit mzComStringC(const _bstr_t& text);
    static mzComStringC fromBstr(const _bstr_t& text) { return mzComStringC(text); }
    _bstr_t toBstr() const;

    uint32_t length() const;
    bool isEmpty() const { return length() == 0; }
    mzComCharC charAt(uint32_t index) const;
    mzComCharRefC charRef(uint32_t index) { return {ensureHandle(), index}; }
    mzComStringC mid(uint32_t start, uint32_t count = all) const;
    mzComStringC left(uint32_t count) const;
    mzComStringC right(uint32_t count) const;
    mzComStringC transformed() const; // upper case
    mzComStringC folded() const;      // lower case
    // The text with the number in place of "%1".
    mzComStringC arg(int32_t value, int32_t width = 0, int32_t base = 10, mzComCharC fill = ' ') const;

    int32_t compare(const mzComStringC& other, caseFlagE caseFlag = exactCase) const;
    friend bool operator==(const mzComStringC& a, const mzComStringC& b) { return a.compare(b) == 0; }
    friend std::strong_ordering operator<=>(const mzComStringC& a, const mzComStringC& b) { return a.compare(b) <=> 0; }

    // -1 when there is none.
    int32_t find(const mzComStringC& other, uint32_t start = 0, caseFlagE caseFlag = exactCase) const;
    int32_t findLast(const mzComStringC& other, uint32_t start = all) const;
    bool startsWith(const mzComStringC& other, caseFlagE caseFlag = exactCase) const;
    bool endsWith(const mzComStringC& other, caseFlagE caseFlag = exactCase) const;
    bool contains(const mzComStringC& other, caseFlagE caseFlag = exactCase) const;
    bool startsWith(mzComCharC one, caseFlagE caseFlag = exactCase) const { return startsWith({&one, 1}, caseFlag); }
    bool endsWith(mzComCharC one, caseFlagE caseFlag = exactCase) const { return endsWith({&one, 1}, caseFlag); }
    bool contains(mzComCharC one, caseFlagE caseFlag = exactCase) const { return contains({&one, 1}, caseFlag); }

    mzComStringC& append(const mzComStringC& other);
    mzComStringC& operator+=(const mzComStringC& other) { return append(other); }
    friend mzComStringC operator+(mzComStringC a, const mzComStringC& b) { return std::move(a += b); }
    mzComStringC& replace(const mzComStringC& before, const mzComStringC& after, caseFlagE caseFlag = exactCase);
    mzComStringC& replace(uint32_t position, uint32_t count, const mzComStringC& after);
    mzComStringC& remove(uint32_t position, uint32_t count);
    void clear();
    void foldInPlace();
    // Cuts off and returns what stands before the first separator, or everything when there is none.
    mzComStringC takeToken(const mzComStringC& separator);

    int32_t toInt(bool* ok = nullptr) const;
    int32_t toLong(bool* ok = nullptr) const;
    double toDouble(bool* ok = nullptr) const;
    std::string toStdString() const;
    // The byte form that checksums are computed over: the same on every machine.
    std::string toStdStringC() const;
    std::string toLocalStdString() const;
    // Empty, with `*ok` false, when the encoding is unknown or cannot hold the text.
    std::string toEncodedStdString(const char* encoding, bool* ok = nullptr) const;
    std::u16string toStdWString() const;
    void debugOutput() const;

private:
    struct adoptS {};
    mzComStringC(mzStringHandle handle, adoptS) : handle_(handle) {}
    std::u16string secondWideForm() const;
    void releaseHandle();

    mzStringHandle handle_ = nullptr;
};

inline mzComStringC& midString(const mzComStringC& source, mzComStringC& out, uint32_t start,
                               uint32_t count = mzComStringC::all) {
    return out = source.mid(start, count);
}
