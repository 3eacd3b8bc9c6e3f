// Late-bound calls on objects of the engine, the host and scripts. None of them throws: a failure is a status or an
// empty value, and its error object is the calling thread's last exception until that thread's next call.
#pragma once

#include "libs/KoraCore/loader/values/variant.h"

// For writing only: a server stop on another thread may empty it at any time.
mzComPtrT<mzIException>& lastExceptionSlot();
mzComPtrT<mzIException> getLastException();
void setLastException(const mzComPtrT<mzIException>& error);
// True when there is a text.
bool lastExceptionText(mzComStringC& out);

mzResult createDispatchInstance(const char* className, mzComPtrT<mzIDispatch>& out);
mzResult getRunningObject(const char* name, uint32_t flags, mzComPtrT<mzIDispatch>& out, uint32_t extra = 0);

mzResult invokeDispatchByName(mzIDispatch* target, const mzComStringC& name, uint32_t flags,
                              const mzComVariantArrayC& args, mzComVariantC& result);
// Into `errorSlot`, or else as the thread's last exception.
mzResult reportReturnTypeConversionError(const mzComStringC& name, mzComPtrT<mzIException>* errorSlot = nullptr);

// The client of one object, or of none. A call keeps the object alive, also when the client lets go meanwhile.
class mzIDispatchC {
public:
    mzIDispatchC() = default;
    template<class I>
    mzIDispatchC(const mzComPtrT<I>& object) : object_(object) {}
    mzIDispatchC(proxyObjectC* object);
    // A new object of that class.
    explicit mzIDispatchC(const char* className) { createDispatchInstance(className, object_); }
    // The running object of that name.
    mzIDispatchC(const char* name, uint32_t flags) { getRunningObject(name, flags, object_); }

    const mzComPtrT<mzIDispatch>& object() const { return object_; }
    explicit operator bool() const { return bool(object_); }
    // False, with "Empty Object" as the last exception, when there is no object.
    bool checkObject() const;

    // These log a failure and answer it with the empty value.
    mzComVariantC _invoke(const mzComStringC& name, const mzComVariantArrayC& args = {}, bool* ok = nullptr) const;
    mzComVariantC invoke(const mzComStringC& name, const mzComVariantArrayC& args = {}) const {
        return _invoke(name, args);
    }
    mzComVariantC _invokeAsync(const mzComStringC& name, const mzComVariantArrayC& args = {}) const;
    mzComVariantC getProperty(const mzComStringC& name) const;
    mzComVariantC getDefaultProperty() const { return getProperty({}); }
    mzIDispatchC getPropertyObject(const mzComStringC& name) const;

    mzResult invokeByNameCode(const mzComStringC& name, const mzComVariantArrayC& args, mzComVariantC& result) const;
    mzResult getProperty(const mzComStringC& name, mzComVariantC& result) const;
    mzResult getDefaultProperty(mzComVariantC& result) const { return getProperty({}, result); }
    mzResult setProperty(const mzComStringC& name, const mzComVariantC& value) const;
    mzResult setProperty(const mzComStringC& name, const mzComVariantArrayC& args) const;
    mzResult setDefaultProperty(const mzComVariantC& value) const { return setProperty({}, value); }

    // The callee's error goes to `error` instead of to the thread.
    mzResult invoke(const mzComStringC& name, const mzComVariantArrayC& args, mzComVariantC& result,
                    mzComPtrT<mzIException>& error) const;
    mzResult call(const mzComStringC& name, const mzComVariantArrayC& args, mzComPtrT<mzIException>& error) const;
    // Calls the default member and leaves the last exception alone.
    mzComVariantC defaultValue() const;

private:
    mzResult send(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                  mzComVariantC& result) const;
    mzComVariantC sendLogged(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                             bool* ok = nullptr) const;

    mzComPtrT<mzIDispatch> object_;
};

// True when the client's object answers both mzIUnknown and mzIDispatch.
bool isDispatchObject(const mzIDispatchC& client);
