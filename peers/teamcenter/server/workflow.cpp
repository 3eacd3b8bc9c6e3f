// Release status and workflow processes. A process is kept as it was started; nobody works on it.
#include "peers/teamcenter/server/call.h"

namespace Teamcenter {
namespace {

// Adds the status objects that `object` loses to `dropped`. Where no existing status is named, all are meant.
void changeStatus(callC& call, objectS& object, const messageC& option, objectSetS& dropped) {
    enum { append, remove, rename, replace };
    databaseC& database = call.database;
    const int64_t operation = option["operation"].integer();
    const std::string& existing = option["existingStatus"].text();
    if (operation < append || operation > replace || (operation != remove && option["newStatus"].text().empty()))
        throw refusalS{refusalE::badValue, "The operation or the new status is missing."};

    objectsS kept;
    bool found = false;
    for (objectS* status : database.targets(object, "release_status_list")) {
        const bool meant = operation != append && (existing.empty() || database.text(*status, "name") == existing);
        found |= meant;
        if (meant && operation == rename) database.set(*status, "name", option["newStatus"]);
        if (meant && operation != rename)
            dropped.insert(status);
        else
            kept.push_back(status);
    }
    if (!found && operation != append && !existing.empty())
        throw refusalS{refusalE::noSuchObject, "The object has no status '" + existing + "'."};
    if (operation == append || operation == replace)
        kept.push_back(&call.create("ReleaseStatus", {}, {{"name", option["newStatus"]}}));
    database.set(object, "release_status_list", listOf(uidsOf(kept)));
}

messageC setReleaseStatus(callC& call) {
    for (const messageC& input : call.in["inputs"].list()) {
        call.each(input["objects"], [&](const messageC& uid) {
            objectS& object = call.database.get(uid, "WorkspaceObject");
            objectSetS dropped;
            for (const messageC& option : input["options"].list()) changeStatus(call, object, option, dropped);
            for (objectS* status : dropped) call.database.remove(*status);
            call.updated.push_back(object.uid);
            return messageC();
        });
    }
    return {};
}

messageC createProcess(callC& call) {
    const messageC& context = call.in["context"];
    const std::string& templateName = context["processTemplate"].text();
    const objectsS templates = call.database.search("EPMTaskTemplate", {{"template_name", templateName}});
    if (templates.size() != 1)
        throw refusalS{refusalE::noSuchObject, "There is no process template '" + templateName + "'."};

    const char* state = call.in["startImmediately"].flag() ? "Started" : "Pending";
    const objectS& process = call.create("EPMJob", {},
                                         {{"object_name", call.in["name"]},
                                          {"object_desc", call.in["description"]},
                                          {"subject", call.in["subject"]},
                                          {"state", state},
                                          {"process_template", templates.front()->uid},
                                          {"deadline", context["deadline"]},
                                          {"attachments", context["attachments"]}});
    return {{"key", process.uid}, {"name", call.in["name"]}, {"state", state}, {"processTemplate", templateName}};
}

constexpr operationS operations[] = {
    {"setReleaseStatus", setReleaseStatus},
    {"createProcess", createProcess},
};

} // namespace

constinit const std::span<const operationS> workflowOperations = operations;

} // namespace Teamcenter
