#include "libs/KoraCadComm/scriptModules.h"

#include "libs/KoraCadComm/context.h"
#include "libs/KoraCadComm/hostCalls.h"

namespace KoraCadComm {

namespace {

mzIDispatchC createScriptManager() { return mzIDispatchC("tvxtools.scriptmanager"); }

mzComVariantC callModules(const mzIDispatchC& manager, const char* member, const auto&... args) {
    return invokeWithArgsT(manager.getPropertyObject("Modules"), member, args...);
}

} // namespace

mzIDispatchC loadVBSModule(const mzComStringC& name, const mzComStringC& file) {
    const traceFrameC frame("loadVBSModule:" + name + "," + file, logTrace);
    const activeContextC context = enterLocalContext();
    const mzIDispatchC manager = createScriptManager();
    if (!manager) return {};
    KORA_LOG(logTrace, "Checkpoint");
    // A call that failed leaves the empty value. "Item" would then hand out an older module of this name.
    const mzComVariantC loaded = callModules(manager, "Load", name, file);
    if (loaded.isEmpty() || loaded == 0) return {};
    KORA_LOG(logTrace, "Checkpoint");
    return callModules(manager, "Item", name).toIDispatchC();
}

mzIDispatchC getVBSModule(const mzComStringC& name) {
    const traceFrameC frame("getVBSModule", logTrace);
    const mzIDispatchC manager = createScriptManager();
    if (!manager) return {};
    const mzComVariantC module = callModules(manager, "Item", name);
    KORA_LOG(logTrace, "Checkpoint");
    return module.toIDispatchC();
}

int32_t evalVBSExpression(const mzComStringC& expression, mzComVariantC& result) {
    const traceFrameC frame("evalVBSExpression", logTrace);
    const mzIDispatchC service(commServiceName, 0);
    return service && askHost(result, service, "EvalVBSExpression", expression);
}

} // namespace KoraCadComm
