// The guard of an operation that changes Teamcenter in several requests: unless it is committed, its end deletes what
// the first request created, and logs what stays. It leaves the last error text to the failure that ended the
// operation.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/session/prx_TcAPI.h"

#include <set>

class KoraTeamcenterRollback {
public:
    // Relations are objects too.
    KoraTeamcenterRollback(const prx_TcAPI& api, modelObjectsC objects)
        : apiInstanceId_(api.getInstanceId()), objects_(std::move(objects)) {
        std::erase(objects_, nullptr);
    }
    KoraTeamcenterRollback(const KoraTeamcenterRollback&) = delete;
    KoraTeamcenterRollback& operator=(const KoraTeamcenterRollback&) = delete;
    ~KoraTeamcenterRollback();

    void commit() { objects_.clear(); }
    // For a dataset that was given an object from before as a named reference, which would be deleted along with it.
    void onlyLogWhatStays() { deletes_ = false; }

private:
    // False when a request failed as a whole, or was not sent because the connection is taken for dead.
    bool tryToDelete(const modelObjectsC& objects);

    const int32_t apiInstanceId_;
    modelObjectsC objects_;
    std::set<std::string> gone_;
    int32_t givenUpInARow_ = 0;
    bool deletes_ = true;
};
