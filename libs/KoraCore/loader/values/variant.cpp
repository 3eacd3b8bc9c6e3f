/*
 * Moves script values and lists of them between C++ types and the engine's variant services. The
 * templates in the unnamed namespace carry the rule for a missing handle: a write creates it, a
 * read fails without asking the service, and a test answers no. The typed setters and getters then
 * only name the service operation to use. List elements come out as values of their own, and only
 * an array item remembers its place, so that assigning to it reaches the list.
 */
#include "libs/KoraCore/loader/values/variant.h"

#include "libs/KoraCore/interfaces/variantServices.h"
#include "libs/KoraCore/loader/engine/refCounted.h"
#include "libs/KoraCore/loader/engine/services.h"

mzIVariantService* variantService() { return engineService<mzIVariantService>(); }
mzIVariantArrayService* variantArrayService() { return engineService<mzIVariantArrayService>(); }

namespace {

using service = mzIVariantService;

template<auto Set, auto Create>
mzResult store(mzVariantHandle& handle, const auto& value) {
    // The handle is a reference because Create writes the new one into the caller's member.
    // Constructors that take a value arrive with null and so need one call, not a creation
    // followed by a change.
    return handle ? (variantService()->*Set)(handle, value) : (variantService()->*Create)(value, &handle);
}

template<auto Read>
mzResult read(mzVariantHandle handle, auto&&... args) {
    // Without a handle the arguments stay untouched, so callers keep their defaults. They are
    // passed on as lvalues, which lets the service fill the caller's own text or list.
    return handle ? (variantService()->*Read)(handle, args...) : mzFailed;
}

template<auto Test>
bool holds(mzVariantHandle handle, auto... args) {
    // Stays 0 when there is no handle or the service writes nothing, so a test that fails counts
    // as no.
    uint32_t answer = 0;
    read<Test>(handle, args..., &answer);
    return answer != 0;
}

template<auto Read>
mzComStringC textOf(mzVariantHandle handle) {
    mzComStringC text;
    read<Read>(handle, text);
    return text;
}

template<auto Read, class I>
mzResult readInterface(mzVariantHandle handle, mzComPtrT<I>& out) {
    mzComPtrT<mzIUnknown> object;
    read<Read>(handle, object);
    // The result of the read is not needed: after a failed one the object is still null, and out
    // ends up null too. An object that lacks the wanted interface also ends in mzFailed.
    out.query(object.get());
    return out ? mzOk : mzFailed;
}

mzComVariantC element(mzArrayHandle array, uint32_t index) {
    mzVariantHandle handle = nullptr;
    variantArrayService()->get(array, index, &handle);
    // The returned value owns the handle; if the service issued none, it is an empty value.
    return mzComVariantC::adopt(handle);
}

} // namespace

// A null object is stored as a null pointer and not asked for its interface.
mzComVariantC::mzComVariantC(mzComBaseC* object) { setObject(object ? object->getControllingUnknown() : nullptr); }

mzComVariantC& mzComVariantC::operator=(const mzComVariantC& other) {
    store<&service::assign, &service::duplicate>(handle_, other.handle_);
    return *this;
}

void mzComVariantC::init() { variantService()->create(&handle_); }
void mzComVariantC::releaseHandle() { variantService()->releaseHandle(&handle_); }

mzResult mzComVariantC::setBool(bool value) { return store<&service::setBool, &service::createBool>(handle_, value); }
mzResult mzComVariantC::setInt(int32_t value) { return store<&service::setInt, &service::createInt>(handle_, value); }
mzResult mzComVariantC::setDouble(double value) {
    return store<&service::setDouble, &service::createDouble>(handle_, value);
}
mzResult mzComVariantC::setString(const mzComStringC& value) {
    return store<&service::setString, &service::createString>(handle_, value);
}
mzResult mzComVariantC::setArray(const mzComVariantArrayC& value) {
    return store<&service::setArray, &service::createArray>(handle_, value);
}
mzResult mzComVariantC::setObject(mzIUnknown* object) {
    return store<&service::setObject, &service::createObject>(handle_, object);
}
void mzComVariantC::clear() {
    // Without a handle the value is empty already, so none is created just to be cleared.
    if (handle_) variantService()->clear(handle_);
}

mzResult mzComVariantC::getBool(bool& out) const { return read<&service::getBool>(handle_, &out); }
mzResult mzComVariantC::getInt(int32_t& out) const { return read<&service::getInt>(handle_, &out); }
mzResult mzComVariantC::getDouble(double& out) const { return read<&service::getDouble>(handle_, &out); }
mzResult mzComVariantC::getString(mzComStringC& out) const { return read<&service::getString>(handle_, out); }
mzResult mzComVariantC::getArray(mzComVariantArrayC& out) const { return read<&service::getArray>(handle_, out); }
mzResult mzComVariantC::getObject(mzComPtrT<mzIUnknown>& out) const { return read<&service::getObject>(handle_, out); }
mzResult mzComVariantC::toBool(bool& out) const { return read<&service::toBool>(handle_, &out); }
mzResult mzComVariantC::toInt(int32_t& out) const { return read<&service::toInt>(handle_, &out); }
mzResult mzComVariantC::toDouble(double& out) const { return read<&service::toDouble>(handle_, &out); }
mzResult mzComVariantC::toString(mzComStringC& out) const { return read<&service::toString>(handle_, out); }
mzResult mzComVariantC::toArray(mzComVariantArrayC& out) const { return read<&service::toArray>(handle_, out); }
mzResult mzComVariantC::toObject(mzComPtrT<mzIUnknown>& out) const { return read<&service::toObject>(handle_, out); }

