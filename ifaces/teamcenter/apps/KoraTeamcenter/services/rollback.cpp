#include "ifaces/teamcenter/apps/KoraTeamcenter/services/rollback.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/libs/api/exceptions.h"

namespace {

// Each of these attempts has waited out all retries of a request.
constexpr int32_t attemptsOnADeadConnection = 3;

} // namespace

KoraTeamcenterRollback::~KoraTeamcenterRollback() {
    if (objects_.empty()) return;
    KORA_LOG(logError,
             messageOf("~KoraTeamcenterRollback: ", objects_.size(), " Teamcenter objects have to be deleted..."));
    const mzComStringC cause = getTcLastErrorText();

    // An object that is refused while another refers to it may go in a later pass.
    const auto isGone = [&](const modelObjectC& object) { return gone_.contains(object->getUid()); };
    while (deletes_ && !objects_.empty()) {
        if (!tryToDelete(objects_))
            for (const modelObjectC& object : objects_) tryToDelete({object});
        if (std::erase_if(objects_, isGone) == 0) break;
    }
    setTcLastErrorText(cause);
    for (const modelObjectC& object : objects_)
        KORA_LOG(logError, messageOf("~KoraTeamcenterRollback: Failed to delete {", object->getUid(), "}."));
}

bool KoraTeamcenterRollback::tryToDelete(const modelObjectsC& objects) {
    if (givenUpInARow_ >= attemptsOnADeadConnection) return false;
    try {
        const prx_TcAPI& api = prx_TcAPI::getInstance(apiInstanceId_);
        api.getStubContainer()->getDatamanagementService()->deleteObjectsInternal(objects, &gone_);
        givenUpInARow_ = 0;
        return true;
    } catch (const givenUpExecuteExceptionC&) {
        ++givenUpInARow_;
    } catch (...) {
        givenUpInARow_ = 0;
    }
    return false;
}
