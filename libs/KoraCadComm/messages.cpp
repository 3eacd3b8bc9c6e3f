/*
 * Shows texts and exceptions through the application framework, and converts and formats texts.
 * displayLastInvokeException fetches the thread's last error and hands it to displayException,
 * which prefers the framework's extended interface and falls back to showText with the whole chain
 * as plain text. Each is logged before it is shown, so the log has it even if the host cannot
 * display it.
 */
#include "libs/KoraCadComm/messages.h"

#include "libs/KoraCadComm/hostCalls.h"
#include "libs/KoraCore/loader/calls/exception.h"
#include "libs/KoraCore/loader/engine/engine.h"

namespace KoraCadComm {

namespace {

bool showText(const mzComPtrT<mzIComAppMessageIface>& display, const mzComStringC& text) {
    if (!display) return false;
    KORA_LOG(logTrace, "Checkpoint");
    display->text(text);
    return true;
}

} // namespace

bool displayMessage(const mzComStringC& text) {
    KORA_LOG(logTrace, "DisplayMessage:" + text);
    return showText(getAppFramework(), text);
}

bool displayException(const mzComPtrT<mzIException>& error) {
    // Having nothing to show counts as success here, whereas displayLastInvokeException answers
    // false for a missing error.
    if (!error) return true;
    const mzComStringC chain = exceptionChainText(error, "\n");
    KORA_LOG(logInfo, "displayException :" + chain);
    const mzComPtrT<mzIComAppFramework> framework = getAppFramework();
    // Empty when the framework is missing or does not offer the extended interface; showText then
    // sorts out which, as it tests its own pointer.
    const mzComPtrT<mzIComAppMessageIfaceExt> display = framework;
    if (!display) return showText(framework, chain);
    KORA_LOG(logTrace, "Checkpoint");
    display->exception(error, {});
    return true;
}

bool displayLastInvokeException() {
    const mzComPtrT<mzIException> error = getLastException();
    KORA_LOG(logError, error ? exceptionChainText(error, "\n") : "unknown invoke exception");
    return error && displayException(error);
}

int32_t convertString(const char* firstCharset, const mzComStringC& text, const char* secondCharset,
                      mzComStringC& out) {
    const traceFrameC frame("convertString", logTrace);
    // Set up front so that every early return below leaves the unconverted text in `out`.
    out = text;
    mzComPtrT<mzICharsetFactory> factory;
    if (createInstance(mzICharsetFactory::iid, mzICharsetFactory::iid, factory) != mzOk) return 0;
    KORA_LOG(logTrace, "Checkpoint");
    mzComPtrT<mzICharsetConverter> converter;
    if (factory->converter(firstCharset, secondCharset, converter) != mzOk || !converter) return 0;
    KORA_LOG(logTrace, "Checkpoint");
    // Not straight into `out`: it may be `text` itself, and a converter that fails may have written half of it.
    mzComStringC converted;
    if (converter->convert(text, converted) != mzOk) {
        KORA_LOG(logTrace, "translate fail");
        return 0;
    }
    out = std::move(converted);
    return 1;
}

mzComStringC formatVersionText(int32_t major, int32_t minor, int32_t revision, int32_t build) {
    const auto decimal = [](int32_t number) { return mzComStringC::number(number); };
    // For example, 3, 2, 1 and 45 give "3.2.1 Build 45".
    return decimal(major) + "." + decimal(minor) + "." + decimal(revision) + " Build " + decimal(build);
}

} // namespace KoraCadComm
