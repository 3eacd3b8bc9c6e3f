/*
 * Writes the trace entries to one log channel, building their text only once the log level has let
 * the entry through.
 */
#include "libs/KoraCore/loader/values/trace.h"

void logAt(const codeLocationS& where, int32_t level, const char* text) {
    if (currentLogLevel() <= level) logWrite(codetrackChannel, level, where, text);
}

void traceFrameC::enter(const mzComStringC& name) {
    name_ = name;
    logWrite(codetrackChannel, level_, where_, "Enter Frame " + name);
}

// The name is missing when the level let through only the end of the scope; the entry is then
// written without it.
void traceFrameC::leave() {
    logWrite(codetrackChannel, level_, where_, name_ ? "Leave Frame " + *name_ : "Leave Frame");
}

exceptionLogC::~exceptionLogC() {
    // More exceptions in flight than at construction mean that this scope is being unwound, even
    // when it was itself entered during an earlier unwinding.
    if (std::uncaught_exceptions() > exceptionsBefore_ && currentLogLevel() <= logError)
        logWrite(codetrackChannel, logError, where_, mzComStringC("Exception in ") + callText_);
}

void traceCall(bool leaving, const char* callText, int32_t level, const codeLocationS& where) {
    if (currentLogLevel() <= level)
        logWrite(codetrackChannel, level, where, mzComStringC(leaving ? "Leave Call " : "Enter Call ") + callText);
}

mzComStringC traceCallResult(mzComStringC result, const char* callText, int32_t level, const codeLocationS& where) {
    if (currentLogLevel() <= level)
        logWrite(codetrackChannel, level, where, mzComStringC("Leave Call ") + callText + " -> " + result);
    return result;
}
