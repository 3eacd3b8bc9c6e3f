#include "libs/KoraCore/loader/calls/dispatch.h"

#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/singleton.h"
#include "libs/KoraCadSystem/threadLocal.h"
#include "libs/KoraCore/loader/calls/exception.h"
#include "libs/KoraCore/loader/engine/engine.h"
#include "libs/KoraCore/loader/engine/serverState.h"
#include "libs/KoraCore/loader/values/log.h"

namespace {

// A thread's last exception. A server stop empties these and frees none, since their threads may be in a call.
class lastExceptionC {
public:
    lastExceptionC() {
        const mzMutexLockGuardC guard(lock_);
        next_ = std::exchange(first_, this);
    }
    lastExceptionC(const lastExceptionC&) = delete;
    ~lastExceptionC() {
        const mzMutexLockGuardC guard(lock_);
        lastExceptionC** link = &first_;
        while (*link != this) link = &(*link)->next_;
        *link = next_;
    }

    // Writing is atomic and needs no lock.
    mzComPtrT<mzIException>& slot() { return error_; }
    mzComPtrT<mzIException> read() const {
        const mzMutexLockGuardC guard(lock_);
        return error_;
    }

    static void emptyAll() {
        std::vector<mzComPtrC> released; // after the lock: an error's end may make calls
        const mzMutexLockGuardC guard(lock_);
        for (lastExceptionC* each = first_; each; each = each->next_) released.push_back(each->error_.take());
    }

private:
    static inline constinit mzRecursiveMutexC lock_;
    static inline constinit lastExceptionC* first_ = nullptr;

    lastExceptionC* next_ = nullptr;
    mzComPtrT<mzIException> error_;
};

struct lastExceptionsS : mzThreadLocalStorageMgrT<lastExceptionC>, singletonT<lastExceptionsS, 0> {
    static constexpr const char* typeName = "class mzThreadLocalStorageMgrT<class mzComPtrT<struct mzIException> >";
};

// An error object may belong to any module, so none is kept once the server has stopped.
class clearLastErrorC : public mzComServerStateEventC {
public:
    clearLastErrorC() : mzComServerStateEventC(0) {}

    mzResult serverDone() override {
        lastExceptionC::emptyAll();
        return mzOk;
    }
} clearLastError;

// The call has a reference of its own: whoever holds the object may let go meanwhile, as all do when the server stops.
mzResult invokeHolding(mzComPtrT<mzIDispatch> target, const mzComStringC& name, uint32_t flags,
                       const mzComVariantArrayC& args, mzComVariantC& result, mzComPtrT<mzIException>& error) {
    return target->invokeByName(name, flags, args, result, error);
}

} // namespace

mzComPtrT<mzIException>& lastExceptionSlot() { return lastExceptionsS::instance()->value().slot(); }
mzComPtrT<mzIException> getLastException() { return lastExceptionsS::instance()->value().read(); }
void setLastException(const mzComPtrT<mzIException>& error) { lastExceptionSlot() = error; }
bool lastExceptionText(mzComStringC& out) { return exceptionText(getLastException(), out, "\n"); }

mzResult createDispatchInstance(const char* className, mzComPtrT<mzIDispatch>& out) {
    out.reset();
    return createInstance(className, mzIDispatch::iid, out);
}

mzResult getRunningObject(const char* name, uint32_t flags, mzComPtrT<mzIDispatch>& out, uint32_t extra) {
    out.reset();
    return lookupRunningObject(name, mzIDispatch::iid, flags, out, extra);
}

mzResult invokeDispatchByName(mzIDispatch* target, const mzComStringC& name, uint32_t flags,
                              const mzComVariantArrayC& args, mzComVariantC& result) {
    if (!target) {
        setLastException(makeException("Invoke", "Call on NULL object"));
        return mzFailed;
    }
    // Not the thread's slot itself: the callee may make calls of its own.
    mzComPtrT<mzIException> error;
    lastExceptionSlot().reset();
    const mzResult status = invokeHolding(target, name, flags, args, result, error);
    setLastException(error);
    return status;
}

