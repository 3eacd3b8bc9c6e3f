// Revising an item, and reading in one request all that belongs to its revisions.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"

using namespace Teamcenter::Services::Core;

namespace {

constexpr int32_t ignoredReviseError = 214124;

[[noreturn]] void refuseItemFilters(const operationC& operation, const char* rule) {
    operation.error("parameter <itemFiltersDict> ", rule);
    operation.raise("The parameter <itemFiltersDict> ", rule);
}

ItemAndRelatedInput relatedInputOf(const scriptRecordC& data, const operationC& operation) {
    ItemAndRelatedInput input{.item = {.byAttributes = true},
                              .revision = {.mode = 1, .byId = true, .limit = 1000},
                              .dataset = {.filter = {.byName = false, .mode = 1}}};
    input.bvrTypeNames = tcTextsOf(data["bvrTypeNames"].list());
    for (const scriptRecordC& filter : data["DatasetFilters"].records())
        input.dataset.filter.relations.push_back(
            {filter["relationTypeName"].tcText(), filter["datasetTypeName"].tcText()});
    for (const scriptRecordC& filter : data["NamedReferenceFilters"].records())
        input.dataset.namedReferences.push_back({filter["namedReference"].tcText(), filter["ticket"].flag(onlyTrue)});

    if (!data.has("ItemFilters")) refuseItemFilters(operation, "is mandatory!");
    input.item.attributes = data["ItemFilters"].record().pairs();
    if (input.item.attributes.empty()) refuseItemFilters(operation, "must contain at least one entry!");

    input.revision.revisionId = data["ItemRevisionFilter"].record()["itemRevisonId"].tcText();
    return input;
}

// Turns each kind of record in an answer into its dictionary.
struct resultWriterS {
    const prx_TcAPI& api;

    scriptDictionaryC operator()(const RelatedReference& output) const {
        scriptDictionaryC result = dictionaryWith({{"NamedReference", makeProxy<prx_TcModelObject>(output.object, api)},
                                                   {"namedReferenceName", tcToComString(output.namedReferenceName)}},
                                                  textCompare);
        if (!output.ticket.empty()) dictionaryAdd(result, "ticket", tcToComString(output.ticket));
        return result;
    }

    scriptDictionaryC operator()(const RelatedDataset& output) const {
        return dictionaryWith({{"Dataset", makeProxy<prx_TcDataset>(output.dataset, api)},
                               {"relationTypeName", tcToComString(output.relationTypeName)},
                               {"NamedReferences", arrayWith(output.namedReferences, *this)}},
                              textCompare);
    }

    scriptDictionaryC operator()(const RelatedView& output) const {
        return dictionaryWith({{"BVR", makeProxy<prx_TcPSBOMViewRevision>(output.bvr, api)},
                               {"viewTypeName", tcToComString(output.viewTypeName)}},
                              textCompare);
    }

    scriptDictionaryC operator()(const RelatedRevision& output) const {
        return dictionaryWith({{"ItemRevision", makeProxy<prx_TcItemRevision>(output.revision, api)},
                               {"BVRS", arrayWith(output.bvrs, *this)},
                               {"Datasets", arrayWith(output.datasets, *this)}},
                              textCompare);
    }

    scriptDictionaryC operator()(const RelatedItem& output) const {
        return dictionaryWith(
            {{"Item", makeProxy<prx_TcItem>(output.item, api)}, {"ItemRevisions", arrayWith(output.revisions, *this)}},
            textCompare);
    }

    scriptDictionaryC operator()(const RevisedObject& output) const {
        return dictionaryWith({{"Action", output.action},
                               {"IsSecondary", int32_t(output.isSecondary)},
                               {"RelatedObject", makeProxy<prx_TcModelObject>(output.object, api)}});
    }

    scriptDictionaryC operator()(const ReviseOutput& output) const {
        return dictionaryWith({{"NewItemRevision", makeProxy<prx_TcItemRevision>(output.newRevision, api)},
                               {"RelatedObjects", arrayWith(output.relatedObjects, *this)}});
    }
};

DeepCopyInput deepCopyOf(const scriptRecordC& data) {
    const auto mandatory = [&](const char* key) { return data.mandatory(key, "DeepCopyInfo"); };
    DeepCopyInput copy;
    copy.action = mandatory("Action").integer();
    copy.copyRelations = mandatory("CopyRelations").flag(onlyTrue);
    copy.isRequired = mandatory("IsRequired").flag(onlyTrue);
    copy.isTargetPrimary = mandatory("IsTargetPrimary").flag(onlyTrue);
    copy.newName = data["NewName"].tcText();
    copy.otherSideObject = mandatory("OtherSideObject").object();
    copy.relationTypeName = mandatory("RelationTypeName").tcText();
    return copy;
}

MasterFormInput masterFormOf(const scriptRecordC& data) {
    MasterFormInput master;
    master.form = data.optionalObject<tcModel::Form>("FormReference");
    for (const auto& property : data["Properties"].record().entries())
        master.properties.push_back({property.tcKey(), tcTextsOf(property.value.values())});
    return master;
}

ReviseInput reviseInputOf(const scriptRecordC& data, const operationC& operation) {
    ReviseInput input{.clientId = comToTcString(operation.source())};
    input.baseRevision = std::dynamic_pointer_cast<tcModel::ItemRevision>(data.mandatory("ItemRevision").object());
    input.deepCopies = convertRecords(data["DeepCopyInfo"], deepCopyOf);
    input.description = data["Description"].tcText();
    input.name = data["Name"].tcText();
    input.revisionId = data["RevisionId"].tcText();
    input.masterForm = masterFormOf(data["MasterFormData"].record());
    return input;
}

} // namespace

mzComVariantArrayC datamanagementProxyC::getItemAndRelatedObjects(const scriptArrayC& data) {
    const auto operation = enter("getItemAndRelatedObjects(data)");
    const auto inputs = convertRecords({data, operation, "data"}, relatedInputOf, operation);

    const auto response = service().itemAndRelated(inputs);
    checkPartialErrors(operation, response.serviceData);
    const resultWriterS write{api()};
    mzComVariantArrayC items;
    for (const RelatedItem& output : response.output) items << write(output);
    return items;
}

scriptDictionaryC datamanagementProxyC::revise(const scriptDictionaryC& reviseData) {
    const auto operation = enter("revise(reviseData)");
    const ReviseInput input = reviseInputOf({reviseData, operation}, operation);

    const auto response = service().revise({input});
    checkPartialErrors(operation, response.serviceData, throwMode, true, {ignoredReviseError});
    const auto entry = response.output.find(input.clientId);
    if (response.output.size() != 1 || entry == response.output.end() || !entry->second.newRevision)
        operation.fail("Teamcenter did not return a valid revise response!");
    return resultWriterS{api()}(entry->second);
}
