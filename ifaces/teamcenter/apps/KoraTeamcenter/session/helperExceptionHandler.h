// What happens when a request fails on its way: it is sent again up to ten times, after waits that grow by half a
// second, and then the script's call fails.
#pragma once

#include "ifaces/teamcenter/libs/api/client.h"

class HelperExceptionHandler final : public Teamcenter::Soa::Client::ExceptionHandler {
public:
    void handleException(tcExceptions::CanceledOperationException& exception) override;
    void handleException(tcExceptions::InternalServerException& exception) override;
    void handleSuccess() override;

    // The engine serves the calls of other threads during a wait, so these run in the middle of a request.
    bool isWaiting() const { return waits_ > 0; }

private:
    int32_t retryCounter_ = 0;
    int32_t waits_ = 0;
};
