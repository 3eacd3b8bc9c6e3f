// The engine's string service, which holds the text of every mzComStringC, and the receivers it hands text to.
// A length of -1 reads up to the terminating NUL; a count with all bits set takes the rest.
#pragma once

#include "libs/KoraCore/interfaces/handles.h"
#include "libs/KoraCore/interfaces/unknown.h"

class mzComCharC;

// A text may arrive in any number of pieces.
struct mzIByteReceiver : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIByteReceiver");

    virtual mzResult receive(const char* data, uint32_t count) = 0;
};

struct mzIWCharReceiver : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIWCharReceiver");

    virtual mzResult receive(const char16_t* data, uint32_t count) = 0;
};

struct mzIStringService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzIStringService");
    static constexpr const char* getter = "getStringService";

    virtual mzResult create(mzStringHandle* out) = 0;
    virtual mzResult duplicate(mzStringHandle text, mzStringHandle* out) = 0;
    virtual mzResult assign(mzStringHandle text, mzStringHandle source) = 0;
    virtual mzResult releaseHandle(mzStringHandle* text) = 0;
    virtual mzResult unused5() { return mzFailed; }
    virtual mzResult fromWide(const char16_t* chars, int32_t length, mzStringHandle* out) = 0;
    virtual mzResult fromEncoded(const char* encoding, const char* bytes, int32_t length, mzStringHandle* out) = 0;
    virtual mzResult unused8() { return mzFailed; }
    virtual mzResult from8bit(const char* bytes, int32_t length, mzStringHandle* out) = 0;
    virtual mzResult fromChars(const mzComCharC* chars, uint32_t count, mzStringHandle* out) = 0;
    virtual mzResult toLocal(mzStringHandle text, mzIByteReceiver* receiver) = 0;
    virtual mzResult toWide(mzStringHandle text, mzIWCharReceiver* receiver) = 0;
    virtual mzResult toEncoded(mzStringHandle text, const char* encoding, mzIByteReceiver* receiver) = 0;
    virtual mzResult toBytesC(mzStringHandle text, mzIByteReceiver* receiver) = 0;
    virtual mzResult toBytesD(mzStringHandle text, mzIByteReceiver* receiver) = 0;
    virtual mzResult toWide2(mzStringHandle text, mzIWCharReceiver* receiver) = 0;
    virtual mzResult append(mzStringHandle text, mzStringHandle other) = 0;
    virtual mzResult unused18() { return mzFailed; }
    virtual mzResult mid(mzStringHandle text, uint32_t start, uint32_t count, mzStringHandle* out) = 0;
    virtual mzResult left(mzStringHandle text, uint32_t count, mzStringHandle* out) = 0;
    virtual mzResult right(mzStringHandle text, uint32_t count, mzStringHandle* out) = 0;
    virtual mzResult length(mzStringHandle text, uint32_t* out) = 0;
    virtual mzResult unused23() { return mzFailed; }
    virtual mzResult unused24() { return mzFailed; }
    virtual mzResult unused25() { return mzFailed; }
    virtual mzResult unused26() { return mzFailed; }
    virtual mzResult argInt(mzStringHandle text, int32_t value, int32_t width, int32_t base, char16_t fill,
                            mzStringHandle* out) = 0;
    virtual mzResult replace(mzStringHandle text, mzStringHandle before, mzStringHandle after, int32_t caseFlag) = 0;
    virtual mzResult replaceRange(mzStringHandle text, uint32_t position, uint32_t count, mzStringHandle after) = 0;
    virtual mzResult clear(mzStringHandle text) = 0;
    virtual mzResult compare(mzStringHandle text, mzStringHandle other, int32_t caseFlag, int32_t* out) = 0;
    virtual mzResult unused32() { return mzFailed; }
    virtual mzResult unused33() { return mzFailed; }
    virtual mzResult unused34() { return mzFailed; }
    virtual mzResult numDouble(double value, char format, int32_t precision, mzStringHandle* out) = 0;
    virtual mzResult numInt(int32_t value, int32_t base, mzStringHandle* out) = 0;
    virtual mzResult unused37() { return mzFailed; }
    virtual mzResult unused38() { return mzFailed; }
    virtual mzResult find(mzStringHandle text, mzStringHandle other, uint32_t start, int32_t caseFlag,
                          int32_t* out) = 0;
    virtual mzResult findLast(mzStringHandle text, mzStringHandle other, uint32_t start, int32_t caseFlag,
                              int32_t* out) = 0;
    virtual mzResult unused41() { return mzFailed; }
    virtual mzResult remove(mzStringHandle text, uint32_t position, uint32_t count) = 0;
    virtual mzResult unused43() { return mzFailed; }
    virtual mzResult unused44() { return mzFailed; }
    virtual mzResult toDouble(mzStringHandle text, double* out, bool* ok) = 0;
    virtual mzResult toInt(mzStringHandle text, int32_t* out, bool* ok) = 0;
    virtual mzResult toLong(mzStringHandle text, int32_t* out, bool* ok) = 0;
    virtual mzResult unused48() { return mzFailed; }
    virtual mzResult unused49() { return mzFailed; }
    virtual mzResult upperChar(mzComCharC* character) = 0;
    virtual mzResult upperInPlace(mzStringHandle text) = 0;
    virtual mzResult lowerChar(mzComCharC* character) = 0;
    virtual mzResult lowerInPlace(mzStringHandle text) = 0;
    virtual mzResult upperCopy(mzStringHandle text, mzStringHandle* out) = 0;
    virtual mzResult lowerCopy(mzStringHandle text, mzStringHandle* out) = 0;
    virtual mzResult charAt(mzStringHandle text, uint32_t index, char16_t* out) = 0;
    virtual mzResult setCharAt(mzStringHandle text, uint32_t index, char16_t character) = 0;
    virtual mzResult isLetter(char16_t character, uint32_t* out) = 0;
    virtual mzResult isDigit(char16_t character, uint32_t* out) = 0;
    virtual mzResult isSpace(char16_t character, uint32_t* out) = 0;
    virtual mzResult isUpper(char16_t character, uint32_t* out) = 0;
    virtual mzResult isLower(char16_t character, uint32_t* out) = 0;
    virtual mzResult isPunctuation(char16_t character, uint32_t* out) = 0;
    virtual mzResult isPrintable(char16_t character, uint32_t* out) = 0;
    virtual mzResult unused65() { return mzFailed; }
    virtual mzResult unused66() { return mzFailed; }
    virtual mzResult unused67() { return mzFailed; }
    virtual mzResult translate(mzStringHandle text, mzStringHandle context, mzStringHandle* out) = 0;
    virtual mzResult unused69() { return mzFailed; }
    virtual mzResult unused70() { return mzFailed; }
    virtual mzResult unused71() { return mzFailed; }
    virtual mzResult unused72() { return mzFailed; }
    virtual mzResult unused73() { return mzFailed; }
    virtual mzResult unused74() { return mzFailed; }
    virtual mzResult unused75() { return mzFailed; }
    virtual mzResult unused76() { return mzFailed; }
    virtual mzResult unused77() { return mzFailed; }
    virtual mzResult unused78() { return mzFailed; }
    virtual mzResult unused79() { return mzFailed; }
    virtual mzResult unused80() { return mzFailed; }
};
