#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_ProjectlevelsecurityService.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

namespace {

AutoPtr<tcModel::TC_Project> requireProject(const mzComVariantC& value, const operationC& operation) {
    if (const objectProxyC proxy = variantToProxyPtr(value))
        if (auto project = std::dynamic_pointer_cast<tcModel::TC_Project>(proxy->getModelObjectAutoPtr()))
            return project;
    operation.error("dyn_cast from ModelObject to Project failed - throwing ExecuteException !");
    operation.raise("dyn_cast from ModelObject to Project failed !");
}

} // namespace

const proxyMethodEntry projectlevelsecurityProxyC::members[] = {
    method<&projectlevelsecurityProxyC::assignOrRemoveObjects>("assignOrRemoveObjects"),
    {},
};
const proxyAutoRegisterT<projectlevelsecurityProxyC> projectlevelsecurityRegistration;

int32_t projectlevelsecurityProxyC::assignOrRemoveObjects(const mzComVariantArrayC& projects,
                                                          const mzComVariantArrayC& objectsToAssign,
                                                          const mzComVariantArrayC& objectsToRemove) {
    const auto operation = enter("assignOrRemoveObjects(projects, objectsToAssign, objectsToRemove)");
    Teamcenter::Services::Core::ProjectInput input;
    for (const mzComVariantC& project : elementsOf(projects))
        input.projects.push_back(requireProject(project, operation));
    input.objectsToAssign = scriptInputC(objectsToAssign, operation, "objectsToAssign").objects();
    input.objectsToRemove = scriptInputC(objectsToRemove, operation, "objectsToRemove").objects();

    operation.trace("calling assignOrRemoveObjects on ProjectlevelsecurityService stub!");
    ServiceData data;
    try {
        data = service().assignOrRemoveObjects({input});
    } catch (...) {
        operation.error("catched(...) throwing ExecuteException !");
        operation.raiseInstead("assignOrRemoveObjects-Service-Request failed. (...) !");
    }
    checkPartialErrors(operation, data);
    operation.trace("call assignOrRemoveObjects on ProjectsecuritylevelService stub succeeded !");
    return 1;
}
