#include "ifaces/teamcenter/libs/api/operation.h"

#include <exception>

void tracedOperationC::enter() {
    exceptionsBefore_ = std::uncaught_exceptions();
    frame_.emplace(callText_, logTrace, where_);
}

void tracedOperationC::leave() {
    frame_.reset();
    if (std::uncaught_exceptions() > exceptionsBefore_ && currentLogLevel() <= logError)
        logWrite(codetrackChannel, logError, where_, messageOf("Exception in ", callText_));
}
