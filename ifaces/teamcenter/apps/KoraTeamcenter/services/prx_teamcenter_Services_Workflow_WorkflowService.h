// The proxy of the Workflow service: it changes the release status of objects and starts processes.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/serviceProxy.h"
#include "peers/teamcenter/client/workflowService.h"

class prx_Teamcenter_Services_Workflow_WorkflowService
    : public serviceProxyT<prx_Teamcenter_Services_Workflow_WorkflowService,
                           Teamcenter::Services::Workflow::WorkflowService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Workflow_WorkflowService"};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Workflow_WorkflowService :: Loading the "
                                               "Teamcenter::Services::Workflow::WorkflowService stub !";
    static const proxyMethodEntry members[];

    // The operation is "Append", "Delete", "Rename" or "Replace", in any case.
    bool setReleaseStatus(const mzComStringC& newReleaseType, const mzComStringC& operationName,
                          const mzComStringC& oldReleaseType, const mzComVariantArrayC& objects);

    // The attachments are UIDs. Gives the process, then its key, name, template and state.
    mzComVariantArrayC createProcessInstance(
        bool startImmediately, const mzComStringC& observerKey, const mzComStringC& name, const mzComStringC& subject,
        const mzComStringC& description, const mzComStringC& processTemplate, const mzComStringC& processOwner,
        const mzComVariantArrayC& attachmentTypes, const mzComVariantArrayC& attachmentList,
        const mzComStringC& deadline, const mzComStringC& container, const mzComStringC& relationType,
        const mzComStringC& processAssignmentList, const mzComVariantArrayC& processResources,
        const mzComStringC& dependencyTask, bool subscribeToEvents, const mzComVariantArrayC& subscriptionEventList,
        const mzComStringC& remoteParent, const mzComStringC& remoteParentAppGuid, const mzComStringC& remoteParentURL);
};

using workflowProxyC = prx_Teamcenter_Services_Workflow_WorkflowService;
