#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Cad_StructuremanagementService.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "ifaces/teamcenter/libs/api/settings.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

using namespace Teamcenter::Services::Cad;

namespace {

ClassAttributes classAttributesOf(const scriptRecordC& supportingClass) {
    return {.topLineAttrThatRefersToObject = supportingClass["topLineAttrThatRefersToObject"].tcText(),
            .attributes = supportingClass["attributes"].record().attributes()};
}

ParentInput parentOf(const scriptRecordC& parent) {
    return {.clientId = parent["clientId"].tcText(),
            .complete = parent["complete"].flag(onlyTrue),
            .bomViewTypeName = parent["bomViewTypeName"].tcText(),
            .parent = parent.optionalObject("parent"),
            .changeContext = parent.optionalObject("changeContext"),
            .lastModifiedofBVR = parent["lastModifiedofBVR"].date(),
            .precise = parent["precise"].flag(onlyTrue),
            .supportingClassAttrs = convertRecords(parent["supportingClassAttrs"], classAttributesOf)};
}

std::vector<double> numbersOf(const scriptInputC& list) {
    std::vector<double> numbers;
    for (const scriptInputC& element : list.list()) numbers.push_back(element.number());
    return numbers;
}

ChildInput childOf(const scriptRecordC& child) {
    return {.clientId = child["clientId"].tcText(),
            .cadOccId = child["cadOccId"].tcText(),
            .child = child.has("child") ? child["child"].object() : nullptr,
            .occurrence = {.attributes = child["attributes"].record().pairs(),
                           .asRequired = child["asRequired"].flag(onlyTrue),
                           .occTransform = numbersOf(child["occTransform"]),
                           .occNotes = child["occNotes"].record().pairs()}};
}

StructurePreferences preferencesOf(const scriptRecordC& preferences) {
    return {.overwriteForLastModDate = preferences["overwriteForLastModDate"].flag(onlyTrue),
            .continueOnError = preferences["continueOnError"].flag(onlyTrue),
            .bomViewTypeName = preferences["bomViewTypeName"].tcText(),
            .cadOccIdAttrName = preferences["cadOccIdAttrName"].tcText(),
            .objectTypes = tcTextsOf(preferences["objectTypes"].list())};
}

mzComStringC textProperty(datamanagementProxyC& data, const modelObjectC& object, const char* name) {
    return tcToComString(data.getPropertyByObj(object, name)->getStringValue());
}

// Empty when the line cannot be read or leads to no part.
objectProxyC partOfLine(datamanagementProxyC& data, const modelObjectC& line, bool precise) {
    try {
        const mzComPtrT<prx_TcItem> item = data.getItemById(textProperty(data, line, "bl_item_item_id"));
        if (!item || !item->isValid()) return {};
        if (!precise) return item.get();

        const modelObjectC used = data.getPropertyByObj(line, "bl_revision")->getModelObjectValue();
        const mzComPtrT<prx_TcItemRevision> revision = item->getRevision(textProperty(data, used, "item_revision_id"));
        return revision->isValid() ? revision.get() : nullptr;
    } catch (const givenUpExecuteExceptionC&) {
        throw;
    } catch (...) {
        return {};
    }
}

void reportInaccessibleLine(datamanagementProxyC& data, const modelObjectC& revision, size_t index,
                            const operationC& operation) {
    const mzComStringC itemId = textProperty(data, revision, "item_id");
    const mzComStringC message = messageOf("Exception on accessing BOM line #", index, " of ItemRevision <", itemId,
                                           "/", textProperty(data, revision, "item_revision_id"),
                                           "> - assuming unsupported object type or access violation!");
    KORA_LOG(logError, message);
    if (readDllSetting("ignore_inaccessible_bom_entry_errors", "0") != "1") operation.raise(message);
}

} // namespace

