#include "ifaces/teamcenter/apps/KoraTeamcenter/session/helperExceptionHandler.h"

#include "ifaces/teamcenter/libs/api/exceptions.h"
#include "ifaces/teamcenter/libs/api/operation.h"
#include "libs/KoraCore/loader/engine/engine.h"

namespace {

constexpr int32_t retryCounterMax = 10;
constexpr int32_t waitStepMilliseconds = 500;
constexpr const char* source = "HelperExceptionHandler::handleException";

const char* kindOf(const tcExceptions::InternalServerException& exception) {
    if (dynamic_cast<const tcExceptions::ConnectionException*>(&exception)) return "connection";
    return dynamic_cast<const tcExceptions::ProtocolException*>(&exception) ? "protocol" : "internal";
}

} // namespace

void HelperExceptionHandler::handleException(tcExceptions::CanceledOperationException& exception) {
    KORA_LOG(logError, "HelperExceptionHandler : Exception caught in "
                       "HelperExceptionHandler.handleException(CanceledOperationException).");
    proxyThrowExecuteException(messageOf(exception.getMessage()), source);
}

void HelperExceptionHandler::handleException(tcExceptions::InternalServerException& exception) {
    KORA_LOG(logError, messageOf("The server returned an ", kindOf(exception), " error: ", exception.getMessage()));
    if (retryCounter_ >= retryCounterMax) {
        retryCounter_ = 0;
        KORA_LOG(logError, "HelperExceptionHandler : service request fialed !");
        throw givenUpExecuteExceptionC{
            {{}, source, "Service request failed RETRY_COUNTER_MAX times! Stopping to resend the service request!"}};
    }

    const int32_t milliseconds = ++retryCounter_ * waitStepMilliseconds;
    KORA_LOG(logError, messageOf("Sleeping for ", milliseconds, "ms before resending service request ..."));
    ++waits_;
    engineProcessEvents(milliseconds);
    --waits_;
}

void HelperExceptionHandler::handleSuccess() {
    KORA_LOG(logTrace, "HelperExceptionHandler : resetting retryCounter after successfull service request !");
    retryCounter_ = 0;
}
