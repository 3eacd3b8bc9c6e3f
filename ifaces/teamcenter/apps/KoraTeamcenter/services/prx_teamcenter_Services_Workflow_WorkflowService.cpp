#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Workflow_WorkflowService.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

using namespace Teamcenter::Services::Workflow;

namespace {

[[noreturn]] void raiseFailed(const operationC& operation, const auto&... reason) {
    operation.raise(operation.name(), " on ", workflowProxyC::names.name, " failed ", reason..., " !");
}

int32_t releaseOperationCode(const mzComStringC& name, const operationC& operation) {
    int32_t code = 0;
    for (const char* known : {"Append", "Delete", "Rename", "Replace"}) {
        if (name.compare(known, ignoreCase) == 0) return code;
        ++code;
    }
    operation.error("operation (", name, ") is illegal");
    raiseFailed(operation, ": parameter operation has illegal value:", name);
}

// Gives the values of a process's context in the client's form, and traces those that are set.
struct contextFieldsS {
    const operationC& operation;

    template<std::integral Number>
    Number number(const char* field, Number value) const {
        operation.trace(field, "=", value);
        return value;
    }
    std::string text(const char* field, const mzComStringC& value) const {
        operation.trace(field, "=", value);
        return comToTcString(value);
    }
    std::string optionalText(const char* field, const mzComStringC& value) const {
        return value.isEmpty() ? std::string() : text(field, value);
    }
    std::vector<std::string> texts(const char* field, const mzComVariantArrayC& list) const {
        std::vector<std::string> values = tcTextsOf(scriptInputC(list, operation, field).list());
        for (const std::string& value : values) operation.trace(field, ".add ", value);
        return values;
    }
    std::vector<int32_t> numbers(const char* field, const mzComVariantArrayC& list) const {
        std::vector<int32_t> values;
        for (const scriptInputC& element : scriptInputC(list, operation, field).list()) {
            values.push_back(element.integer());
            operation.trace(field, ".add ", values.back());
        }
        return values;
    }
};

} // namespace

const proxyMethodEntry workflowProxyC::members[] = {
    method<&workflowProxyC::setReleaseStatus>("setReleaseStatus"),
    method<&workflowProxyC::createProcessInstance>("createProcessInstance"),
    {},
};
const proxyAutoRegisterT<workflowProxyC> workflowRegistration;

bool workflowProxyC::setReleaseStatus(const mzComStringC& newReleaseType, const mzComStringC& operationName,
                                      const mzComStringC& oldReleaseType, const mzComVariantArrayC& objects) {
    const auto operation = enter("setReleaseStatus(newReleaseType, operation, oldReleaseType, objects)");
    ReleaseInput input;
    input.options = {
        {comToTcString(newReleaseType), releaseOperationCode(operationName, operation), comToTcString(oldReleaseType)}};
    for (const modelObjectC& object : scriptInputC(objects, operation, "objects").objects())
        input.objects.push_back(makeProxy<prx_TcModelObject>(object, api())->getWorkspaceObjectAutoPtr());

    operation.trace("calling the method on the stub.");
    try {
        checkPartialErrors(operation, service().setReleaseStatus({input}));
    } catch (const tcExceptions::ServiceException& refusal) {
        operation.error("catched ServiceException throwing ExecuteException ", refusal.getMessage());
        raiseFailed(operation, "(ServiceException : ", refusal.getMessage(), ")");
    }
    operation.log(logTrace, " :: call setReleaseStatus on WorkflowService stub succeeded !");
    return true;
}

mzComVariantArrayC workflowProxyC::createProcessInstance(
    bool startImmediately, const mzComStringC& observerKey, const mzComStringC& name, const mzComStringC& subject,
    const mzComStringC& description, const mzComStringC& processTemplate, const mzComStringC& processOwner,
    const mzComVariantArrayC& attachmentTypes, const mzComVariantArrayC& attachmentList, const mzComStringC& deadline,
    const mzComStringC& container, const mzComStringC& relationType, const mzComStringC& processAssignmentList,
    const mzComVariantArrayC& processResources, const mzComStringC& dependencyTask, bool subscribeToEvents,
    const mzComVariantArrayC& subscriptionEventList, const mzComStringC& remoteParent,
    const mzComStringC& remoteParentAppGuid, const mzComStringC& remoteParentURL) {
    const auto operation =
        enter("createProcessInstance(startImmediately, observerKey, name, subject, description, processTemplate, "
              "processOwner, attachmentTypes, attachmentList, deadline, container, relationType, "
              "processAssignmentList, processResources, dependencyTask, subscribeToEvents, subscriptionEventList, "
              "remoteParent, remoteParentAppGuid, remoteParentURL)");
    if (attachmentTypes.count() != attachmentList.count()) {
        operation.error("attachmentTypes.size() != attachmentList.size() !");
        raiseFailed(operation, ": attachmentTypes.size() != attachmentList.size()");
    }

    const contextFieldsS fields{operation};
    ProcessContext context;
    context.attachmentCount = fields.number("attachmentCount", int32_t(attachmentList.count()));
    context.attachments = fields.texts("attachments", attachmentList);
    context.attachmentTypes = fields.numbers("attachmentTypes", attachmentTypes);
    context.container = fields.optionalText("container", container);
    if (!deadline.isEmpty()) context.deadline = Teamcenter::Services::DateTime(fields.text("deadline", deadline));
    context.dependencyTask = fields.optionalText("dependencyTask", dependencyTask);
    context.processAssignmentList = fields.optionalText("processAssignmentList", processAssignmentList);
    context.processOwner = fields.optionalText("processOwner", processOwner);
    context.processResources = fields.texts("processResources", processResources);
    context.processTemplate = fields.text("processTemplate", processTemplate);
    context.relationType = fields.optionalText("relationType", relationType);
    context.remoteParent = fields.optionalText("remoteParent", remoteParent);
    context.remoteParentAppGuid = fields.optionalText("remoteParentAppGuid", remoteParentAppGuid);
    context.remoteParentURL = fields.optionalText("remoteParentURL", remoteParentURL);
    context.subscribeToEvents = fields.number("subscribeToEvents", subscribeToEvents);
    context.subscriptionEventCount = fields.number("subscriptionEventCount", int32_t(subscriptionEventList.count()));
    context.subscriptionEventList = fields.texts("subscriptionEventList", subscriptionEventList);

    const auto response = service().createProcess(startImmediately, comToTcString(observerKey), comToTcString(name),
                                                  comToTcString(subject), comToTcString(description), context);
    checkPartialErrors(operation, response.serviceData);
    const modelObjectsC& created = response.serviceData.getCreatedObjs();
    if (created.size() != 1 || !created.front()) {
        operation.error("no valid process created. (createdObjects.size=", created.size(), ").");
        raiseFailed(operation, ": No valid process created");
    }

    const ProcessOutput& process = response.output;
    return mzComVariantArrayC::of(makeProxy<prx_TcModelObject>(created.front(), api()), tcToComString(process.key),
                                  tcToComString(process.name), tcToComString(process.processTemplate),
                                  tcToComString(process.state));
}
