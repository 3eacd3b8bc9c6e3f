#include "ifaces/teamcenter/apps/KoraTeamcenter/rollback.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/prx_teamcenter_Services_Core_DatamanagementService.h"

#include <algorithm>

KoraTeamcenterRollback::~KoraTeamcenterRollback() {
    if (objects_.empty()) return;
    KORA_LOG(logError,
             messageOf("~KoraTeamcenterRollback: ", objects_.size(), " Teamcenter objects have to be deleted..."));
    const mzComStringC cause = getTcLastErrorText();

    // Objects that refer to each other go only together, so that is tried twice: a connection may have come back.
    if (!tryToDelete(objects_) && !tryToDelete(objects_)) {
        std::stable_partition(objects_.begin(), objects_.end(), [](const modelObjectC& object) {
            return prx_TcClassProxyBase::isOfTypeInternal(object, "ImanRelation", true);
        });
        for (const modelObjectC& object : objects_) tryToDelete({object});
    }
    setTcLastErrorText(cause);
}

bool KoraTeamcenterRollback::tryToDelete(const modelObjectsC& objects) const {
    try {
        const prx_TcAPI& api = prx_TcAPI::getInstance(apiInstanceId_);
        api.getStubContainer()->getDatamanagementService()->deleteObjectsInternal(objects);
        return true;
    } catch (...) {
        mzComStringC uids;
        for (const modelObjectC& object : objects) uids += messageOf(uids.isEmpty() ? "" : ";", object->getUid());
        KORA_LOG(logError, "~KoraTeamcenterRollback: Failed to delete {" + uids + "}.");
        return false;
    }
}
