// Traces of operations in the code-tracking channel: a frame around a scope, or the two ends of a call.
#pragma once

#include "libs/KoraCore/loader/values/log.h"

#include <exception>
#include <optional>

// As a default argument: the place of the caller.
constexpr codeLocationS callerLocation(const char* file = __builtin_FILE(), const char* function = __builtin_FUNCTION(),
                                       uint32_t line = __builtin_LINE()) {
    return {file, function, line};
}

// For a helper whose entry tells nothing but the place of its caller.
void logAt(const codeLocationS& where, int32_t level, const char* text);

// Writes "Enter Frame " and "Leave Frame " with the name at the two ends of its scope.
class traceFrameC {
public:
    // 8-bit text becomes a string only when the frame is written.
    template<std::convertible_to<mzComStringC> Name>
    traceFrameC(const Name& name, int32_t level, const codeLocationS& where = callerLocation())
        : where_(where), level_(level) {
        if (currentLogLevel() <= level_) enter(name);
    }
    traceFrameC(const traceFrameC&) = delete;
    traceFrameC& operator=(const traceFrameC&) = delete;
    ~traceFrameC() {
        if (currentLogLevel() <= level_) leave();
    }

private:
    void enter(const mzComStringC& name);
    void leave();

    codeLocationS where_;
    std::optional<mzComStringC> name_;
    int32_t level_;
};

// Writes "Exception in " with the call text when an exception ends its scope.
class exceptionLogC {
public:
    exceptionLogC(const char* callText, const codeLocationS& where) : callText_(callText), where_(where) {}
    exceptionLogC(const exceptionLogC&) = delete;
    exceptionLogC& operator=(const exceptionLogC&) = delete;
    ~exceptionLogC();

private:
    const char* callText_;
    codeLocationS where_;
    int exceptionsBefore_ = std::uncaught_exceptions();
};

// The scope of a script-facing operation. While tracing is on it is a frame, and an exception that leaves it is logged.
class traceScopeC {
public:
    traceScopeC(const char* callText, const codeLocationS& where) {
        if (currentLogLevel() > logTrace) return;
        exceptionLog_.emplace(callText, where);
        frame_.emplace(callText, logTrace, where);
    }

private:
    // In this order, so that the frame is left first.
    std::optional<exceptionLogC> exceptionLog_;
    std::optional<traceFrameC> frame_;
};

decltype(auto) traced(const char* callText, auto&& body, const codeLocationS& where = callerLocation()) {
    const traceScopeC scope(callText, where);
    return body();
}

// Writes "Enter Call " or "Leave Call " with the call text.
void traceCall(bool leaving, const char* callText, int32_t level, const codeLocationS& where = callerLocation());
// Writes "Leave Call " with the call text and the result, which it hands on.
mzComStringC traceCallResult(mzComStringC result, const char* callText, int32_t level,
                             const codeLocationS& where = callerLocation());

// As `traced`, for an operation whose trace shows the text that it gives.
mzComStringC tracedCall(const char* callText, auto&& body, const codeLocationS& where = callerLocation()) {
    if (currentLogLevel() > logTrace) return body();
    traceCall(false, callText, logTrace, where);
    const exceptionLogC exceptionLog(callText, where);
    return traceCallResult(body(), callText, logTrace, where);
}
