#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Query_FinderService.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Query_SavedqueryService.h"
#include "ifaces/teamcenter/libs/api/folderPath.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

namespace {

const proxyAutoRegisterT<finderProxyC> registration;

[[noreturn]] void failWithoutUser(const operationC& operation, const char* ending) {
    operation.error("no valid user object -> returning NULL.");
    operation.raise(operation.name(), " on ", finderProxyC::names.name, " failed. No valid User object", ending);
}

[[noreturn]] void failWithoutHome(const operationC& operation) {
    operation.error("got no valid home-folder of the user object -> returning NULL.");
    operation.raise(operation.name(), " on ", finderProxyC::names.name,
                    " failed. No valid home-folder from User-object.");
}

// A site may have mapped the query to one that finds objects of another class: then the proxy is not valid.
template<class Proxy, class Model>
mzComPtrT<Proxy> hitAs(const mzComVariantC& hit, const prx_TcAPI& api) {
    return makeProxy<Proxy>(std::dynamic_pointer_cast<Model>(variantToProxyPtr(hit)->getModelObjectAutoPtr()), api);
}

} // namespace

const proxyMethodEntry finderProxyC::members[] = {
    method<&finderProxyC::getFolder>("getFolder"),
    method<&finderProxyC::getUser>("getUser"),
    method<&finderProxyC::getUsers>("getUsers"),
    method<&finderProxyC::getGroup>("getGroup"),
    method<&finderProxyC::getHomeFolderByUser>("getHomeFolderByUser"),
    {},
};

mzComPtrT<prx_TcFolder> finderProxyC::getFolder(const mzComStringC& folderPath, const mzComStringC& owner,
                                                const mzComStringC&) {
    const auto operation = enter("getFolder(folderPath, owner, group)");
    const folderC folder = getFolderInternal(folderPath, owner).folder;
    return makeProxy<prx_TcFolder>(folder, api());
}

bool finderProxyC::folderExistsInternal(const mzComStringC& folderPath, const mzComStringC& owner, const mzComStringC&,
                                        folderC& lastExisting, mzComStringC& notExistingPath) {
    const auto operation = enter("folderExistsInternal(folderPath ,owner,group,lastExisting, notExistingPath)");
    pathLookupS lookup = getFolderInternal(folderPath, owner);
    // The caller makes what is missing: a folder whose name could not be read must not get a twin.
    if (!lookup.folder && lookup.passedOver) lookup = getFolderInternal(folderPath, owner);
    if (!lookup.folder && lookup.passedOver)
        operation.fail("Cannot tell whether <", folderPath, "> exists: the name of a folder could not be read !");
    lastExisting = lookup.lastExisting;
    notExistingPath = lookup.notExistingPath;
    operation.trace("<", folderPath, "> -> ", lookup.folder ? "true." : "false.");
    return bool(lookup.folder);
}

finderProxyC::pathLookupS finderProxyC::getFolderInternal(const mzComStringC& folderPath, const mzComStringC& owner) {
    const auto operation = enter("getFolderInternal(folderPath, owner, group, lastExisting, notExistingPath)");
    const AutoPtr<tcModel::User> user = ownerOf(owner, operation)->getUserAutoPtr();
    if (!user) failWithoutUser(operation, ".");
    folderC folder = std::dynamic_pointer_cast<tcModel::Folder>(fetch(user, "home_folder").getModelObjectValue());
    if (!folder) failWithoutHome(operation);

    mzComStringC element;
    mzComStringC rest = splitFolderPath(folderPath, element);
    if (const mzComStringC home = nameOf(folder); home.compare(element, ignoreCase) != 0) {
        operation.error(folderPath, " (-> currentFolder:=", element, ") does not start with the (owners) home-folder (",
                        home, ").");
        operation.raise("The provided path <", folderPath, "> does not start with <", owner, ">'s Home-Folder <", home,
                        ">!");
    }

    pathLookupS lookup;
    while (folder) {
        lookup.lastExisting = folder;
        lookup.notExistingPath = rest;
        rest = splitFolderPath(rest, element);
        if (element.isEmpty()) {
            if (isTracing()) named("getFolder").trace("returning Folder obj for <", nameForTrace(folder), ">.");
            lookup.folder = folder;
            return lookup;
        }
        if (isTracing()) operation.trace("check if <", element, "> is subfolder of <", nameForTrace(folder), ">.");
        folder = getSubFolderInternal(folder, element, lookup.passedOver);
    }
    operation.trace("the subfolder", element, " does not exist.");
    return lookup;
}

