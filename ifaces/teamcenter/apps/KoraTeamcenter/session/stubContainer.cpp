#include "ifaces/teamcenter/apps/KoraTeamcenter/session/stubContainer.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Cad_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Cad_StructuremanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_FilemanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_LanguageInformationService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_ProjectlevelsecurityService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_SessionService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Query_FinderService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Query_SavedqueryService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Workflow_WorkflowService.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

namespace {

using containerC = prx_ServiceStubProxyContainer;

const proxyAutoRegisterT<containerC> registration;

} // namespace

const proxyMethodEntry containerC::members[] = {
    property<&containerC::getSessionService>("SessionService"),
    property<&containerC::getDatamanagementService>("DatamanagementService"),
    property<&containerC::getFinderService>("FinderService"),
    property<&containerC::getWorkflowService>("WorkflowService"),
    property<&containerC::getFilemanagementService>("FilemanagementService"),
    property<&containerC::getSavedqueryService>("SavedqueryService"),
    property<&containerC::getCadDatamanagementService>("CadDatamanagementService"),
    property<&containerC::getCadStructuremanagementService>("CadStructuremanagementService"),
    property<&containerC::getProjectlevelsecurityService>("ProjectlevelsecurityService"),
    property<&containerC::getLanguageInformationService>("LanguageInformationService"),
    {},
};

mzResult containerC::invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                                  mzComVariantC& result, mzComPtrT<mzIException>& error) {
    const auto requireLogin = [&](const prx_TcAPI& owner) {
        if (!owner.isConnected()) proxyThrowExecuteException(noConnectionText, messageOf(names.name, "::", name));
    };
    return invokeGuarded(*this, apiInstanceId_, requireLogin, name, flags, args, result, error);
}

void containerC::setSessionValid(bool valid) {
    for (const auto& stub : stubs_)
        if (stub) stub->setSessionValid(valid);
}

void containerC::reload() {
    for (const auto& stub : stubs_)
        if (stub) stub->reload();
}

template<class Stub>
Stub* containerC::stubAt(size_t position) {
    const prx_TcAPI& owner = api();
    Connection* connection = owner.getConnection();
    if (!connection) proxyThrowExecuteException(noConnectionText, names.name);

    mzComPtrT<prx_TcStubProxyBase>& stub = stubs_[position];
    if (!stub) {
        KORA_LOG(logTrace, messageOf("Created ", Stub::names.name, " stub !"));
        stub = static_cast<prx_TcStubProxyBase*>(new Stub(connection, owner));
    }
    KORA_LOG(logTrace, messageOf("Returning ", Stub::names.name, " stub !"));
    return static_cast<Stub*>(stub.get());
}

sessionProxyC* containerC::getSessionService() { return stubAt<sessionProxyC>(0); }
datamanagementProxyC* containerC::getDatamanagementService() { return stubAt<datamanagementProxyC>(1); }
finderProxyC* containerC::getFinderService() { return stubAt<finderProxyC>(2); }
workflowProxyC* containerC::getWorkflowService() { return stubAt<workflowProxyC>(3); }
filemanagementProxyC* containerC::getFilemanagementService() { return stubAt<filemanagementProxyC>(4); }
savedqueryProxyC* containerC::getSavedqueryService() { return stubAt<savedqueryProxyC>(5); }
cadDatamanagementProxyC* containerC::getCadDatamanagementService() { return stubAt<cadDatamanagementProxyC>(6); }
cadStructuremanagementProxyC* containerC::getCadStructuremanagementService() {
    return stubAt<cadStructuremanagementProxyC>(7);
}
projectlevelsecurityProxyC* containerC::getProjectlevelsecurityService() {
    return stubAt<projectlevelsecurityProxyC>(8);
}
languageInformationProxyC* containerC::getLanguageInformationService() { return stubAt<languageInformationProxyC>(9); }
