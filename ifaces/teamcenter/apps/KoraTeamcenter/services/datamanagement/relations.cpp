// Relating objects, and finding those on the other side of an object's relations.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"

namespace {

std::string userIdOf(datamanagementProxyC& datamanagement) {
    const AutoPtr<tcModel::User> user = datamanagement.api().getUser();
    try {
        return user->get_user_id();
    } catch (const tcExceptions::NotLoadedException&) {
        // The script has unloaded its own user.
        return datamanagement.getPropertyByObj(user, "user_id")->getStringValue();
    }
}

bool isSide(const mzComStringC& word) {
    return word.compare("primary", ignoreCase) == 0 || word.compare("secondary", ignoreCase) == 0;
}

} // namespace

auto datamanagementProxyC::relationRecords(const operationC& operation, const objectProxyC& primary,
                                           const mzComStringC& relationType, const mzComVariantArrayC& objects)
    -> std::optional<relationRecordsC> {
    const std::optional<modelObjectsC> secondaries = scriptInputC(objects, operation, "objects").objectsOrNothing();
    if (!secondaries) return std::nullopt;

    const std::string idStart = comToTcString(operation.name()) + "(obj#: ";
    const std::string idEnd = ", user=" + userIdOf(*this) + ")";
    const std::string type = comToTcString(relationType);
    relationRecordsC records;
    for (const modelObjectC& secondary : *secondaries)
        records.push_back({.clientId = idStart + std::to_string(records.size()) + idEnd,
                           .relationType = type,
                           .primaryObject = primary->getWorkspaceObjectAutoPtr(),
                           .secondaryObject = secondary});
    return records;
}

bool datamanagementProxyC::createRelation(const mzComVariantArrayC& objects, const objectProxyC& relateTo,
                                          const mzComStringC& relationType) {
    const auto operation = enter("createRelation(objects, relateTo, relationType)");
    const modelObjectC primary = scriptInputC(relateTo, operation, "relateTo").object();
    operation.trace("relateTo=", primary->getUid(), ".");
    const auto records = relationRecords(operation, relateTo, relationType, objects);
    if (!records) return false;
    for (const auto& record : *records)
        operation.trace("adding ", record.secondaryObject->getUid(), "-relation to relVec.");

    operation.trace("calling createRelations on the stub.");
    const auto response = service().createRelations(*records);
    if (!checkPartialErrors(operation, response.serviceData, logMode)) return false;
    if (response.output.size() != records->size()) {
        operation.error("less or more relations than input objects were created.");
        return false;
    }
    operation.trace(records->size(), " relations successfully created.");
    return true;
}

mzComVariantArrayC datamanagementProxyC::getAllDirectSubObjects(const objectProxyC& object, const mzComStringC& type) {
    const auto operation = enter("getAllDirectSubObjects(object, type)");
    if (isSide(type)) scriptInputC(object, operation, "object").object();
    mzComVariantArrayC proxies;
    for (const modelObjectC& related : getAllDirectSubObjectsInternal(object->getModelObjectAutoPtr(), type))
        proxies << makeProxy<prx_TcModelObject>(related, api());
    return proxies;
}

modelObjectsC datamanagementProxyC::getAllDirectSubObjectsInternal(const modelObjectC& object,
                                                                   const mzComStringC& type) {
    const auto frame = enter("getAllDirectSubObjectsInternal(object, type)");
    const auto operation = named("getAllDirectSubObjects");
    if (!isSide(type)) return {};
    const bool primary = type.compare("primary", ignoreCase) == 0;

    const Teamcenter::Services::Core::ExpandPreferences anyRelation{.expandRevisions = true, .filters = {{}}};
    operation.trace("call expandGRMRelationsFor", primary ? "Primary" : "Secondary", "...");
    const auto response = primary ? service().expandGRMRelationsForPrimary({object}, anyRelation)
                                  : service().expandGRMRelationsForSecondary({object}, anyRelation);
    checkPartialErrors(operation, response.serviceData);

    modelObjectsC found;
    for (const auto& output : response.output) {
        for (const auto& relation : output.relations) {
            for (const modelObjectC& related : relation.objects) {
                found.push_back(related);
                if (related)
                    operation.trace("adding: type=", related->getType()->getName(), " relation=", relation.relationName,
                                    ".");
            }
        }
    }
    return found;
}