mzResult reportReturnTypeConversionError(const mzComStringC& name, mzComPtrT<mzIException>* errorSlot) {
    (errorSlot ? *errorSlot : lastExceptionSlot()) =
        makeException("Typeconversion", "Error convert return value in method '" + name + "'");
    return mzOk;
}

bool mzIDispatchC::checkObject() const {
    setLastException(object_ ? nullptr : makeException("Dispatch Call", "Empty Object"));
    return bool(object_);
}

mzResult mzIDispatchC::send(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                            mzComVariantC& result) const {
    return checkObject() ? invokeDispatchByName(object_.get(), name, flags, args, result) : mzFailed;
}

mzComVariantC mzIDispatchC::sendLogged(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                                       bool* ok) const {
    if (ok) *ok = false;
    if (!checkObject()) return {};
    if (mzComVariantC result; invokeDispatchByName(object_.get(), name, flags, args, result) == mzOk) {
        if (ok) *ok = true;
        return result;
    }
    KORA_LOG(logTrace, (flags == callPropertyGet ? "error:" + name + "::getProperty ->" : "mzIDispatchC::invoke ->") +
                           exceptionChainText(getLastException(), "\n"));
    return {};
}

mzComVariantC mzIDispatchC::_invoke(const mzComStringC& name, const mzComVariantArrayC& args, bool* ok) const {
    return sendLogged(name, callMethod, args, ok);
}

mzComVariantC mzIDispatchC::_invokeAsync(const mzComStringC& name, const mzComVariantArrayC& args) const {
    return sendLogged(name, callMethod | callAsync, args);
}

mzComVariantC mzIDispatchC::getProperty(const mzComStringC& name) const {
    return sendLogged(name, callPropertyGet, {});
}

mzIDispatchC mzIDispatchC::getPropertyObject(const mzComStringC& name) const {
    return getProperty(name).toIDispatchC();
}

mzResult mzIDispatchC::invokeByNameCode(const mzComStringC& name, const mzComVariantArrayC& args,
                                        mzComVariantC& result) const {
    return send(name, callMethod, args, result);
}

mzResult mzIDispatchC::getProperty(const mzComStringC& name, mzComVariantC& result) const {
    return send(name, callPropertyGet, {}, result);
}

mzResult mzIDispatchC::setProperty(const mzComStringC& name, const mzComVariantC& value) const {
    return setProperty(name, mzComVariantArrayC::of(value));
}

mzResult mzIDispatchC::setProperty(const mzComStringC& name, const mzComVariantArrayC& args) const {
    mzComVariantC dropped;
    return send(name, callPropertySet, args, dropped);
}

mzResult mzIDispatchC::invoke(const mzComStringC& name, const mzComVariantArrayC& args, mzComVariantC& result,
                              mzComPtrT<mzIException>& error) const {
    if (!checkObject()) return mzFailed;
    error.reset();
    return invokeHolding(object_, name, callMethod, args, result, error);
}

mzResult mzIDispatchC::call(const mzComStringC& name, const mzComVariantArrayC& args,
                            mzComPtrT<mzIException>& error) const {
    mzComVariantC dropped;
    return invoke(name, args, dropped, error);
}

mzComVariantC mzIDispatchC::defaultValue() const {
    mzComVariantC value;
    mzComPtrT<mzIException> dropped;
    if (object_ && invokeHolding(object_, {}, callMethod, {}, value, dropped) != mzOk) value.clear();
    return value;
}

bool isDispatchObject(const mzIDispatchC& client) {
    return queryAs<mzIUnknown>(client.object().get()) && queryAs<mzIDispatch>(client.object().get());
}

mzComVariantC::mzComVariantC(const mzIDispatchC& client) : mzComVariantC(client.object()) {}

mzIDispatchC mzComVariantC::toIDispatchC() const {
    mzComPtrT<mzIDispatch> object;
    getDispatch(object);
    return object;
}
