// Folders: making a path of them, filing objects in them, and the paths of all that lie below a home folder.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Query_FinderService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/rollback.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "ifaces/teamcenter/libs/api/folderPath.h"

namespace {

using folderProxyC = mzComPtrT<prx_TcFolder>;

modelObjectsC nonFoldersAmong(const mzComVariantArrayC& proxies) {
    modelObjectsC objects;
    for (const mzComVariantC& proxy : elementsOf(proxies))
        if (modelObjectC object = variantToProxyPtr(proxy)->getModelObjectAutoPtr();
            object && !isKindOf(*object, "Folder"))
            objects.push_back(std::move(object));
    return objects;
}

// Makes the missing levels of one path. They are not taken back after a failure: the next call goes on from there.
struct folderMakerS {
    // The folder is filed while it still belongs to the logged-in user, who may not be allowed to afterwards.
    folderProxyC makeLevel(const folderProxyC& parent, const mzComStringC& name) const {
        const folderProxyC folder = create(name);
        const mzComVariantArrayC folders = mzComVariantArrayC::of(folder);
        if (!datamanagement.bindToFolder(folders, parent)) {
            const mzComStringC text =
                "Failed to bind the new folder <" + folder->nameForTrace() + "> to <" + parent->nameForTrace() + ">!";
            fail(text, text);
        }
        if (loggedInUser->getProperty("user_id") != ownerId && !datamanagement.changeOwnership(owner, group, folders)) {
            const mzComStringC start = "Failed to change the owner for the new folder <";
            const mzComStringC end = folder->nameForTrace() + "> to <" + ownerId + ">!";
            fail(start + end, start + " " + end);
        }
        return folder;
    }

    folderProxyC create(const mzComStringC& name) const {
        const scriptDictionaryC texts = dictionaryWith({{"object_name", name}, {"object_desc", description}});
        const scriptDictionaryC request = dictionaryWith({{"TeamcenterObjectType", type}, {"StringProps", texts}});
        const mzComVariantArrayC created = datamanagement.createObjects(mzComVariantArrayC::of(request));
        // That the type is no kind of folder shows only now. It fails below, and what it made is of no use to anyone.
        const KoraTeamcenterRollback strays(datamanagement.api(), nonFoldersAmong(created));
        if (created.count() != 1)
            fail("zero or more than one folders returned by createObjects!",
                 "Failed to crate folder <" + name + "> with createObjects!");
        const folderProxyC folder = variantToProxyPtr<prx_TcFolder>(created[0]);
        if (!folder || !folder->getFolderAutoPtr())
            fail("folder returned by createObjects isNull!", "createFolders failed. (returned folder object is Null)");
        if (const mzComStringC given = folder->getProperty("object_name"); given.compare(name, ignoreCase) != 0)
            fail("the created folder's object_name is wrong (should be : " + name + ", but is " + given + ").",
                 "The object_name of the folder created with createObjects is wrong!");
        return folder;
    }

    [[noreturn]] void fail(const mzComStringC& logText, const mzComStringC& failureText) const {
        operationC(datamanagementProxyC::names.name, "createFolders").error(logText, " Throwing ExecuteException.");
        operation.raise(failureText);
    }

    datamanagementProxyC& datamanagement;
    const operationC& operation;
    mzComStringC type;
    mzComStringC description;
    mzComPtrT<prx_TcUser> loggedInUser;
    mzComStringC ownerId;
    mzComPtrT<prx_TcUser> owner;
    mzComPtrT<prx_TcGroup> group;
};

// A folder that is filed in several places is walked once, and keeps the path on which it was met first.
struct folderWalkS {
    void getFolderPathMap(const modelObjectC& startFolder, const mzComStringC& curPathString) {
        const tracedOperationC operation(datamanagementProxyC::names.name,
                                         "getFolderPathMap(startFolder, curPathString, map, uidStack)");
        paths.emplace(startFolder->getUid(), curPathString);
        for (const modelObjectC& object :
             datamanagement.getPropertyByObj(startFolder, "contents")->getModelObjectArrayValue())
            if (object && prx_TcClassProxyBase::isOfTypeInternal(object, "Folder", true) &&
                !paths.contains(object->getUid()))
                getFolderPathMap(object, curPathString + "/" + pathElementOf(object));
    }

    mzComStringC pathElementOf(const modelObjectC& folder) const {
        return escapeFolderPathElement(
            tcToComString(datamanagement.getPropertyByObj(folder, "object_name")->getStringValue()));
    }

    datamanagementProxyC& datamanagement;
    std::map<std::string, mzComStringC> paths{};
};

} // namespace

