// The Workflow service: the release status of objects, and new processes.
#pragma once

#include "peers/teamcenter/client/service.h"

namespace Teamcenter::Services::Workflow {

struct ReleaseOption {
    std::string newStatus{};
    int32_t operation = 0; // 0 append, 1 delete, 2 rename, 3 replace
    std::string existingStatus{};
    TC_FIELDS(newStatus, operation, existingStatus)
};

struct ReleaseInput {
    std::vector<AutoPtr<Model::WorkspaceObject>> objects{};
    std::vector<ReleaseOption> options{};
    TC_FIELDS(objects, options)
};

// The attachments are UIDs.
struct ProcessContext {
    std::string processTemplate{};
    std::string processOwner{};
    int32_t attachmentCount = 0;
    Texts attachments{};
    std::vector<int32_t> attachmentTypes{};
    DateTime deadline{};
    std::string container{};
    std::string relationType{};
    std::string processAssignmentList{};
    Texts processResources{};
    std::string dependencyTask{};
    bool subscribeToEvents = false;
    int32_t subscriptionEventCount = 0;
    Texts subscriptionEventList{};
    std::string remoteParent{};
    std::string remoteParentAppGuid{};
    std::string remoteParentURL{};
    TC_FIELDS(processTemplate, processOwner, attachmentCount, attachments, attachmentTypes, deadline, container,
              relationType, processAssignmentList, processResources, dependencyTask, subscribeToEvents,
              subscriptionEventCount, subscriptionEventList, remoteParent, remoteParentAppGuid, remoteParentURL)
};

// The process's UID, its name, "Started" or "Pending", and its template.
struct ProcessOutput {
    std::string key{};
    std::string name{};
    std::string state{};
    std::string processTemplate{};
    TC_FIELDS(key, name, state, processTemplate)
};

class WorkflowService : public ServiceOf<WorkflowService> {
public:
    ServiceData setReleaseStatus(const std::vector<ReleaseInput>& inputs);
    // The process is the one created object.
    Response<ProcessOutput> createProcess(bool startImmediately, const std::string& observerKey,
                                          const std::string& name, const std::string& subject,
                                          const std::string& description, const ProcessContext& context);
};

} // namespace Teamcenter::Services::Workflow
