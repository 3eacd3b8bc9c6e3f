// The eleven classes of object proxy. They add no state to their base, only the ways from an object of their Teamcenter
// class to its neighbours. A look-up that finds nothing gives a proxy that is not valid.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/prx_TcClassProxyBase.h"

template<class T>
class objectProxyT : public proxyClassT<T, prx_TcClassProxyBase> {
public:
    using proxyClassT<T, prx_TcClassProxyBase>::proxyClassT;

protected:
    static tracedOperationC enter(const char* callText, const codeLocationS& where = callerLocation()) {
        return {T::names.name, callText, where};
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
    mzComPtrT<prx_TcItemRevision> getItemRevision();
    mzComVariantArrayC getNamedReferencesByType(const mzComStringC& type);
    mzComVariantArrayC getNamedReferencesByName(const mzComStringC& name);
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
    mzComVariantArrayC getDatasets();
    mzComPtrT<prx_TcWorkspaceObject> getItemRevisionMaster();
    mzComVariantArrayC getPSBomViewRevisions();
    mzComPtrT<prx_TcDataset> getDataset(const mzComStringC& name);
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
    mzComVariantArrayC getAllItemsRecursive();
    mzComVariantArrayC getAllItemUIDs(bool recursive);
    bool containsItem(const mzComPtrT<prx_TcItem>& item);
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
    mzComVariantArrayC getChildItems(bool recursive);
};