folderProxyC datamanagementProxyC::createFolder(const mzComStringC& homeFolderOwner, const mzComStringC& newFolderOwner,
                                                const mzComStringC& folderPath, const mzComStringC& folderType,
                                                const mzComStringC& folderDescription) {
    const auto operation =
        enter("createFolder(homeFolderOwner, newFolderOwner, folderPath, folderType, folderDescription)");
    finderProxyC& finder = *stubs().getFinderService();
    const mzComPtrT<prx_TcUser> loggedInUser = api().getLoggedInUser();
    const mzComStringC homeOwner = homeFolderOwner.isEmpty() ? loggedInUser->getProperty("user_id") : homeFolderOwner;
    AutoPtr<tcModel::Folder> lastExisting;
    mzComStringC missing;
    const bool exists = finder.folderExistsInternal(folderPath, homeOwner, "", lastExisting, missing);
    if (!lastExisting) {
        operation.error("The folder returned by folderExistsInternal is NULL.");
        operation.raise("folderExistsInternal failed. (lastExistingFolder object isNull)");
    }
    folderProxyC folder = makeProxy<prx_TcFolder>(lastExisting, api());
    if (exists) {
        operation.trace("All folders in <", folderPath, "> already existed!");
        return folder;
    }

    const auto owner = newFolderOwner.isEmpty() ? loggedInUser : finder.getUser(newFolderOwner);
    if (!owner->isValid()) operation.fail("Failed to retrieve the user <", newFolderOwner, "> from Teamcenter!");
    const folderMakerS maker{.datamanagement = *this,
                             .operation = operation,
                             .type = folderType.isEmpty() ? "Folder" : folderType,
                             .description = folderDescription,
                             .loggedInUser = loggedInUser,
                             .ownerId = newFolderOwner,
                             .owner = owner,
                             .group = owner->getDefaultGroup()};
    mzComStringC name;
    for (missing = splitFolderPath(missing, name); !name.isEmpty(); missing = splitFolderPath(missing, name))
        folder = maker.makeLevel(folder, name);
    named("createFolders").trace("all folders successfully created.");
    return folder;
}

bool datamanagementProxyC::moveToNewFolder(const folderProxyC& sourceFolder, const folderProxyC& destinationFolder,
                                           const mzComVariantArrayC& objects) {
    const auto operation = enter("moveToNewFolder(sourceFolder , destinationFolder, objects)");
    const auto source = sourceFolder->getFolderAutoPtr();
    const auto destination = destinationFolder->getFolderAutoPtr();
    if (!source || !destination) {
        operation.error("The provided source and/or destination folder objects are not of type Folder!");
        return false;
    }
    if (source->getUid() == destination->getUid()) {
        KORA_LOG(logTrace, "Source- and target-folder identical >> skipping moveToNewFolder call ...");
        return true;
    }

    const std::optional<modelObjectsC> moved = scriptInputC(objects, operation, "objects").objectsOrNothing();
    if (!moved) return false;
    if (isTracing())
        for (const mzComVariantC& object : elementsOf(objects))
            operation.trace("adding ", variantToProxyPtr(object)->nameForTrace(), " to mtnfi.");
    const ServiceData data = service().moveObjects({{source, destination, *moved}});
    if (!checkPartialErrors(operation, data, logMode)) return false;

    const auto way = [&] {
        return "from <" + sourceFolder->nameForTrace() + "> to <" + destinationFolder->nameForTrace() + ">.";
    };
    if (data.getUpdatedObjs().size() != 2) {
        operation.error("error while moving ", moved->size(), " objects ", way());
        return false;
    }
    if (isTracing()) operation.trace(moved->size(), " objects successfully moved ", way());
    return true;
}

bool datamanagementProxyC::bindToFolder(const mzComVariantArrayC& objects, const folderProxyC& bindTo) {
    const auto operation = enter("bindToFolder(objects, bindTo)");
    return createRelation(objects, bindTo.get(), "");
}

bool datamanagementProxyC::removeFromFolder(const mzComVariantArrayC& objects, const folderProxyC& boundTo) {
    const auto operation = enter("removeFromFolder(objects, boundTo)");
    scriptInputC(boundTo, operation, "boundTo").object();
    if (isTracing()) operation.trace("folder=", boundTo->nameForTrace(), ".");
    const auto records = relationRecords(operation, boundTo.get(), "", objects);
    if (!records) return false;
    if (isTracing())
        for (const mzComVariantC& object : elementsOf(objects))
            operation.trace("adding ", variantToProxyPtr(object)->nameForTrace(), "-relation to relVec.");

    operation.trace("calling deleteRelations on the stub.");
    if (!checkPartialErrors(operation, service().deleteRelations(*records), logMode)) return false;
    operation.trace(records->size(), " relations successfully deleted.");
    return true;
}

scriptDictionaryC datamanagementProxyC::getFolderUidToPathDict(const mzComStringC& userId) {
    const auto operation = enter("getFolderUidToPathDict(userId)");
    const modelObjectC home = stubs().getFinderService()->getHomeFolderByUser(userId)->getModelObjectAutoPtr();
    folderWalkS walk{*this};
    const mzComStringC homePath = walk.pathElementOf(home);
    traced("getFolderPathMap(startFolder, curPathString, map)", [&] { walk.getFolderPathMap(home, homePath); });

    const scriptDictionaryC paths = createScriptingDictionary();
    for (const auto& [uid, path] : walk.paths) dictionaryAdd(paths, tcToComString(uid), path);
    return paths;
}
