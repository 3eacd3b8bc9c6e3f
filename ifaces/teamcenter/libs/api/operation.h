// An operation of a Teamcenter proxy as its log entries and errors name it: "class::operation". Each of its members
// takes the pieces of a message (see messageOf), and builds no text that the log would not take.
#pragma once

#include "ifaces/teamcenter/libs/api/exceptions.h"
#include "ifaces/teamcenter/libs/api/tcText.h"
#include "libs/KoraCore/loader/values/trace.h"

// For an entry whose pieces cost something to get.
inline bool isTracing() { return currentLogLevel() <= logTrace; }

class operationC {
public:
    // The name ends where the parameters of a call text begin.
    operationC(const char* className, const char* callText, const codeLocationS& where = callerLocation())
        : className_(className), callText_(callText), where_(where) {}

    mzComStringC name() const { return mzComStringC(callText_).takeToken("("); }
    mzComStringC source() const { return messageOf(className_, "::", name()); }

    // The pieces follow the source directly.
    void log(int32_t level, const auto&... pieces) const {
        if (currentLogLevel() <= level) logWrite(codetrackChannel, level, where_, messageOf(source(), pieces...));
    }
    void trace(const auto&... pieces) const { log(logTrace, " : ", pieces...); }
    void error(const auto&... pieces) const { log(logError, " : ", pieces...); }

    // Fails the script's call.
    [[noreturn]] void raise(const auto&... pieces) const { proxyThrowExecuteException(messageOf(pieces...), source()); }
    // The same within a handler, for whatever it has caught.
    [[noreturn]] void raiseInstead(const auto&... pieces) const {
        throwInsteadOfCaught(messageOf(pieces...), source());
    }
    // The same text for the log and the script.
    [[noreturn]] void fail(const auto&... pieces) const {
        error(pieces...);
        raise(pieces...);
    }
    [[noreturn]] void failAsLastError(const auto&... pieces) const {
        setTcLastErrorText(messageOf(pieces...));
        fail(pieces...);
    }

private:
    const char* className_;
    const char* callText_;
    codeLocationS where_;
};

// An operation whose scope is traced.
class tracedOperationC : public operationC {
public:
    tracedOperationC(const char* className, const char* callText, const codeLocationS& where = callerLocation())
        : operationC(className, callText, where), scope_(callText, where) {}

private:
    traceScopeC scope_;
};
