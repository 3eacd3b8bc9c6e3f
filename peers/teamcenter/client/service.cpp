// Every operation of the services is one request under its own name.
#include "peers/teamcenter/client/service.h"

#include "peers/teamcenter/client/cadDatamanagementService.h"
#include "peers/teamcenter/client/channel.h"
#include "peers/teamcenter/client/datamanagementService.h"
#include "peers/teamcenter/client/filemanagementService.h"
#include "peers/teamcenter/client/languageinformationService.h"
#include "peers/teamcenter/client/projectlevelsecurityService.h"
#include "peers/teamcenter/client/savedqueryService.h"
#include "peers/teamcenter/client/sessionService.h"
#include "peers/teamcenter/client/structuremanagementService.h"
#include "peers/teamcenter/client/workflowService.h"

namespace Teamcenter::Soa::Client {

std::shared_ptr<Service>& Service::slotOf(Connection* connection, const std::type_info& service) {
    if (!connection) throw RuntimeException("A service needs a connection.");
    return connection->channel_->services[service];
}

} // namespace Teamcenter::Soa::Client

namespace Teamcenter::Services::Core {

SessionService::LoginResponse SessionService::login(const std::string& user, const std::string& password,
                                                    const std::string& group, const std::string& role,
                                                    const std::string& discriminator) {
    auto [loggedIn, data] = channel_->login(false, {user, password, group, role, discriminator});
    return {std::move(loggedIn), std::move(data)};
}

SessionService::LoginResponse SessionService::loginSSO(const std::string& user, const std::string& token,
                                                       const std::string& group, const std::string& role,
                                                       const std::string& discriminator) {
    auto [loggedIn, data] = channel_->login(true, {user, token, group, role, discriminator});
    return {std::move(loggedIn), std::move(data)};
}

ServiceData SessionService::logout() { return channel_->call<ServiceData>("logout", ""); }

void SessionService::refreshPomCache(bool perRequest) {
    channel_->call<ServiceData>("refreshPomCache", "perRequest", perRequest);
}

std::string SessionService::installPolicy(const Soa::Common::ObjectPropertyPolicy& policy) {
    return channel_->call<std::string>("installPolicy", "policy", policy);
}

Response<Soa::Client::Preferences> SessionService::getPreferences(const std::string& scope, const Texts& names) {
    return channel_->call<Response<Soa::Client::Preferences>>("getPreferences", "scope, names", scope, names);
}

Texts SessionService::availableServices() { return channel_->call<Texts>("availableServices", ""); }

Response<SessionInfo> SessionService::sessionInfo() { return channel_->call<Response<SessionInfo>>("sessionInfo", ""); }

ServiceData SessionService::setUserSessionState(const std::vector<NameValue>& pairs) {
    return channel_->call<ServiceData>("setUserSessionState", "pairs", pairs);
}

Response<ModelObjects> SessionService::groupMembership() {
    return channel_->call<Response<ModelObjects>>("groupMembership", "");
}

Response<AutoPtr<ModelObject>> SessionService::sessionGroupMember() {
    return channel_->call<Response<AutoPtr<ModelObject>>>("sessionGroupMember", "");
}

ServiceData DatamanagementService::load(const Texts& uids) { return channel_->call<ServiceData>("load", "uids", uids); }

ServiceData DatamanagementService::unload(const ModelObjects& objects) {
    auto data = channel_->call<ServiceData>("unload", "objects", objects);
    for (const AutoPtr<ModelObject>& object : objects) {
        if (object && data.errors.empty()) channel_->objects.unload(object->getUid());
    }
    return data;
}

ServiceData DatamanagementService::getProperties(const ModelObjects& objects, const Texts& names) {
    return channel_->call<ServiceData>("getProperties", "objects, names", objects, names);
}

ServiceData DatamanagementService::setProperties(const ModelObjects& objects, const PropertyValues& values) {
    return channel_->call<ServiceData>("setProperties", "objects, values", objects, values);
}

ServiceData DatamanagementService::changeOwnership(const std::vector<OwnershipInput>& inputs) {
    return channel_->call<ServiceData>("changeOwnership", "inputs", inputs);
}

Response<std::vector<FoundItem>> DatamanagementService::findByAttributes(const std::vector<ItemSearch>& inputs,
                                                                         int32_t revisionCount,
                                                                         const Texts& relations) {
    return channel_->call<Response<std::vector<FoundItem>>>("findByAttributes", "inputs, revisionCount, relations",
                                                            inputs, revisionCount, relations);
}

Response<std::map<int32_t, std::vector<GeneratedIds>>>
DatamanagementService::generateIds(const std::vector<IdInput>& inputs) {
    return channel_->call<Response<std::map<int32_t, std::vector<GeneratedIds>>>>("generateIds", "inputs", inputs);
}

Response<std::vector<RelatedItem>>
DatamanagementService::itemAndRelated(const std::vector<ItemAndRelatedInput>& inputs) {
    return channel_->call<Response<std::vector<RelatedItem>>>("itemAndRelated", "inputs", inputs);
}

Response<std::vector<ItemOutput>> DatamanagementService::createItems(const std::vector<ItemInput>& inputs,
                                                                     const AutoPtr<ModelObject>& container,
                                                                     const std::string& relationType) {
    return channel_->call<Response<std::vector<ItemOutput>>>("createItems", "inputs, container, relationType", inputs,
                                                             container, relationType);
}

Response<std::vector<FormOutput>> DatamanagementService::createForms(const std::vector<FormInput>& inputs) {
    return channel_->call<Response<std::vector<FormOutput>>>("createForms", "inputs", inputs);
}

Response<std::vector<DatasetOutput>> DatamanagementService::createDatasets(const std::vector<DatasetInput>& inputs) {
    return channel_->call<Response<std::vector<DatasetOutput>>>("createDatasets", "inputs", inputs);
}

Response<std::vector<ObjectOutput>> DatamanagementService::createObjects(const std::vector<ObjectInput>& inputs) {
    return channel_->call<Response<std::vector<ObjectOutput>>>("createObjects", "inputs", inputs);
}

Response<std::map<std::string, ReviseOutput>> DatamanagementService::revise(const std::vector<ReviseInput>& inputs) {
    return channel_->call<Response<std::map<std::string, ReviseOutput>>>("revise", "inputs", inputs);
}

ServiceData DatamanagementService::deleteObjects(const ModelObjects& objects) {
    return channel_->call<ServiceData>("deleteObjects", "objects", objects);
}

Response<std::vector<RelationOutput>> DatamanagementService::createRelations(const std::vector<RelationInput>& inputs) {
    return channel_->call<Response<std::vector<RelationOutput>>>("createRelations", "inputs", inputs);
}

ServiceData DatamanagementService::deleteRelations(const std::vector<RelationInput>& inputs) {
    return channel_->call<ServiceData>("deleteRelations", "inputs", inputs);
}

ServiceData DatamanagementService::moveObjects(const std::vector<MoveInput>& inputs) {
    return channel_->call<ServiceData>("moveObjects", "inputs", inputs);
}

Response<std::vector<ExpandOutput>>
DatamanagementService::expandGRMRelationsForPrimary(const ModelObjects& objects, const ExpandPreferences& preferences) {
    return channel_->call<Response<std::vector<ExpandOutput>>>("expandGRMRelationsForPrimary", "objects, preferences",
                                                               objects, preferences);
}

Response<std::vector<ExpandOutput>>
DatamanagementService::expandGRMRelationsForSecondary(const ModelObjects& objects,
                                                      const ExpandPreferences& preferences) {
    return channel_->call<Response<std::vector<ExpandOutput>>>("expandGRMRelationsForSecondary", "objects, preferences",
                                                               objects, preferences);
}

Response<std::vector<LocalizedValues>>
DatamanagementService::getLocalizedProperties(const std::vector<LocalizedQuery>& inputs) {
    return channel_->call<Response<std::vector<LocalizedValues>>>("getLocalizedProperties", "inputs", inputs);
}

ServiceData DatamanagementService::setLocalizedProperties(const LocalizedValues& input) {
    return channel_->call<ServiceData>("setLocalizedProperties", "input", input);
}

Response<std::map<AutoPtr<Model::ImanFile>, std::string>>
FilemanagementService::getFileReadTickets(const std::vector<AutoPtr<Model::ImanFile>>& files) {
    return channel_->call<Response<std::map<AutoPtr<Model::ImanFile>, std::string>>>("getFileReadTickets", "files",
                                                                                     files);
}

Response<FilemanagementService::Commits>
FilemanagementService::getDatasetWriteTickets(const std::vector<WriteTicketInput>& inputs) {
    return channel_->call<Response<Commits>>("getDatasetWriteTickets", "inputs", inputs);
}

ServiceData FilemanagementService::commitDatasetFiles(const Commits& inputs) {
    return channel_->call<ServiceData>("commitDatasetFiles", "inputs", inputs);
}

ServiceData ProjectlevelsecurityService::assignOrRemoveObjects(const std::vector<ProjectInput>& inputs) {
    return channel_->call<ServiceData>("assignOrRemoveObjects", "inputs", inputs);
}

Response<std::vector<Language>> LanguageinformationService::getLanguages(const std::string& context) {
    return channel_->call<Response<std::vector<Language>>>("getLanguages", "context", context);
}

} // namespace Teamcenter::Services::Core

