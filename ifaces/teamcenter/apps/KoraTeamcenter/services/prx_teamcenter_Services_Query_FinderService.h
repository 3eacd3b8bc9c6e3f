// The proxy of the Finder service: folders by their path below a home folder, users by id and groups by name.
// It works through properties and saved queries; the client's own Finder is never asked.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/session/stubContainer.h"
#include "peers/teamcenter/client/savedqueryService.h"

class prx_Teamcenter_Services_Query_FinderService
    : public serviceProxyT<prx_Teamcenter_Services_Query_FinderService, Teamcenter::Services::Query::FinderService> {
public:
    using serviceProxyT::serviceProxyT;
    static constexpr namesS names{"prx_Teamcenter_Services_Query_FinderService"};
    static constexpr const char* loadingText = "prx_Teamcenter_Services_Query_FinderService :: Loading the "
                                               "Teamcenter::Services::Query::FinderService stub !";
    static const proxyMethodEntry members[];

    // An empty owner is the logged-in user, and the group plays no part. A path begins with the name of the owner's
    // home folder, or the call fails.
    mzComPtrT<prx_TcFolder> getFolder(const mzComStringC& folderPath, const mzComStringC& owner,
                                      const mzComStringC& group);
    // Also gives the deepest folder that exists, and the rest of the path as it was written. Fails when a level
    // may exist under a name that cannot be read.
    bool folderExistsInternal(const mzComStringC& folderPath, const mzComStringC& owner, const mzComStringC& group,
                              AutoPtr<tcModel::Folder>& lastExisting, mzComStringC& notExistingPath);
    mzComPtrT<prx_TcFolder> getHomeFolderByUser(const mzComStringC& owner);

    // The proxy of getUser and getGroup is valid only when there was exactly one.
    mzComPtrT<prx_TcUser> getUser(const mzComStringC& userId);
    mzComVariantArrayC getUsers(const mzComStringC& userIdPattern);
    mzComPtrT<prx_TcGroup> getGroup(const mzComStringC& groupName);

private:
    using folderC = AutoPtr<tcModel::Folder>;

    struct pathLookupS {
        // Empty when a level is missing.
        folderC folder;
        folderC lastExisting;
        mzComStringC notExistingPath;
        // The last folder that was searched holds one whose name could not be read.
        bool passedOver = false;
    };

    pathLookupS getFolderInternal(const mzComStringC& folderPath, const mzComStringC& owner);
    folderC getSubFolderInternal(const folderC& folder, const mzComStringC& subfolder, bool& passedOver);

    mzComPtrT<prx_TcUser> ownerOf(const mzComStringC& owner, const operationC& operation);
    const Property& fetch(const modelObjectC& object, const char* propertyName);
    mzComStringC nameOf(const modelObjectC& object);
    mzComStringC nameForTrace(const modelObjectC& object);
    mzComVariantArrayC uidsFound(const char* queryName, const char* entry, const mzComStringC& value);
};

using finderProxyC = prx_Teamcenter_Services_Query_FinderService;
