// Late-bound calls with typed arguments and results, so that talking to a host component takes one line a call.
#pragma once

#include "libs/KoraCore/loader/calls/dispatch.h"

inline mzResult convertResult(const mzComVariantC& value, int32_t& out) { return value.toInt(out); }
inline mzResult convertResult(const mzComVariantC& value, mzComStringC& out) { return value.toString(out); }
inline mzResult convertResult(const mzComVariantC& value, mzComPtrT<mzIDispatch>& out) {
    return value.getDispatch(out);
}
inline mzResult convertResult(const mzComVariantC& value, mzIDispatchC& out) {
    out = value.toIDispatchC();
    return out ? mzOk : mzFailed;
}
inline mzResult convertResult(const mzComVariantC& value, mzComVariantC& out) {
    out = value;
    return mzOk;
}

// A result that cannot be read as R fails the call with the error "Typeconversion".
template<class R>
mzResult callByNameT(const mzIDispatchC& target, const mzComStringC& name, uint32_t flags, R& result,
                     const auto&... args) {
    mzComVariantC value;
    mzResult status = invokeDispatchByName(target.object().get(), name, flags, mzComVariantArrayC::of(args...), value);
    if (status != mzOk) return status;
    status = convertResult(value, result);
    if (status != mzOk) reportReturnTypeConversionError(name);
    return status;
}

// The result of a method, or the empty value.
mzComVariantC invokeWithArgsT(const mzIDispatchC& target, const mzComStringC& name, const auto&... args) {
    return target._invoke(name, mzComVariantArrayC::of(args...));
}

inline mzComVariantArrayC& appendStringArg(mzComVariantArrayC& args, const mzComStringC& text) { return args << text; }

inline void setVariantValueT(mzComVariantC& target, int32_t value) { target.setInt(value); }
inline void setVariantValueT(mzComVariantC& target, const mzComStringC& value) { target.setString(value); }
inline void setVariantValueT(mzComVariantC& target, const mzIDispatchC& value) { target.setObject(value.object()); }
