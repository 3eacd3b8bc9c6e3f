/*
 * Obtains a fresh local context from the host's context service, gives it the bound application as
 * a variable and switches it on and off. The calls go through tellHost, so a failure is shown and
 * the caller carries on.
 */
#include "libs/KoraCadComm/context.h"

#include "libs/KoraCadComm/binding.h"
#include "libs/KoraCadComm/hostCalls.h"

namespace KoraCadComm {

void contextC::activate() const { tellHost(context_, "activate"); }
void contextC::deactivate() const { tellHost(context_, "Deactivate"); }

void contextC::addVariable(const mzComStringC& name, const mzComVariantC& value) const {
    tellHost(context_, "AddVariable", name, value);
}

contextC getLocalContext() {
    const traceFrameC frame("getLocalContext", logTrace);
    const mzIDispatchC service = getHostService(contextServiceName);
    if (!service) return {};
    mzIDispatchC created;
    askHost(created, service, "CreateContext");
    contextC context(created);
    context.addVariable("UserApp", getUserApplication());
    return context;
}

activeContextC enterLocalContext(const codeLocationS& where) {
    logAt(where, logTrace, "APICTXENTRY");
    // Builds the result directly in the caller's object, as the deleted copy constructor demands;
    // its constructor fetches and activates the context.
    return {};
}

} // namespace KoraCadComm
