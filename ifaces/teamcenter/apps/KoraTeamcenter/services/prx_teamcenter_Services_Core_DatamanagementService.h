// The proxy of the Core Datamanagement service: it finds, loads, creates, changes, relates, revises and deletes
// objects. Its operations lie in datamanagement/, in one file for each of the groups below.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/session/stubContainer.h"
#include "peers/teamcenter/client/datamanagementService.h"

class prx_Teamcenter_Services_Core_DatamanagementService
    : public serviceProxyT<prx_Teamcenter_Services_Core_DatamanagementService,
                           Teamcenter::Services::Core::DatamanagementService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Core_DatamanagementService"};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Core_DatamanagementService : Loading the "
                                               "Teamcenter::Services::Core::DatamanagementService stub !";
    static const proxyMethodEntry members[];

    // Items
    mzComPtrT<prx_TcItem> getItemById(const mzComStringC& searchId);
    mzComVariantArrayC getItemsByIds(const mzComVariantArrayC& searchIds);
    mzComVariantArrayC getItemsByAttributes(const mzComVariantArrayC& searchAttrs);
    mzComVariantArrayC generateItemIdsAndInitialRevisionIds(const mzComStringC& itemType, int32_t count);

    // Loading
    mzComVariantArrayC getObjectsByUID(const mzComVariantArrayC& uids);
    bool unloadObjects(const mzComVariantArrayC& mobs);
    mzComVariantArrayC reloadObjects(const mzComVariantArrayC& mobs);
    modelObjectsC reloadModelObjects(const modelObjectsC& mobs);
    modelObjectC reloadModelObject(const modelObjectC& mob);

    // Properties
    // One request. The property belongs to the client's object and lives until that is unloaded.
    Property* getPropertyByObj(const modelObjectC& obj, const std::string& propName);
    scriptDictionaryC getPropertiesByObject(const objectProxyC& obj, const mzComVariantArrayC& propertyNames);
    bool setProperties(const mzComVariantArrayC& objects, const scriptDictionaryC& properties);
    bool changeOwnership(const mzComPtrT<prx_TcUser>& user, const mzComPtrT<prx_TcGroup>& group,
                         const mzComVariantArrayC& objects);

    // Translations
    int32_t setLocalizedProperties(const objectProxyC& object, const scriptArrayC& localizedPropsData);
    scriptDictionaryC getLocalizedProperties(const objectProxyC& object, const scriptDictionaryC& localizedPropsData);

    // Folders
    mzComPtrT<prx_TcFolder> createFolder(const mzComStringC& homeFolderOwner, const mzComStringC& newFolderOwner,
                                         const mzComStringC& folderPath, const mzComStringC& folderType,
                                         const mzComStringC& folderDescription);
    bool moveToNewFolder(const mzComPtrT<prx_TcFolder>& sourceFolder, const mzComPtrT<prx_TcFolder>& destinationFolder,
                         const mzComVariantArrayC& objects);
    bool bindToFolder(const mzComVariantArrayC& objects, const mzComPtrT<prx_TcFolder>& bindTo);
    bool removeFromFolder(const mzComVariantArrayC& objects, const mzComPtrT<prx_TcFolder>& boundTo);
    scriptDictionaryC getFolderUidToPathDict(const mzComStringC& userId);

    // Relations
    bool createRelation(const mzComVariantArrayC& objects, const objectProxyC& relateTo,
                        const mzComStringC& relationType);
    mzComVariantArrayC getAllDirectSubObjects(const objectProxyC& object, const mzComStringC& type);
    modelObjectsC getAllDirectSubObjectsInternal(const modelObjectC& object, const mzComStringC& type);

    // Views
    mzComVariantArrayC getRelatedItemRevisionsFromView(const mzComPtrT<prx_TcItemRevision>& rootItemRev,
                                                       int32_t recursive, const mzComStringC& subPartRevisonRule);

    // Deleting
    mzComVariantArrayC deleteObjects(const mzComVariantArrayC& objects);
    // Gives the UIDs of what was deleted, but for relations; partial errors are only logged. `gone` gets them all,
    // request by request.
    std::vector<std::string> deleteObjectsInternal(const modelObjectsC& objects, std::set<std::string>* gone = nullptr);

    // Creating
    mzComPtrT<prx_TcItem> createItem(const scriptDictionaryC& itemProps);
    mzComPtrT<prx_TcModelObject> createForm(const scriptDictionaryC& formProps);
    mzComPtrT<prx_TcDataset> createDataset(const scriptDictionaryC& createDatasetInput);

    // Creating objects
    mzComVariantArrayC createObjects(const mzComVariantArrayC& dataArray);

    // Revising
    mzComVariantArrayC getItemAndRelatedObjects(const scriptArrayC& data);
    scriptDictionaryC revise(const scriptDictionaryC& reviseData);

private:
    using relationRecordsC = std::vector<Teamcenter::Services::Core::RelationInput>;

    modelObjectsC loadObjects(const operationC& operation, const std::vector<std::string>& uids);
    void writeProperties(const modelObjectsC& objects, const scriptDictionaryC& properties);
    // Nothing unless all the objects are valid proxies.
    std::optional<relationRecordsC> relationRecords(const operationC& operation, const objectProxyC& primary,
                                                    const mzComStringC& relationType,
                                                    const mzComVariantArrayC& objects);
};

using datamanagementProxyC = prx_Teamcenter_Services_Core_DatamanagementService;
