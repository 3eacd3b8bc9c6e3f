#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"

const proxyMethodEntry prx_TcItem::members[] = {
    method<&prx_TcItem::getItemId>("getItemId"),
    method<&prx_TcItem::getRevisionIds>("getRevisionIds"),
    method<&prx_TcItem::hasRevision>("hasRevision"),
    method<&prx_TcItem::getLatestRevisionId>("getLatestRevisionId"),
    method<&prx_TcItem::getRevisions>("getRevisions"),
    method<&prx_TcItem::getItemMaster>("getItemMaster"),
    method<&prx_TcItem::getOwningUser>("getOwningUser"),
    method<&prx_TcItem::getOwningGroup>("getOwningGroup"),
    method<&prx_TcItem::getRevision>("getRevision"),
    {},
};

mzComStringC prx_TcItem::getItemId() {
    return tcToComString(validObject<tcModel::Item>({names.name, "getItemId"})->get_item_id());
}

mzComVariantArrayC prx_TcItem::getRevisionIds() {
    const auto operation = enter("getRevisionIds()");
    mzComVariantArrayC ids;
    for (const objectProxyC& revision : referencesOf("revision_list")) ids << revision->getProperty("item_revision_id");
    return ids;
}

bool prx_TcItem::hasRevision(const mzComStringC& revId) {
    const auto operation = enter("hasRevision(revId)");
    for (const mzComVariantC& element : elementsOf(getRevisionIds())) {
        const mzComStringC id = variantToString(element);
        operation.trace("comparing <", id, ">==<", revId, " .");
        if (id != revId) continue;
        operation.log(logTrace, " -> true.");
        return true;
    }
    operation.log(logTrace, " -> false.");
    return false;
}

mzComStringC prx_TcItem::getLatestRevisionId() {
    const mzComVariantArrayC ids = getRevisionIds();
    return ids.count() > 0 ? variantToString(ids[ids.count() - 1]) : mzComStringC();
}

mzComVariantArrayC prx_TcItem::getRevisions() {
    const auto operation = enter("getRevisions()");
    mzComVariantArrayC revisions;
    for (const objectProxyC& revision : referencesOf("revision_list"))
        revisions << revision->convertTo(prx_TcItemRevision::names.name);
    return revisions;
}

mzComPtrT<prx_TcItemRevision> prx_TcItem::getRevision(const mzComStringC& revId) {
    const auto operation = enter("getRevision(revId)");
    for (const mzComVariantC& element : elementsOf(getRevisions())) {
        const auto revision = variantToProxyPtr<prx_TcItemRevision>(element);
        if (revision->getProperty("item_revision_id").compare(revId, ignoreCase) == 0) return revision;
    }
    return makeProxy<prx_TcItemRevision>({}, api());
}

mzComPtrT<prx_TcWorkspaceObject> prx_TcItem::getItemMaster() {
    const auto operation = enter("getItemMaster()");
    return follow<prx_TcWorkspaceObject>(getItemAutoPtr(), "item_master_tag");
}

mzComPtrT<prx_TcUser> prx_TcItem::getOwningUser() {
    const auto operation = enter("getOwningUser()");
    return follow<prx_TcUser>(getItemAutoPtr(), "owning_user");
}

mzComPtrT<prx_TcGroup> prx_TcItem::getOwningGroup() {
    const auto operation = enter("getOwningGroup()");
    return follow<prx_TcGroup>(getItemAutoPtr(), "owning_group");
}
