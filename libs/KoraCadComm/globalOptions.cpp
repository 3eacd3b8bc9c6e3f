/*
 * Opens the host's configuration object and reads options from it. getGlobalOptions wraps the
 * opened object in a globalOptionsC, whose reads each enter a local context of their own, since
 * the one used for opening ends with that function. Both list reads share readList and differ only
 * in the host method they name.
 */
#include "libs/KoraCadComm/globalOptions.h"

#include "libs/KoraCadComm/context.h"
#include "libs/KoraCadComm/hostCalls.h"

namespace KoraCadComm {

globalOptionsC getGlobalOptions(const mzComStringC& appName) {
    const traceFrameC frame("getGlobalOptions appname'" + appName + "'", logTrace);
    const activeContextC context = enterLocalContext();
    const mzIDispatchC service = getHostService(configServiceName);
    if (!service) return {};
    mzIDispatchC config;
    askHost(config, service, "GetConfig");
    if (appName.isEmpty())
        tellHost(config, "Open");
    else
        tellHost(config, "OpenWithConfigName", appName);
    return config;
}

mzComVariantC globalOptionsC::getOption(const mzComStringC& first, const mzComStringC& second,
                                        const mzComVariantC& defaultValue) const {
    KORA_LOG(logTrace, "getGlobalOption:" + first + "," + second);
    const activeContextC context = enterLocalContext();
    mzComVariantC value;
    // An option counts as set only when the call works and the value is not empty. With a default
    // of 3, a host value of 5 gives 5, while an empty value or a failed call gives 3.
    const bool set = askHost(value, config_, "GetGlobalOption", first, second) && !value.isEmpty();
    KORA_LOG(logTrace, set ? "return config Value" : "return default");
    return set ? value : defaultValue;
}

mzComVariantArrayC globalOptionsC::getOptionArray(const mzComStringC& first, const mzComStringC& second) const {
    KORA_LOG(logTrace, "getGlobalOptionArray:" + first + "," + second);
    return readList("GetGlobalOptionArray", first, second);
}

mzComVariantArrayC globalOptionsC::getOptionKeys(const mzComStringC& first, const mzComStringC& second) const {
    KORA_LOG(logTrace, "getOptionKeys:" + first + "," + second);
    return readList("GetGlobalOptionKeys", first, second);
}

mzComVariantArrayC globalOptionsC::readList(const char* member, const mzComStringC& first,
                                            const mzComStringC& second) const {
    const activeContextC context = enterLocalContext();
    mzComVariantC value;
    mzComVariantArrayC list;
    // The array is read only after a successful call; a failed call therefore returns the list as
    // it was created, empty.
    const bool set = askHost(value, config_, member, first, second) && value.defaultValue().getArray(list) == mzOk;
    KORA_LOG(logTrace, set ? "return config Array" : "return empty Array");
    return list;
}

} // namespace KoraCadComm
