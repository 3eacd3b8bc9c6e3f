#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "ifaces/teamcenter/libs/api/settings.h"

const proxyMethodEntry prx_TcItemRevision::members[] = {
    method<&prx_TcItemRevision::getDatasets>("getDatasets"),
    method<&prx_TcItemRevision::getItemRevisionMaster>("getItemRevisionMaster"),
    method<&prx_TcItemRevision::getPSBomViewRevisions>("getPSBomViewRevisions"),
    method<&prx_TcItemRevision::getDataset>("getDataset"),
    method<&prx_TcItemRevision::getDatasets1>("getDatasets"),
    method<&prx_TcItemRevision::getItem>("getItem"),
    method<&prx_TcItemRevision::getPSChildren>("getPSChildren"),
    method<&prx_TcItemRevision::getItemRevisionId>("getItemRevisionId"),
    {},
};

mzComVariantArrayC prx_TcItemRevision::getDatasets() {
    const auto operation = enter("getDatasets()");
    mzComStringC relations =
        readTcCoreIfaceSetting("TEAMCENTER_REFERENCE_NAMES", "ITEM_REVISION_TO_DATASET_REFERENCE_TYPE_NAMES", "");
    mzComVariantArrayC datasets;
    for (mzComStringC relation = relations.takeToken(","); !relation.isEmpty(); relation = relations.takeToken(","))
        for (const objectProxyC& related : referencesOf(relation))
            if (const modelObjectC object = related->getModelObjectAutoPtr(); isKindOf(*object, "Dataset"))
                datasets << makeProxy<prx_TcDataset>(object, api());
    return datasets;
}

mzComVariantArrayC prx_TcItemRevision::getDatasets1(const mzComVariantArrayC& datasetTypeNames) {
    const auto operation = enter("getDatasets1(datasetTypeNames)");
    std::vector<mzComStringC> typeNames;
    for (const scriptInputC& typeName : scriptInputC(datasetTypeNames, operation, "datasetTypeNames").list())
        typeNames.push_back(typeName.text());
    mzComVariantArrayC datasets;
    for (const mzComVariantC& element : elementsOf(getDatasets())) {
        const objectProxyC dataset = variantToProxyPtr(element);
        for (const mzComStringC& typeName : typeNames)
            if (dataset->isOfType(typeName, true)) datasets << dataset->convertToAuto();
    }
    return datasets;
}

mzComPtrT<prx_TcDataset> prx_TcItemRevision::getDataset(const mzComStringC& datasetType) {
    const auto operation = enter("getDataset(datasetType)");
    for (const mzComVariantC& element : elementsOf(getDatasets())) {
        const auto dataset = variantToProxyPtr<prx_TcDataset>(element);
        if (dataset->isOfType(datasetType, true)) return dataset;
    }
    return makeProxy<prx_TcDataset>({}, api());
}

mzComPtrT<prx_TcWorkspaceObject> prx_TcItemRevision::getItemRevisionMaster() {
    const auto operation = enter("getItemRevisionMaster()");
    return follow<prx_TcWorkspaceObject>(getItemRevisionAutoPtr(), "item_master_tag");
}

mzComVariantArrayC prx_TcItemRevision::getPSBomViewRevisions() {
    const auto operation = enter("getPSBomViewRevisions()");
    const modelObjectsC objects = fetch(getItemRevisionAutoPtr(), "structure_revisions").getModelObjectArrayValue();
    operation.trace("itemRev contains ", objects.size(), " bvrs.");
    mzComVariantArrayC views;
    for (const modelObjectC& object : objects) {
        const auto view = makeProxy<prx_TcPSBOMViewRevision>(object, api());
        if (isTracing()) operation.trace("adding a bvr to retArray : ", view->nameForTrace(), ".");
        views << view;
    }
    operation.trace("found ", views.count(), " bvrs in the ItemRevision -> returning them.");
    return views;
}

mzComPtrT<prx_TcItem> prx_TcItemRevision::getItem() {
    const auto operation = enter("getItem()");
    try {
        if (const auto revision = getItemRevisionAutoPtr())
            return makeProxy<prx_TcItem>(revision->get_items_tag(), api());
    } catch (...) {
        // The item did not come along with the revision.
    }
    const mzComStringC itemId = getProperty("item_id");
    return api().getStubContainer()->getDatamanagementService()->getItemById(itemId);
}

mzComVariantC prx_TcItemRevision::getPSChildren() {
    const auto operation = enter("getPSChildren()");
    return getPropertyByType2("ps_children", "ModelObjectVector");
}

mzComStringC prx_TcItemRevision::getItemRevisionId() {
    return tcToComString(validObject<tcModel::ItemRevision>({names.name, "getItemRevisionId"})->get_item_revision_id());
}
