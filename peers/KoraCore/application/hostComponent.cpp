/*
 * Journals the method calls made on host objects and lets a played fault answer in place of the
 * member before componentC carries the call out.
 */
#include "peers/KoraCore/application/hostComponent.h"

#include "libs/KoraCore/loader/calls/exception.h"
#include "peers/KoraCore/faults.h"

namespace {

mzComStringC argumentText(const mzComVariantC& argument) {
    mzComStringC text = argument.isDispatch() ? "object" : "nothing";
    if (!argument.isObject() && !argument.isEmpty()) argument.toString(text);
    return text;
}

} // namespace

void journalCall(const mzComStringC& member, const mzComVariantArrayC& args) {
    mzComStringC line = "host " + member + "(";
    for (uint32_t i = 0; i < args.count(); ++i) line += (i == 0 ? "" : ", ") + argumentText(args[i]);
    journal(line + ")");
}

mzResult hostComponentC::invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                                      mzComVariantC& result, mzComPtrT<mzIException>& error) {
    // Property access leaves no line, yet with an argument it can still be made to fail below.
    if (flags & callMethod) journalCall(name, args);
    // Only the first argument counts: "call Show object" fails Show for any object. A call without
    // arguments is never failed here.
    if (const mzResult fault = args.count() > 0 ? playedFault("call", name + " " + argumentText(args[0])) : mzOk) {
        error = makeException(name, "played fault");
        result.clear();
        return fault;
    }
    return componentC::invokeByName(name, flags, args, result, error);
}
