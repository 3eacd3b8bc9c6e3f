// Script values and lists of them: the arguments and results of every late-bound call. Both are handles of the
// engine's services; without a handle they count as empty.
#pragma once

#include "libs/KoraCore/interfaces/script.h"
#include "libs/KoraCore/loader/values/text.h"

class mzComBaseC;
class mzIDispatchC;
class proxyObjectC;
struct mzIVariantService;
struct mzIVariantArrayService;

mzIVariantService* variantService();
mzIVariantArrayService* variantArrayService();

// Empty, a boolean, an integer, a double, a text, a list or an object. A copy shares the object.
class mzComVariantC {
public:
    mzComVariantC() { init(); }
    // A template, so that no stray pointer turns into a boolean.
    mzComVariantC(std::same_as<bool> auto value) { setBool(value); }
    mzComVariantC(int32_t value) { setInt(value); }
    mzComVariantC(double value) { setDouble(value); }
    mzComVariantC(const mzComStringC& value) { setString(value); }
    mzComVariantC(const char* value) { setString(value); }
    mzComVariantC(const char16_t* value) { setString(value); }
    mzComVariantC(const mzComVariantArrayC& value) { setArray(value); }
    mzComVariantC(mzIUnknown* object) { setObject(object); }
    mzComVariantC(mzComBaseC* object);
    mzComVariantC(proxyObjectC* object) { setObject(object); }
    mzComVariantC(const mzIDispatchC& client);
    mzComVariantC(const mzComPtrC& object) { setObject(object.get()); }
    mzComVariantC(const mzComVariantC& other) { *this = other; }
    mzComVariantC(mzComVariantC&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    ~mzComVariantC() {
        if (handle_) releaseHandle();
    }

    mzComVariantC& operator=(const mzComVariantC& other);
    mzComVariantC& operator=(mzComVariantC&& other) noexcept {
        mzComVariantC taken(std::move(other));
        std::swap(handle_, taken.handle_);
        return *this;
    }

    // Takes over a handle that the service has just issued; null gives an empty value for free.
    static mzComVariantC adopt(mzVariantHandle handle) { return mzComVariantC(handle, adoptS{}); }
    mzVariantHandle handle() const { return handle_; }

    mzResult setBool(bool value);
    mzResult setInt(int32_t value);
    mzResult setDouble(double value);
    mzResult setString(const mzComStringC& value);
    mzResult setArray(const mzComVariantArrayC& value);
    mzResult setObject(mzIUnknown* object);
    mzResult setObject(proxyObjectC* object);
    mzResult setObject(const mzComPtrT<mzIUnknown>& object) { return setObject(object.get()); }
    void clear();

    // A `get` reads the value as it is held, a `to` converts it. One that fails leaves `out` alone.
    mzResult getBool(bool& out) const;
    mzResult getInt(int32_t& out) const;
    mzResult getDouble(double& out) const;
    mzResult getString(mzComStringC& out) const;
    mzResult getArray(mzComVariantArrayC& out) const;
    mzResult getObject(mzComPtrT<mzIUnknown>& out) const;
    mzResult toBool(bool& out) const;
    mzResult toInt(int32_t& out) const;
    mzResult toDouble(double& out) const;
    mzResult toString(mzComStringC& out) const;
    mzResult toArray(mzComVariantArrayC& out) const;
    mzResult toObject(mzComPtrT<mzIUnknown>& out) const;

    // These leave `out` empty when they fail.
    mzResult getDispatch(mzComPtrT<mzIDispatch>& out) const;
    mzResult toDispatch(mzComPtrT<mzIDispatch>& out) const;
    mzResult toUnknown(mzComPtrT<mzIUnknown>& out) const;
    mzResult toSymbol(mzComPtrT<mzScriptSymbolRefI>& out) const;
    mzIDispatchC toIDispatchC() const;
    mzComPtrT<mzScriptSymbolRefI> getSymbol() const;

    bool isEmpty() const;
    bool isInt() const;
    bool isArray() const;
    bool isObject() const;
    bool isDispatch() const;
    bool operator==(const mzComVariantC& other) const;
    mzComStringC typeName() const;
    mzComStringC valueText() const;

    // Each of these follows what the value holds, and gives a copy of the value when there is nothing to follow.
    mzComVariantC defaultValue() const;          // default members, down to a value that is no object
    mzComVariantC resolvedDispatchValue() const; // script variables, down to the last object
    mzComVariantC dereferenced() const;          // one script variable that is a reference
    mzComVariantC dereferencedFully() const;     // script variables of any kind, down to their value
    mzComVariantC innermostSymbol() const;       // the same, but only down to the last variable
    bool holdsReferenceSymbol() const;
    static mzComPtrT<mzScriptSymbolRefI> createSymbol();
    static mzComPtrT<mzScriptSymbolRefI> createSymbol(const mzComVariantC& value);

private:
    struct adoptS {};
    mzComVariantC(mzVariantHandle handle, adoptS) : handle_(handle) {}
    void init();
    void releaseHandle();

    mzVariantHandle handle_ = nullptr;
};

// An element as it was read from its list; assigning to it writes the list. It must not outlive the list.
class mzComVariantArrayItemC : public mzComVariantC {
public:
    mzComVariantArrayItemC(mzArrayHandle array, uint32_t index);
    mzComVariantArrayItemC(const mzComVariantArrayItemC&) = default;