const proxyMethodEntry cadStructuremanagementProxyC::members[] = {
    method<&cadStructuremanagementProxyC::createOrUpdateRelativeStructure>("createOrUpdateRelativeStructure"),
    method<&cadStructuremanagementProxyC::getReferencedParts>("getReferencedParts"),
    method<&cadStructuremanagementProxyC::getRootBOMLine>("getRootBOMLine"),
    {},
};
const proxyAutoRegisterT<cadStructuremanagementProxyC> cadStructuremanagementRegistration;

scriptDictionaryC cadStructuremanagementProxyC::createOrUpdateRelativeStructure(const scriptDictionaryC& parentInfo,
                                                                                const scriptArrayC& childInfo,
                                                                                const scriptDictionaryC& prefInfo) {
    const auto operation = enter("createOrUpdateRelativeStructure(parentInfo, childInfo, prefInfo)");
    if (!hasTextCompare(parentInfo) || !hasTextCompare(prefInfo)) {
        setTcLastErrorText("The CompareMode of the provided dictionary must be set to 1 !");
        operation.fail("The CompareMode of the provided dictionaries must be set to 1 !");
    }

    StructureInput structure{.parent = parentOf({parentInfo, operation})};
    const scriptInputC children(childInfo, operation, "childInfo");
    // A script variable is an object whatever it holds, and no children may mean that all occurrences go.
    if (children.isBlank()) children.refuse("a list");
    std::vector<std::string> clientIds;
    for (const scriptRecordC& child : children.records()) {
        structure.children.push_back(childOf(child));
        if (child.has("clientId")) clientIds.push_back(structure.children.back().clientId);
    }
    const StructurePreferences preferences = preferencesOf({prefInfo, operation});

    auto response = service().createOrUpdateRelativeStructure({std::move(structure)}, preferences);
    checkPartialErrors(operation, response.serviceData);

    // The dictionary refuses a client id that it has already, and a child without an answer gets an empty proxy.
    scriptDictionaryC occurrences = dictionaryWith({}, textCompare);
    for (const std::string& clientId : clientIds)
        dictionaryAdd(occurrences, tcToComString(clientId),
                      makeProxy<prx_TcModelObject>(response.output[clientId].occurrence, api()));
    return occurrences;
}

mzComVariantArrayC cadStructuremanagementProxyC::getReferencedParts(const mzComPtrT<prx_TcItemRevision>& itemRevision,
                                                                    bool keepMultiOccurrences) {
    const auto operation = enter("getReferencedParts(itemRevision, keepMultiOccurrences)");
    const modelObjectC top = openTopLine(itemRevision, operation);
    datamanagementProxyC& data = *stubs().getDatamanagementService();
    const modelObjectsC lines = data.getPropertyByObj(top, "bl_all_child_lines")->getModelObjectArrayValue();
    const bool precise = data.getPropertyByObj(top, "bl_is_precise")->getBoolValue();

    mzComVariantArrayC parts;
    std::set<mzComStringC> seen;
    for (size_t i = 0; i < lines.size(); ++i) {
        const objectProxyC part = partOfLine(data, lines[i], precise);
        if (!part)
            reportInaccessibleLine(data, itemRevision->getModelObjectAutoPtr(), i, operation);
        else if (keepMultiOccurrences || seen.insert(part->getUID()).second)
            parts << part->convertToAuto();
    }
    return parts;
}

mzComPtrT<prx_TcModelObject>
cadStructuremanagementProxyC::getRootBOMLine(const mzComPtrT<prx_TcItemRevision>& itemRevision) {
    const auto operation = enter("getRootBOMLine(itemRevision)");
    return makeProxy<prx_TcModelObject>(openTopLine(itemRevision, operation), api());
}

modelObjectC cadStructuremanagementProxyC::openTopLine(const mzComPtrT<prx_TcItemRevision>& itemRevision,
                                                       const operationC& operation) {
    const OpenInput input{.itemRevision = itemRevision->getItemRevisionAutoPtr()};
    const auto response = service().openStructure({input});
    if (!response.output.empty() && response.output.front().topLine) return response.output.front().topLine;

    // Partial errors count only where they explain a missing structure.
    checkPartialErrors(operation, response.serviceData);
    operation.fail(operation.name(), " failed. (empty response) !");
}
