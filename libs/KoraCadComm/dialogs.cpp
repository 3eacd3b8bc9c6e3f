/*
 * Passes dialog requests on to host objects found by name at each call. The about, help, file and
 * simple message boxes and the working dialog come from the communication service, while
 * showTVXMessageBox drives a dialog of the CAD dialog manager step by step through
 * runConfirmDialog. Translation goes to the menu service instead and runs inside a local context.
 */
#include "libs/KoraCadComm/dialogs.h"

#include "libs/KoraCadComm/context.h"
#include "libs/KoraCadComm/hostCalls.h"
#include "libs/KoraCadComm/menu.h"

#include <span>

namespace KoraCadComm {

namespace {

// Refers to its text without owning it, so a table of these must not outlive the strings it was
// built from.
struct dialogPropertyS {
    const char* name;
    const mzComStringC& value;
};

// Stops at the first step that fails. The results of the SetProperty calls land in `answer` too,
// so it holds the user's answer only when this returns true, after ShowModal has overwritten them.
bool runConfirmDialog(const mzIDispatchC& manager, std::span<const dialogPropertyS> properties, mzComVariantC& answer) {
    int32_t known = 0; // not consulted: "CreateDialog" decides
    mzIDispatchC dialog;
    if (callByNameT(manager, "HasDialog", callMethod, known, "ConfirmUI") != mzOk) return false;
    if (callByNameT(manager, "CreateDialog", callMethod, dialog, "ConfirmUI") != mzOk) return false;
    for (const auto& [name, value] : properties)
        if (callByNameT(dialog, "SetProperty", callMethod, answer, name, value) != mzOk) return false;
    return callByNameT(dialog, "ShowModal", callMethod, answer) == mzOk;
}

} // namespace

bool showAbout() {
    const traceFrameC frame("showAbout", logTrace);
    const mzIDispatchC service = getHostService(commServiceName);
    // A missing service ends the call here with just the log entry of getHostService; tellHost is
    // not reached, so nothing is shown to the user.
    return service && tellHost(service, "ShowAbout");
}

bool showHelp(const mzComStringC& text) {
    const traceFrameC frame("showHelp", logTrace);
    const mzIDispatchC service = getHostService(commServiceName);
    return service && tellHost(service, "ShowHelp", text);
}

mzComStringC openFileDialog(const mzComStringC& first, const mzComStringC& second, const mzComStringC& third) {
    const traceFrameC frame("openFileDialog", logTrace);
    mzComStringC file;
    if (const mzIDispatchC service = getHostService(commServiceName))
        askHost(file, service, "openFileDialog", first, second, third);
    return file;
}

void showMessageBox(const mzComStringC& first, const mzComStringC& second, const mzComStringC& third,
                    const mzComStringC& fourth) {
    const traceFrameC frame("showMessageBox", logTrace);
    KORA_LOG(logTrace, second);
    mzComVariantC dropped;
    callByNameT(getHostService(commServiceName), "ShowMessageBox", callMethod, dropped, first, second, third, fourth);
}

mzComStringC showTVXMessageBox(const mzComStringC& title, const mzComStringC& text, const mzComStringC& dialogType,
                               const mzComStringC& iconType, const mzComStringC& informativeText,
                               const mzComStringC& detailedText) {
    const traceFrameC frame("showTVXMessageBox", logTrace);
    const dialogPropertyS properties[] = {
        {"title", title},
        {"text", text},
        {"dialogtype", dialogType},
        {"icontype", iconType},
        {"informativetext", informativeText},
        {"detailedtext", detailedText},
    };
    // Logged before the manager is looked up, so the trace holds the message even when no box can
    // appear.
    for (const dialogPropertyS& property : properties) KORA_LOG(logTrace, property.value);

    const mzIDispatchC manager("iface.cadassistdlgmgr", 0);
    // The manager is tested first, so no dialog step runs without one. A failed step and a missing
    // manager both fall through to the error below, which picks its wording by `manager`.
    if (mzComVariantC answer; manager && runConfirmDialog(manager, properties, answer)) return variantToString(answer);
    KORA_LOG(logError,
             manager ? "Message Box CAD Dialog Not Available" : "FAILED TO RETRIEVE CAD Dialog Manager Object");
    return {};
}

mzComStringC translateResourceText(const mzComStringC& text, const mzComStringC& context) {
    return tracedCall("translateResourceText(input)", [&] {
        // Declared before the request so that the context is active while the service is fetched
        // and asked; it is deactivated when the lambda returns.
        const activeContextC localContext = enterLocalContext();
        KORA_LOG(logTrace, "Input :" + text);
        mzComStringC translation;
        askHost(translation, getMenuService(), "TranslateResourceText", text, context);
        return translation;
    });
}

workingDialogC::workingDialogC() {
    const traceFrameC frame("workingDialogC CTOR", logTrace);
    askHost(dialog_, getHostService(commServiceName), "GetWorkingDialog");
}

// Sends the hide request even when show was never called or hide was already called by hand.
workingDialogC::~workingDialogC() {
    const traceFrameC frame("workingDialogC DTOR", logTrace);
    hide();
}

void workingDialogC::show(const mzComStringC& message) const { tellHost(dialog_, "Show", message); }
void workingDialogC::hide() const { tellHost(dialog_, "Hide"); }

} // namespace KoraCadComm
