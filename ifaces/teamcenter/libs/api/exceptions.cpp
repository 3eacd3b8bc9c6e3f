#include "ifaces/teamcenter/libs/api/exceptions.h"

#include "libs/KoraCore/loader/values/log.h"
#include "libs/platform/platform.h"

void throwInsteadOfCaught(const mzComStringC& description, const mzComStringC& source) {
    try {
        throw;
    } catch (const givenUpExecuteExceptionC&) {
        throw givenUpExecuteExceptionC{{{}, source, description}};
    } catch (...) {
        platform::rethrowThreadExit();
        proxyThrowExecuteException(description, source);
    }
}

KoraTeamcenterExceptionInfoHelper::~KoraTeamcenterExceptionInfoHelper() {
    for (const mzComStringC& entry : entries_) KORA_LOG(logError, entry);
}

void KoraTeamcenterExceptionInfoHelper::appendToLastEntry(const mzComStringC& text) {
    if (entries_.empty()) entries_.emplace_back();
    entries_.back() += text;
}

void KoraTeamcenterExceptionInfoHelper::clear(bool writeLog) {
    if (writeLog)
        for (const mzComStringC& entry : entries_) KORA_LOG(logTrace, entry);
    entries_.clear();
}