    mzComVariantArrayItemC& operator=(const mzComVariantC& value);
    mzComVariantArrayItemC& operator=(const mzComVariantArrayItemC& other) {
        return *this = static_cast<const mzComVariantC&>(other);
    }

private:
    mzArrayHandle array_;
    uint32_t index_;
};

class mzComVariantArrayC {
public:
    mzComVariantArrayC() { ensureHandle(); }
    mzComVariantArrayC(const mzComVariantArrayC& other) { *this = other; }
    mzComVariantArrayC(mzComVariantArrayC&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    ~mzComVariantArrayC() {
        if (handle_) releaseHandle();
    }

    mzComVariantArrayC& operator=(const mzComVariantArrayC& other);
    mzComVariantArrayC& operator=(mzComVariantArrayC&& other) noexcept {
        mzComVariantArrayC taken(std::move(other));
        std::swap(handle_, taken.handle_);
        return *this;
    }

    // A list of the given values, in their order.
    static mzComVariantArrayC of(const auto&... values) {
        mzComVariantArrayC list;
        (list.append(values), ...);
        return list;
    }
    // Takes over a handle that the service has just issued; null gives an empty list for free.
    static mzComVariantArrayC adopt(mzArrayHandle handle) { return mzComVariantArrayC(handle, adoptS{}); }
    // Has the service issue the handle of an empty list, for `adopt`.
    static mzResult init(mzArrayHandle& handle);
    mzArrayHandle handle() const { return handle_; }

    uint32_t count() const;
    mzComVariantC at(uint32_t index) const;
    mzComVariantC operator[](uint32_t index) const { return at(index); }
    mzComVariantArrayItemC at(uint32_t index) { return {handle_, index}; }
    mzComVariantArrayItemC operator[](uint32_t index) { return at(index); }
    mzComVariantArrayC slice(uint32_t start, uint32_t count) const;

    mzResult append(const mzComVariantC& value);
    mzComVariantArrayC& operator<<(const mzComVariantC& value) {
        append(value);
        return *this;
    }
    mzResult insert(uint32_t index, const mzComVariantC& value);
    void removeAt(uint32_t index);
    void resize(uint32_t count);
    void clear();
    // What it means is the engine's affair.
    mzResult operation10(void* argument);

private:
    struct adoptS {};
    mzComVariantArrayC(mzArrayHandle handle, adoptS) : handle_(handle) {}
    mzArrayHandle ensureHandle();
    void releaseHandle();

    mzArrayHandle handle_ = nullptr;
};

// Strict reads that give the empty text and 0 for a value of another kind.
mzComStringC variantToString(const mzComVariantC& value);
int32_t variantToInt(const mzComVariantC& value);