mzResult mzComVariantC::getDispatch(mzComPtrT<mzIDispatch>& out) const {
    return readInterface<&service::getObject>(handle_, out);
}
mzResult mzComVariantC::toDispatch(mzComPtrT<mzIDispatch>& out) const {
    return readInterface<&service::toObject>(handle_, out);
}
mzResult mzComVariantC::toUnknown(mzComPtrT<mzIUnknown>& out) const {
    return readInterface<&service::toObject>(handle_, out);
}
mzResult mzComVariantC::toSymbol(mzComPtrT<mzScriptSymbolRefI>& out) const {
    return readInterface<&service::toObject>(handle_, out);
}

mzComPtrT<mzScriptSymbolRefI> mzComVariantC::getSymbol() const {
    mzComPtrT<mzScriptSymbolRefI> symbol;
    // The result code can be dropped, as a failure leaves the pointer null.
    toSymbol(symbol);
    return symbol;
}

// Without a handle the test answers no, so such a value counts as empty.
bool mzComVariantC::isEmpty() const { return !holds<&service::hasValue>(handle_); }
bool mzComVariantC::isInt() const { return holds<&service::isInt>(handle_); }
bool mzComVariantC::isArray() const { return holds<&service::isArray>(handle_); }

bool mzComVariantC::isObject() const {
    mzComPtrT<mzIUnknown> object;
    // Goes by conversion and not by the stored kind, so a value that the service can convert to an
    // object counts too.
    return toUnknown(object) == mzOk;
}

bool mzComVariantC::isDispatch() const {
    mzComPtrT<mzIDispatch> object;
    return toDispatch(object) == mzOk;
}

bool mzComVariantC::operator==(const mzComVariantC& other) const {
    return holds<&service::equals>(handle_, other.handle_, uint8_t{0});
}

mzComStringC mzComVariantC::typeName() const { return textOf<&service::typeName>(handle_); }
mzComStringC mzComVariantC::valueText() const { return textOf<&service::valueText>(handle_); }

// The handle of the list is borrowed: the item neither duplicates nor releases it.
mzComVariantArrayItemC::mzComVariantArrayItemC(mzArrayHandle array, uint32_t index)
    : mzComVariantC(element(array, index)), array_(array), index_(index) {}

mzComVariantArrayItemC& mzComVariantArrayItemC::operator=(const mzComVariantC& value) {
    if (value.handle()) variantArrayService()->set(array_, index_, value.handle());
    // Reads the element back, so that the item shows what the list now holds. The base operator is
    // named in full, because a plain assignment would call this operator again without end.
    mzComVariantC::operator=(element(array_, index_));
    return *this;
}

// A list with a handle keeps it and takes the new content; one without gets a duplicate. When
// neither has one, a new empty list is created, so duplicate is never asked to copy null.
mzComVariantArrayC& mzComVariantArrayC::operator=(const mzComVariantArrayC& other) {
    if (handle_)
        variantArrayService()->assign(handle_, other.handle_);
    else if (other.handle_)
        variantArrayService()->duplicate(other.handle_, &handle_);
    else
        ensureHandle();
    return *this;
}

mzResult mzComVariantArrayC::init(mzArrayHandle& handle) { return variantArrayService()->create(&handle); }

// A moved-from list, or one adopted from null, gets its handle here at its first change.
mzArrayHandle mzComVariantArrayC::ensureHandle() {
    if (!handle_) init(handle_);
    return handle_;
}

void mzComVariantArrayC::releaseHandle() { variantArrayService()->releaseHandle(&handle_); }

uint32_t mzComVariantArrayC::count() const {
    uint32_t count = 0;
    // Without a handle the count is 0, so a loop over the elements does nothing.
    if (handle_) variantArrayService()->count(handle_, &count);
    return count;
}

// On a const list the element is a detached value; the overload for other lists gives an item that
// writes back.
mzComVariantC mzComVariantArrayC::at(uint32_t index) const { return element(handle_, index); }

mzComVariantArrayC mzComVariantArrayC::slice(uint32_t start, uint32_t count) const {
    mzArrayHandle handle = nullptr;
    variantArrayService()->slice(handle_, start, count, &handle);
    return adopt(handle);
}

mzResult mzComVariantArrayC::append(const mzComVariantC& value) {
    return variantArrayService()->append(ensureHandle(), value);
}

mzResult mzComVariantArrayC::insert(uint32_t index, const mzComVariantC& value) {
    return variantArrayService()->insert(ensureHandle(), index, value);
}

void mzComVariantArrayC::removeAt(uint32_t index) { variantArrayService()->removeAt(ensureHandle(), index); }
void mzComVariantArrayC::resize(uint32_t count) { variantArrayService()->resize(ensureHandle(), count); }

void mzComVariantArrayC::clear() {
    if (handle_) variantArrayService()->clear(handle_);
}

mzResult mzComVariantArrayC::operation10(void* argument) {
    return variantArrayService()->operation10(ensureHandle(), argument);
}

mzComStringC variantToString(const mzComVariantC& value) {
    mzComStringC text;
    // A failed read leaves the text empty. The integer 5 gives "" and not "5", because getString
    // does not convert as toString does.
    value.getString(text);
    return text;
}

int32_t variantToInt(const mzComVariantC& value) {
    int32_t number = 0;
    // In the same way the text "12" gives 0, although toInt might convert it.
    value.getInt(number);
    return number;
}
