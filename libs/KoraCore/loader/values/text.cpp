/*
 * Turns operations on characters and texts into calls of the engine's string service, where the
 * characters of a text stay. Queries pass the handle as it is, even when it is null, while changes
 * in place go through ensureHandle first, because the service needs something to change.
 * Operations that yield a new text wrap the issued handle with adopt, which makes the new object
 * its owner. Conversions to standard strings run the other way: the service calls back into a
 * receiver object that collects the characters.
 */
#include "libs/KoraCore/loader/values/text.h"

#include "libs/KoraCore/interfaces/stringService.h"
#include "libs/KoraCore/loader/engine/refCounted.h"
#include "libs/KoraCore/loader/engine/serviceCalls.h"
#include "libs/platform/platform.h"

mzIStringService* stringService() { return engineService<mzIStringService>(); }

namespace {

using service = mzIStringService;

template<class Interface, class Char>
struct receiverT : mzComObjectT<Interface> {
    // Appends, so that a text delivered in several pieces is joined in the order of the calls. The
    // count alone sets the length, so a NUL inside the data is kept.
    mzResult receive(const Char* data, uint32_t count) override {
        text.append(data, count);
        return mzOk;
    }

    std::basic_string<Char> text;
};

using mzIByteReceiverImpl = receiverT<mzIByteReceiver, char>;
using mzIWCharReceiverImpl = receiverT<mzIWCharReceiver, char16_t>;

// What an operation delivers to the receiver that is its last argument.
template<class Receiver>
auto received(bool* ok, auto operation, auto... args) {
    auto* receiver = new Receiver;
    // Holds the receiver until the function returns, past any reference that the service takes and
    // drops during the call.
    const mzComPtrC reference(static_cast<mzComBaseC*>(receiver));
    const bool delivered = receiver && (stringService()->*operation)(args..., receiver) == mzOk;
    if (ok) *ok = delivered;
    // The return value is built before the reference above is dropped, so the text can still be
    // moved out. After a failure, pieces that already arrived are discarded and the caller gets an
    // empty string.
    return delivered ? std::move(receiver->text) : decltype(receiver->text)();
}

// The returned text owns the issued handle and releases it. Copying the handle's text instead of
// adopting it would leave the handle without an owner.
mzComStringC issued(auto operation, auto... args) {
    return mzComStringC::adopt(askService<mzStringHandle>(operation, args...));
}

template<class T>
T parsed(auto operation, mzStringHandle text, bool* ok) {
    // Starts at zero, so the answer is 0 when the service writes nothing. The result code is
    // dropped: success is told only through ok, which may be null.
    T value{};
    (stringService()->*operation)(text, &value, ok);
    return value;
}

} // namespace

bool mzComCharC::isLetter() const { return askService<uint32_t>(&service::isLetter, code_); }
bool mzComCharC::isDigit() const { return askService<uint32_t>(&service::isDigit, code_); }
bool mzComCharC::isSpace() const { return askService<uint32_t>(&service::isSpace, code_); }
bool mzComCharC::isUpper() const { return askService<uint32_t>(&service::isUpper, code_); }
bool mzComCharC::isLower() const { return askService<uint32_t>(&service::isLower, code_); }
bool mzComCharC::isPunctuation() const { return askService<uint32_t>(&service::isPunctuation, code_); }
bool mzComCharC::isPrintable() const { return askService<uint32_t>(&service::isPrintable, code_); }
mzComCharC mzComCharC::transformed() const { return askServiceFrom(*this, &service::upperChar); }
mzComCharC mzComCharC::folded() const { return askServiceFrom(*this, &service::lowerChar); }

// The read uses the parameters, because value_ is initialised before text_ and index_.
mzComCharRefC::mzComCharRefC(mzStringHandle text, uint32_t index)
    : value_(askService<char16_t>(&service::charAt, text, index)), text_(text), index_(index) {}

mzComCharRefC& mzComCharRefC::operator=(mzComCharC character) {
    // The cached character has to change together with the text: later reads and += work from it
    // and do not ask the service again.
    value_ = character;
    stringService()->setCharAt(text_, index_, char16_t(value_.code()));
    return *this;
}

mzComStringC::mzComStringC(const char* text, int32_t length) { stringService()->from8bit(text, length, &handle_); }
mzComStringC::mzComStringC(const char16_t* text, int32_t length) { stringService()->fromWide(text, length, &handle_); }
mzComStringC::mzComStringC(const mzComCharC* characters, uint32_t count) {
    stringService()->fromChars(characters, count, &handle_);
}

// An existing handle is kept and takes the new content, so character references made from it still
// refer to this text. The copy constructor arrives without a handle and takes the second branch.
mzComStringC& mzComStringC::operator=(const mzComStringC& other) {
    if (handle_)
        stringService()->assign(handle_, other.handle_);
    else
        stringService()->duplicate(other.handle_, &handle_);
    return *this;
}

// A static, moved-from or null-adopted text gets its handle here, at its first change.
mzStringHandle mzComStringC::ensureHandle() {
    if (!handle_) stringService()->create(&handle_);
    return handle_;
}

void mzComStringC::releaseHandle() { stringService()->releaseHandle(&handle_); }

mzComStringC mzComStringC::fromEncoding(const char* encoding, const char* bytes, int32_t length, bool* ok) {
    mzStringHandle handle = nullptr;
    const mzResult result = stringService()->fromEncoded(encoding, bytes, length, &handle);
    if (ok) *ok = result == mzOk;
    // Adopted whatever the result was, so that a handle issued despite an error is still released.
    return adopt(handle);
}

mzComStringC mzComStringC::number(int32_t value, int32_t base) { return issued(&service::numInt, value, base); }

