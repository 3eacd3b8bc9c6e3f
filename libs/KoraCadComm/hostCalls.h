// How the layer reaches the host: its application framework, its services by name, and calls whose failure the user
// gets to see. Nothing is kept; every use asks the engine anew.
#pragma once

#include "libs/KoraCadComm/messages.h"
#include "libs/KoraCore/interfaces/application.h"
#include "libs/KoraCore/loader/calls/typedCalls.h"
#include "libs/KoraCore/loader/values/trace.h"

namespace KoraCadComm {

inline constexpr const char* contextServiceName = "iface.contextservice";
inline constexpr const char* configServiceName = "iface.configservice";
inline constexpr const char* commServiceName = "iface.commservice";
inline constexpr const char* menuServiceName = "iface.menuservice";

// Empty when there is no engine or it has no framework. `progress` is logged between these two steps.
mzComPtrT<mzIComAppFramework> getAppFramework(const char* progress = nullptr, int32_t level = logTrace,
                                              const codeLocationS& where = callerLocation());

// The running object of that name. One that is missing is logged as an error.
mzIDispatchC getHostService(const char* name);

// Calls a method and shows its failure.
bool askHost(auto& result, const mzIDispatchC& target, const char* member, const auto&... args) {
    if (callByNameT(target, member, callMethod, result, args...) == mzOk) return true;
    displayLastInvokeException();
    return false;
}

// The same for a method whose result is of no interest.
bool tellHost(const mzIDispatchC& target, const char* member, const auto&... args) {
    mzComVariantC dropped;
    return askHost(dropped, target, member, args...);
}

// The value by one of its converting reads; empty, false or 0 when it cannot be read so.
template<class T>
T convertedBy(mzResult (mzComVariantC::*read)(T&) const, const mzComVariantC& value) {
    T converted{};
    (value.*read)(converted);
    return converted;
}

} // namespace KoraCadComm
