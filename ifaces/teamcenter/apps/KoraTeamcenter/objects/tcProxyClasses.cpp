#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"

#include "libs/KoraCore/loader/proxy/proxyFactory.h"

#include <unordered_set>

namespace {

template<class... T>
using registrationsT = std::tuple<proxyAutoRegisterT<T>...>;

const registrationsT<prx_TcClassProxyBase, prx_TcDataset, prx_TcFolder, prx_TcGroup, prx_TcImanFile, prx_TcItem,
                     prx_TcItemRevision, prx_TcModelObject, prx_TcPSBOMView, prx_TcPSBOMViewRevision, prx_TcUser,
                     prx_TcWorkspaceObject>
    registrations;

} // namespace

const proxyMethodEntry prx_TcUser::members[] = {
    method<&prx_TcUser::getDefaultGroup>("getDefaultGroup"),
    {},
};

mzComPtrT<prx_TcGroup> prx_TcUser::getDefaultGroup() {
    const auto operation = enter("getDefaultGroup()");
    return follow<prx_TcGroup>(getUserAutoPtr(), "default_group");
}

const proxyMethodEntry prx_TcPSBOMViewRevision::members[] = {
    method<&prx_TcPSBOMViewRevision::getPsBomView>("getPsBomView"),
    method<&prx_TcPSBOMViewRevision::getChildItems>("getChildItems"),
    {},
};

mzComPtrT<prx_TcPSBOMView> prx_TcPSBOMViewRevision::getPsBomView() {
    const auto operation = enter("getPsBomView()");
    return follow<prx_TcPSBOMView>(getPSBOMViewRevisionAutoPtr(), "bom_view");
}

mzComVariantArrayC prx_TcPSBOMViewRevision::getChildItems(bool keepDuplicates) {
    const auto operation = enter("getChildItems(keepDuplicates)");
    const modelObjectsC occurrences =
        fetch(getPSBOMViewRevisionAutoPtr(), "bvr_occurrences").getModelObjectArrayValue();
    mzComVariantArrayC children;
    std::unordered_set<std::string> seen;
    for (size_t i = 0; i < occurrences.size(); ++i) {
        const modelObjectC child = fetch(occurrences[i], "child_item").getModelObjectValue();
        // Left out, it would make a part of the structure look like the whole.
        if (!child) operation.fail("The child item of occurrence #", i, " is inaccessible!");
        if (keepDuplicates || seen.insert(child->getUid()).second) children << makeFittingProxy(child, api());
    }
    return children;
}
