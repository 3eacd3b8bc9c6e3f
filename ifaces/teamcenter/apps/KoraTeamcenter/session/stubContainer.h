// The property Stubs of a prx_TcAPI: it makes each service proxy on first use, keeps it, and passes every change of
// connection and session on to those it has. The proxies reach each other through it too.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/serviceProxy.h"

#include <array>

class prx_Teamcenter_Services_Core_SessionService;
class prx_Teamcenter_Services_Core_DatamanagementService;
class prx_Teamcenter_Services_Query_FinderService;
class prx_Teamcenter_Services_Workflow_WorkflowService;
class prx_Teamcenter_Services_Core_FilemanagementService;
class prx_Teamcenter_Services_Query_SavedqueryService;
class prx_Teamcenter_Services_Cad_DatamanagementService;
class prx_Teamcenter_Services_Cad_StructuremanagementService;
class prx_Teamcenter_Services_Core_ProjectlevelsecurityService;
class prx_Teamcenter_Services_Core_LanguageInformationService;

class prx_ServiceStubProxyContainer : public proxyClassT<prx_ServiceStubProxyContainer, prx_TcProxyBase> {
public:
    static constexpr namesS names{"prx_ServiceStubProxyContainer", nullptr, classSecretArguments};
    static const proxyMethodEntry members[];

    using proxyClassT::proxyClassT;

    // Refuses every call while the prx_TcAPI is not connected.
    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override;
    void setSessionValid(bool valid) override;
    // Hands the stubs the connection that the prx_TcAPI has now.
    void reload() override;

    // Each fails when there is no connection.
    prx_Teamcenter_Services_Core_SessionService* getSessionService();
    prx_Teamcenter_Services_Core_DatamanagementService* getDatamanagementService();
    prx_Teamcenter_Services_Query_FinderService* getFinderService();
    prx_Teamcenter_Services_Workflow_WorkflowService* getWorkflowService();
    prx_Teamcenter_Services_Core_FilemanagementService* getFilemanagementService();
    prx_Teamcenter_Services_Query_SavedqueryService* getSavedqueryService();
    prx_Teamcenter_Services_Cad_DatamanagementService* getCadDatamanagementService();
    prx_Teamcenter_Services_Cad_StructuremanagementService* getCadStructuremanagementService();
    prx_Teamcenter_Services_Core_ProjectlevelsecurityService* getProjectlevelsecurityService();
    prx_Teamcenter_Services_Core_LanguageInformationService* getLanguageInformationService();

private:
    template<class Stub>
    Stub* stubAt(size_t position);

    // In the order of the members; empty until first used.
    std::array<mzComPtrT<prx_TcStubProxyBase>, 10> stubs_;
};