mzComStringC mzComStringC::number(double value, char format, int32_t precision) {
    return issued(&service::numDouble, value, format, precision);
}

mzComStringC mzComStringC::translate(const mzComStringC& text, const mzComStringC& context) {
    return issued(&service::translate, text.handle_, context.handle_);
}

uint32_t mzComStringC::length() const { return askService<uint32_t>(&service::length, handle_); }
mzComCharC mzComStringC::charAt(uint32_t index) const { return askService<char16_t>(&service::charAt, handle_, index); }
mzComStringC mzComStringC::mid(uint32_t start, uint32_t count) const {
    return issued(&service::mid, handle_, start, count);
}
mzComStringC mzComStringC::left(uint32_t count) const { return issued(&service::left, handle_, count); }
mzComStringC mzComStringC::right(uint32_t count) const { return issued(&service::right, handle_, count); }
mzComStringC mzComStringC::transformed() const { return issued(&service::upperCopy, handle_); }
mzComStringC mzComStringC::folded() const { return issued(&service::lowerCopy, handle_); }

mzComStringC mzComStringC::arg(int32_t value, int32_t width, int32_t base, mzComCharC fill) const {
    return issued(&service::argInt, handle_, value, width, base, char16_t(fill.code()));
}

int32_t mzComStringC::compare(const mzComStringC& other, caseFlagE caseFlag) const {
    return askService<int32_t>(&service::compare, handle_, other.handle_, caseFlag);
}

// The answer for no match is -1, since 0 is a real position: a match at the very start.
int32_t mzComStringC::find(const mzComStringC& other, uint32_t start, caseFlagE caseFlag) const {
    return askServiceFrom(-1, &service::find, handle_, other.handle_, start, caseFlag);
}

int32_t mzComStringC::findLast(const mzComStringC& other, uint32_t start) const {
    return askServiceFrom(-1, &service::findLast, handle_, other.handle_, start, exactCase);
}

// Only a match at 0 counts: "b" is found in "abc" at 1, so the answer is no.
bool mzComStringC::startsWith(const mzComStringC& other, caseFlagE caseFlag) const {
    return find(other, 0, caseFlag) == 0;
}

bool mzComStringC::endsWith(const mzComStringC& other, caseFlagE caseFlag) const {
    // The unsigned difference wraps when the other text is longer, and the cast makes it negative:
    // lengths 3 and 5 give -2, and no search is made. Lengths 5 and 2 start the search at 3, the
    // only place where a match still fits.
    const auto start = int32_t(length() - other.length());
    return start >= 0 && find(other, uint32_t(start), caseFlag) == start;
}

bool mzComStringC::contains(const mzComStringC& other, caseFlagE caseFlag) const {
    return find(other, 0, caseFlag) >= 0;
}

mzComStringC& mzComStringC::append(const mzComStringC& other) {
    stringService()->append(ensureHandle(), other.handle_);
    return *this;
}

mzComStringC& mzComStringC::replace(const mzComStringC& before, const mzComStringC& after, caseFlagE caseFlag) {
    stringService()->replace(ensureHandle(), before.handle_, after.handle_, caseFlag);
    return *this;
}

mzComStringC& mzComStringC::replace(uint32_t position, uint32_t count, const mzComStringC& after) {
    stringService()->replaceRange(ensureHandle(), position, count, after.handle_);
    return *this;
}

mzComStringC& mzComStringC::remove(uint32_t position, uint32_t count) {
    stringService()->remove(ensureHandle(), position, count);
    return *this;
}

void mzComStringC::clear() { stringService()->clear(ensureHandle()); }
void mzComStringC::foldInPlace() { stringService()->lowerInPlace(ensureHandle()); }

// With the separator "," the text "a,b,c" gives "a" and keeps "b,c". A loop over the tokens has to
// stop at the empty text itself, since taking from that gives another empty token.
mzComStringC mzComStringC::takeToken(const mzComStringC& separator) {
    const int32_t position = find(separator);
    if (position < 0) return std::exchange(*this, {});
    // Copied out first, because the next statement overwrites the text. In "a,b,c" the rest starts
    // at 1 + 1 = 2.
    mzComStringC token = left(uint32_t(position));
    *this = mid(uint32_t(position) + separator.length());
    return token;
}

int32_t mzComStringC::toInt(bool* ok) const { return parsed<int32_t>(&service::toInt, handle_, ok); }
int32_t mzComStringC::toLong(bool* ok) const { return parsed<int32_t>(&service::toLong, handle_, ok); }
double mzComStringC::toDouble(bool* ok) const { return parsed<double>(&service::toDouble, handle_, ok); }

// No flag is passed on, so a failed conversion looks like an empty text; toEncodedStdString can
// tell the two apart.
std::string mzComStringC::toStdString() const {
    return received<mzIByteReceiverImpl>(nullptr, &service::toBytesD, handle_);
}

std::string mzComStringC::toStdStringC() const {
    return received<mzIByteReceiverImpl>(nullptr, &service::toBytesC, handle_);
}

std::string mzComStringC::toLocalStdString() const {
    return received<mzIByteReceiverImpl>(nullptr, &service::toLocal, handle_);
}

std::string mzComStringC::toEncodedStdString(const char* encoding, bool* ok) const {
    return received<mzIByteReceiverImpl>(ok, &service::toEncoded, handle_, encoding);
}

std::u16string mzComStringC::toStdWString() const {
    return received<mzIWCharReceiverImpl>(nullptr, &service::toWide, handle_);
}

std::u16string mzComStringC::secondWideForm() const {
    return received<mzIWCharReceiverImpl>(nullptr, &service::toWide2, handle_);
}

// The byte string is a temporary that lives until the call returns, so the pointer is good only
// during the call.
void mzComStringC::debugOutput() const { platform::debugOutput(toStdString().c_str()); }
