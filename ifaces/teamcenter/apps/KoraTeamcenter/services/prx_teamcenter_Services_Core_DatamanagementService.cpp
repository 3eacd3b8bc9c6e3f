#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"

#include "libs/KoraCore/loader/proxy/proxyFactory.h"

const proxyMethodEntry datamanagementProxyC::members[] = {
    method<&datamanagementProxyC::getItemById>("getItemById"),
    method<&datamanagementProxyC::getItemsByIds>("getItemsByIds"),
    method<&datamanagementProxyC::generateItemIdsAndInitialRevisionIds>("generateItemIdsAndInitialRevisionIds"),
    method<&datamanagementProxyC::createFolder>("createFolder"),
    method<&datamanagementProxyC::moveToNewFolder>("moveToNewFolder"),
    method<&datamanagementProxyC::bindToFolder>("bindToFolder"),
    method<&datamanagementProxyC::removeFromFolder>("removeFromFolder"),
    method<&datamanagementProxyC::changeOwnership>("changeOwnership"),
    method<&datamanagementProxyC::getPropertiesByObject>("getPropertiesByObject"),
    method<&datamanagementProxyC::getItemsByAttributes>("getItemsByAttributes"),
    method<&datamanagementProxyC::getAllDirectSubObjects>("getAllDirectSubObjects"),
    method<&datamanagementProxyC::createItem>("createItem"),
    method<&datamanagementProxyC::createDataset>("createDataset"),
    method<&datamanagementProxyC::createRelation>("createRelation"),
    method<&datamanagementProxyC::getRelatedItemRevisionsFromView>("getRelatedItemRevisionsFromView"),
    method<&datamanagementProxyC::getObjectsByUID>("getObjectsByUID"),
    method<&datamanagementProxyC::unloadObjects>("unloadObjects"),
    method<&datamanagementProxyC::reloadObjects>("reloadObjects"),
    method<&datamanagementProxyC::getFolderUidToPathDict>("getFolderUidToPathDict"),
    method<&datamanagementProxyC::setProperties>("setProperties"),
    method<&datamanagementProxyC::setLocalizedProperties>("setLocalizedProperties"),
    method<&datamanagementProxyC::getLocalizedProperties>("getLocalizedProperties"),
    method<&datamanagementProxyC::createForm>("createForm"),
    method<&datamanagementProxyC::deleteObjects>("deleteObjects"),
    method<&datamanagementProxyC::getItemAndRelatedObjects>("getItemAndRelatedObjects"),
    method<&datamanagementProxyC::createObjects>("createObjects"),
    method<&datamanagementProxyC::revise>("revise"),
    {},
};

const proxyAutoRegisterT<datamanagementProxyC> datamanagementRegistration;