finderProxyC::folderC finderProxyC::getSubFolderInternal(const folderC& folder, const mzComStringC& subfolder,
                                                         bool& passedOver) {
    const auto operation = enter("getSubFolderInternal(folder, subfolder)");
    const modelObjectsC contents = fetch(folder, "contents").getModelObjectArrayValue();
    if (isTracing()) operation.trace("folder <", nameForTrace(folder), "> contains ", contents.size(), " elements.");

    passedOver = false;
    for (size_t i = 0; i < contents.size(); ++i) {
        // A folder that is known to have no name is not the one that is looked for.
        const Property* name = nullptr;
        try {
            if (!prx_TcClassProxyBase::isOfTypeInternal(contents[i], "Folder", true)) {
                operation.trace("current element is not a subfolder.");
                continue;
            }
            name = &fetch(contents[i], "object_name");
            if (tcToComString(name->getStringValue()).compare(subfolder, ignoreCase) != 0) {
                operation.trace("current subfolder is not the desired one.");
            } else if (folderC found = std::dynamic_pointer_cast<tcModel::Folder>(contents[i])) {
                operation.trace("found the subfolder <", subfolder, ">.");
                return found;
            } else {
                operation.error("dynCast WorkspaceObject->Folder failed.");
                operation.raise("getSubFolderInternal on ", names.name,
                                " failed (dynCast WorkspaceObject->Folder failed).");
            }
        } catch (const givenUpExecuteExceptionC&) {
            throw;
        } catch (...) {
            operation.error("object #", i, " caused exception on data access.");
            if (contents[i] && !name) passedOver = true;
        }
    }
    if (isTracing())
        operation.trace("the desired subfolder <", subfolder, "> is not included in the folder <", nameForTrace(folder),
                        ">.");
    return {};
}

mzComPtrT<prx_TcFolder> finderProxyC::getHomeFolderByUser(const mzComStringC& owner) {
    const auto operation = enter("getHomeFolderByUser(owner)");
    const mzComPtrT<prx_TcUser> user = ownerOf(owner, operation);
    if (!user->isValid()) failWithoutUser(operation, " (logged in user).");
    const objectProxyC home =
        variantToProxyPtr(user->getPropertyByTypeInternalHelper("home_folder", "ModelObject", false, mzComVariantC()));
    if (!home) failWithoutHome(operation);
    return variantToProxyPtr<prx_TcFolder>(home->convertTo(prx_TcFolder::names.name));
}

mzComVariantArrayC finderProxyC::getUsers(const mzComStringC& userIdPattern) {
    const auto operation = enter("getUsers(userIdPattern)");
    const mzComVariantArrayC uids = uidsFound("__TVX_GET_USER", "UserId_EQUAL", userIdPattern);
    return uids.count() > 0 ? stubs().getDatamanagementService()->getObjectsByUID(uids) : mzComVariantArrayC();
}

mzComPtrT<prx_TcUser> finderProxyC::getUser(const mzComStringC& userId) {
    const auto operation = enter("getUser(userId)");
    const mzComVariantArrayC users = getUsers(userId);
    if (users.count() != 1) {
        operation.trace("Found ", users.count(), " User objects for <userId>=", userId,
                        ". -> Abort getUser (returning invalid user proxy).");
        return makeProxy<prx_TcUser>({}, api());
    }
    operation.trace("returning User obj.");
    return hitAs<prx_TcUser, tcModel::User>(users[0], api());
}

mzComPtrT<prx_TcGroup> finderProxyC::getGroup(const mzComStringC& groupName) {
    const auto operation = enter("getGroup(groupName)");
    const mzComVariantArrayC uids = uidsFound("__TVX_GET_GROUP", "GroupName_EQUAL", groupName);
    if (uids.count() != 1) {
        operation.trace("Found ", uids.count(), " Group objects for <group_name>=", groupName, ". -> Abort getGroup.");
        return makeProxy<prx_TcGroup>({}, api());
    }
    const mzComVariantArrayC groups = stubs().getDatamanagementService()->getObjectsByUID(uids);
    operation.trace("returning Group obj.");
    return hitAs<prx_TcGroup, tcModel::Group>(groups[0], api());
}

mzComPtrT<prx_TcUser> finderProxyC::ownerOf(const mzComStringC& owner, const operationC& operation) {
    if (!owner.isEmpty()) return getUser(owner);
    operation.trace("using logged in user.");
    return makeProxy<prx_TcUser>(api().getUser(), api());
}

const Property& finderProxyC::fetch(const modelObjectC& object, const char* propertyName) {
    return *stubs().getDatamanagementService()->getPropertyByObj(object, propertyName);
}

mzComStringC finderProxyC::nameOf(const modelObjectC& object) {
    return tcToComString(fetch(object, "object_name").getStringValue());
}

mzComStringC finderProxyC::nameForTrace(const modelObjectC& object) {
    return makeProxy<prx_TcModelObject>(object, api())->nameForTrace();
}

mzComVariantArrayC finderProxyC::uidsFound(const char* queryName, const char* entry, const mzComStringC& value) {
    return stubs().getSavedqueryService()->executeSavedQuery(queryName, dictionaryWith({{entry, value}}));
}
