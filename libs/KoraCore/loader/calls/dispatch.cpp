#include "libs/KoraCore/loader/calls/dispatch.h"

#include "libs/KoraCadSystem/singleton.h"
#include "libs/KoraCadSystem/threadLocal.h"
#include "libs/KoraCore/loader/calls/exception.h"
#include "libs/KoraCore/loader/engine/engine.h"
#include "libs/KoraCore/loader/engine/serverState.h"
#include "libs/KoraCore/loader/values/log.h"

namespace {

struct lastExceptionsS : mzThreadLocalStorageMgrT<mzComPtrT<mzIException>>, singletonT<lastExceptionsS, 0> {
    static constexpr const char* typeName = "class mzThreadLocalStorageMgrT<class mzComPtrT<struct mzIException> >";
};

// An error object may belong to any module, so none is kept once the server has stopped.
class clearLastErrorC : public mzComServerStateEventC {
public:
    clearLastErrorC() : mzComServerStateEventC(0) {}

    mzResult serverDone() override {
        lastExceptionsS::instance()->clear();
        return mzOk;
    }
} clearLastError;

} // namespace

mzComPtrT<mzIException>& lastExceptionSlot() { return lastExceptionsS::instance()->value(); }
mzComPtrT<mzIException> getLastException() { return lastExceptionSlot(); }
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
    // Not the thread's slot itself: the callee may make calls of its own, or stop the server, which frees the slot.
    mzComPtrT<mzIException> error;
    lastExceptionSlot().reset();
    const mzResult status = target->invokeByName(name, flags, args, result, error);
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

mzComVariantC mzIDispatchC::sendLogged(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args) const {
    mzComVariantC result;
    if (send(name, flags, args, result) == mzOk || !object_) return result;
    KORA_LOG(logTrace, (flags == callPropertyGet ? "error:" + name + "::getProperty ->" : "mzIDispatchC::invoke ->") +
                           exceptionChainText(getLastException(), "\n"));
    return {};
}

mzComVariantC mzIDispatchC::_invoke(const mzComStringC& name, const mzComVariantArrayC& args) const {
    return sendLogged(name, callMethod, args);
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
    return object_->invokeByName(name, callMethod, args, result, error);
}

mzResult mzIDispatchC::call(const mzComStringC& name, const mzComVariantArrayC& args,
                            mzComPtrT<mzIException>& error) const {
    mzComVariantC dropped;
    return invoke(name, args, dropped, error);
}

mzComVariantC mzIDispatchC::defaultValue() const {
    mzComVariantC value;
    mzComPtrT<mzIException> dropped;
    if (object_ && object_->invokeByName({}, callMethod, {}, value, dropped) != mzOk) value.clear();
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