namespace Teamcenter::Services::Query {

Response<std::vector<SavedQuery>> SavedqueryService::getSavedQueries() {
    return channel_->call<Response<std::vector<SavedQuery>>>("getSavedQueries", "");
}

Response<std::vector<QueryResult>> SavedqueryService::executeSavedQueries(const std::vector<QueryInput>& inputs) {
    return channel_->call<Response<std::vector<QueryResult>>>("executeSavedQueries", "inputs", inputs);
}

} // namespace Teamcenter::Services::Query

namespace Teamcenter::Services::Workflow {

ServiceData WorkflowService::setReleaseStatus(const std::vector<ReleaseInput>& inputs) {
    return channel_->call<ServiceData>("setReleaseStatus", "inputs", inputs);
}

Response<ProcessOutput> WorkflowService::createProcess(bool startImmediately, const std::string& observerKey,
                                                       const std::string& name, const std::string& subject,
                                                       const std::string& description, const ProcessContext& context) {
    return channel_->call<Response<ProcessOutput>>("createProcess",
                                                   "startImmediately, observerKey, name, subject, description, context",
                                                   startImmediately, observerKey, name, subject, description, context);
}

} // namespace Teamcenter::Services::Workflow

namespace Teamcenter::Services::Cad {

Response<std::vector<PartOutput>> DatamanagementService::createOrUpdateParts(const std::vector<PartInput>& inputs,
                                                                             bool overwriteForLastModDate) {
    return channel_->call<Response<std::vector<PartOutput>>>("createOrUpdateParts", "inputs, overwriteForLastModDate",
                                                             inputs, overwriteForLastModDate);
}

Response<std::map<std::string, ChildOutput>>
StructuremanagementService::createOrUpdateRelativeStructure(const std::vector<StructureInput>& inputs,
                                                            const StructurePreferences& preferences) {
    return channel_->call<Response<std::map<std::string, ChildOutput>>>("createOrUpdateRelativeStructure",
                                                                        "inputs, preferences", inputs, preferences);
}

Response<std::vector<OpenOutput>> StructuremanagementService::openStructure(const std::vector<OpenInput>& inputs) {
    return channel_->call<Response<std::vector<OpenOutput>>>("openStructure", "inputs", inputs);
}

} // namespace Teamcenter::Services::Cad
