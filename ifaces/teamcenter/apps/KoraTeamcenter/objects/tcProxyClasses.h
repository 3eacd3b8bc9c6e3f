// The eleven classes of object proxy. They add no state to their base, only the ways from an object of their Teamcenter
// class to its neighbours. A look-up that finds nothing gives a proxy that is not valid.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/prx_TcClassProxyBase.h"

#include <set>

template<class T>
class objectProxyT : public proxyClassT<T, prx_TcClassProxyBase> {
public:
    using proxyClassT<T, prx_TcClassProxyBase>::proxyClassT;

protected:
    static tracedOperationC enter(const char* callText, const codeLocationS& where = callerLocation()) {
        return {T::names.name, callText, where};
    }

    // What a reference of the object leads to, whatever its type.
    template<class Target>
    mzComPtrT<Target> follow(const modelObjectC& object, const char* propertyName) const {
        const modelObjectC target = this->fetch(object, propertyName).getModelObjectValue();
        return makeProxy<Target>(target, this->api());
    }
};

class prx_TcItemRevision;

class prx_TcModelObject : public objectProxyT<prx_TcModelObject> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcModelObject"};
};

class prx_TcWorkspaceObject : public objectProxyT<prx_TcWorkspaceObject> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcWorkspaceObject"};
};

class prx_TcGroup : public objectProxyT<prx_TcGroup> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcGroup"};

    AutoPtr<tcModel::Group> getGroupAutoPtr() { return objectAs<tcModel::Group>(); }
};

class prx_TcUser : public objectProxyT<prx_TcUser> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcUser"};
    static const proxyMethodEntry members[];

    AutoPtr<tcModel::User> getUserAutoPtr() { return objectAs<tcModel::User>(); }
    mzComPtrT<prx_TcGroup> getDefaultGroup();
};

class prx_TcImanFile : public objectProxyT<prx_TcImanFile> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcImanFile"};

    AutoPtr<tcModel::ImanFile> getImanFileAutoPtr() { return objectAs<tcModel::ImanFile>(); }
};

class prx_TcDataset : public objectProxyT<prx_TcDataset> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcDataset"};
    static const proxyMethodEntry members[];

    AutoPtr<tcModel::Dataset> getDatasetAutoPtr() { return objectAs<tcModel::Dataset>(); }
    // No proxy at all when there is none.
    mzComPtrT<prx_TcItemRevision> getItemRevision();
    mzComVariantArrayC getNamedReferencesByType(const mzComStringC& referencesObjectType);
    mzComVariantArrayC getNamedReferencesByName(const mzComStringC& referencesObjectName);
};

class prx_TcItem : public objectProxyT<prx_TcItem> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcItem"};
    static const proxyMethodEntry members[];

    AutoPtr<tcModel::Item> getItemAutoPtr() { return objectAs<tcModel::Item>(); }
    mzComStringC getItemId();
    mzComVariantArrayC getRevisionIds();
    bool hasRevision(const mzComStringC& revId);
    mzComStringC getLatestRevisionId();
    mzComVariantArrayC getRevisions();
    mzComPtrT<prx_TcWorkspaceObject> getItemMaster();
    mzComPtrT<prx_TcUser> getOwningUser();
    mzComPtrT<prx_TcGroup> getOwningGroup();
    mzComPtrT<prx_TcItemRevision> getRevision(const mzComStringC& revId);
};

class prx_TcItemRevision : public objectProxyT<prx_TcItemRevision> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcItemRevision"};
    static const proxyMethodEntry members[];

    AutoPtr<tcModel::ItemRevision> getItemRevisionAutoPtr() { return objectAs<tcModel::ItemRevision>(); }
    // Those under the relations that the settings name.
    mzComVariantArrayC getDatasets();
    // A dataset comes once for each of the types that it is of.
    mzComVariantArrayC getDatasets1(const mzComVariantArrayC& datasetTypeNames);
    mzComPtrT<prx_TcDataset> getDataset(const mzComStringC& datasetType);
    mzComPtrT<prx_TcWorkspaceObject> getItemRevisionMaster();
    mzComVariantArrayC getPSBomViewRevisions();
    mzComPtrT<prx_TcItem> getItem();
    mzComVariantC getPSChildren();
    mzComStringC getItemRevisionId();
};

class prx_TcFolder : public objectProxyT<prx_TcFolder> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcFolder"};
    static const proxyMethodEntry members[];

    AutoPtr<tcModel::Folder> getFolderAutoPtr() { return objectAs<tcModel::Folder>(); }
    mzComVariantArrayC getAllItems();
    mzComVariantArrayC getAllSubfolders();
    // Depth first, a folder's own items before those of its subfolders, and an item once for each of its places.
    mzComVariantArrayC getAllItemsRecursive();
    mzComVariantArrayC getAllItemUIDs(bool recursive);
    bool containsItem(const mzComPtrT<prx_TcItem>& item);

private:
    using itemsC = std::vector<mzComPtrT<prx_TcItem>>;

    itemsC items();
    std::vector<mzComPtrT<prx_TcFolder>> subfolders();
    itemsC itemsOfTree();
    // `path` holds the UIDs of the folders that the walk is in.
    void collectItems(itemsC& found, std::set<std::string>& path);
    modelObjectsC contents(const operationC& operation);
};

class prx_TcPSBOMView : public objectProxyT<prx_TcPSBOMView> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcPSBOMView"};
};

class prx_TcPSBOMViewRevision : public objectProxyT<prx_TcPSBOMViewRevision> {
public:
    using objectProxyT::objectProxyT;
    static constexpr namesS names{"prx_TcPSBOMViewRevision"};
    static const proxyMethodEntry members[];

    AutoPtr<tcModel::PSBOMViewRevision> getPSBOMViewRevisionAutoPtr() { return objectAs<tcModel::PSBOMViewRevision>(); }
    mzComPtrT<prx_TcPSBOMView> getPsBomView();
    mzComVariantArrayC getChildItems(bool keepDuplicates);
};
