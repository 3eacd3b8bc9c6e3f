// Failures inside the Teamcenter interface, before an operation turns them into an error for the script, and the
// notes that reach the error log only when their operation fails.
#pragma once

#include "libs/KoraCore/loader/proxy/proxyArguments.h"

#include <vector>

class KoraTeamcenterException {
public:
    KoraTeamcenterException(mzComStringC source, mzComStringC message, int32_t code)
        : source_(std::move(source)), message_(std::move(message)), code_(code) {}

    mzComStringC getSource() const { return source_; }
    mzComStringC getText() const { return message_; }
    int32_t getCode() const { return code_; }

private:
    mzComStringC source_;
    mzComStringC message_;
    int32_t code_;
};

class KoraTeamcenterNotLoadedException : public KoraTeamcenterException {
public:
    using KoraTeamcenterException::KoraTeamcenterException;
};

// Also for a property of another kind than the one asked for.
class KoraTeamcenterPropertyNotSetException : public KoraTeamcenterException {
public:
    using KoraTeamcenterException::KoraTeamcenterException;
};

// The error for the script when the client has not loaded a property. The object proxies have words of their own for
// it.
struct notLoadedExecuteExceptionC : proxyExecuteExceptionC {
    std::string clientMessage;
};

// The error for the script when a request was sent in vain as often as it may be, which takes half a minute.
// A loop that skips the elements it cannot read lets this one pass: the next element would fare no better.
struct givenUpExecuteExceptionC : proxyExecuteExceptionC {};

// Within a handler: an error in the place of the exception that was caught. A request that was given up stays one.
[[noreturn]] void throwInsteadOfCaught(const mzComStringC& description, const mzComStringC& source);

// An operation notes its steps and clears them when it has succeeded; what is left at the end is logged as errors.
class KoraTeamcenterExceptionInfoHelper {
public:
    KoraTeamcenterExceptionInfoHelper() = default;
    KoraTeamcenterExceptionInfoHelper(const KoraTeamcenterExceptionInfoHelper&) = delete;
    KoraTeamcenterExceptionInfoHelper& operator=(const KoraTeamcenterExceptionInfoHelper&) = delete;
    ~KoraTeamcenterExceptionInfoHelper();

    void addEntry(const mzComStringC& text) { entries_.push_back(text); }
    void appendToLastEntry(const mzComStringC& text);
    // With `writeLog` the entries go to the trace first.
    void clear(bool writeLog = false);

private:
    std::vector<mzComStringC> entries_;
};
