#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "ifaces/teamcenter/libs/api/exceptions.h"

#include <algorithm>

namespace {

template<class T>
mzComVariantArrayC scriptListOf(const std::vector<mzComPtrT<T>>& proxies) {
    mzComVariantArrayC list;
    for (const mzComPtrT<T>& proxy : proxies) list << proxy;
    return list;
}

template<class T>
void add(std::vector<mzComPtrT<T>>& proxies, const mzComPtrT<T>& proxy, const operationC& operation) {
    if (isTracing()) operation.trace("adding to retArray : ", proxy->nameForTrace(), ".");
    proxies.push_back(proxy);
}

mzComStringC inaccessibleText(size_t index) {
    return inaccessibleElementText(index, "of the folder contents property");
}

} // namespace

const proxyMethodEntry prx_TcFolder::members[] = {
    method<&prx_TcFolder::getAllItems>("getAllItems"),
    method<&prx_TcFolder::getAllSubfolders>("getAllSubfolders"),
    method<&prx_TcFolder::getAllItemsRecursive>("getAllItemsRecursive"),
    method<&prx_TcFolder::getAllItemUIDs>("getAllItemUIDs"),
    method<&prx_TcFolder::containsItem>("containsItem"),
    {},
};

mzComVariantArrayC prx_TcFolder::getAllItems() { return scriptListOf(items()); }
mzComVariantArrayC prx_TcFolder::getAllSubfolders() { return scriptListOf(subfolders()); }
mzComVariantArrayC prx_TcFolder::getAllItemsRecursive() { return scriptListOf(itemsOfTree()); }

mzComVariantArrayC prx_TcFolder::getAllItemUIDs(bool recursive) {
    const auto operation = enter("getAllItemUIDs(recursive)");
    mzComVariantArrayC uids;
    for (const mzComPtrT<prx_TcItem>& item : recursive ? itemsOfTree() : items()) uids << item->getUID();
    return uids;
}

bool prx_TcFolder::containsItem(const mzComPtrT<prx_TcItem>& item) {
    const itemsC own = items();
    return std::any_of(own.begin(), own.end(), [&](const auto& each) { return each->getUID() == item->getUID(); });
}

modelObjectsC prx_TcFolder::contents(const operationC& operation) {
    modelObjectsC objects = fetch(getFolderAutoPtr(), "contents").getModelObjectArrayValue();
    operation.trace("folder contains ", objects.size(), " elements.");
    return objects;
}

prx_TcFolder::itemsC prx_TcFolder::items() {
    const auto operation = enter("getAllItems()");
    const modelObjectsC objects = contents(operation);
    itemsC found;
    for (size_t i = 0; i < objects.size(); ++i) {
        if (!objects[i]) {
            if (skipsInaccessibleElement(inaccessibleText(i))) continue;
            throw KoraTeamcenterException(operation.source(), inaccessibleText(i), notLoadedCode);
        }
        if (isKindOf(*objects[i], "Item"))
            add(found, makeProxy<prx_TcItem>(objects[i], api()), operation);
        else
            operation.trace("current element is not a item.");
    }
    operation.trace("found ", found.size(), " items in the folder -> returning them.");
    return found;
}

std::vector<mzComPtrT<prx_TcFolder>> prx_TcFolder::subfolders() {
    const auto operation = enter("getAllSubfolders()");
    const modelObjectsC objects = contents(operation);
    std::vector<mzComPtrT<prx_TcFolder>> found;
    for (size_t i = 0; i < objects.size(); ++i) {
        if (!objects[i]) operation.fail(inaccessibleText(i));
        if (isKindOf(*objects[i], "Folder"))
            add(found, makeProxy<prx_TcFolder>(objects[i], api()), operation);
        else
            operation.trace("current element is not a folder.");
    }
    operation.trace("found ", found.size(), " subfolders in the folder -> returning them.");
    return found;
}

prx_TcFolder::itemsC prx_TcFolder::itemsOfTree() {
    itemsC found;
    std::set<std::string> path;
    collectItems(found, path);
    return found;
}

void prx_TcFolder::collectItems(itemsC& found, std::set<std::string>& path) {
    const auto operation = enter("getAllItemsRecursive()");
    const size_t before = found.size();
    const itemsC own = items();
    found.insert(found.end(), own.begin(), own.end());

    const auto here = path.insert(getModelObjectAutoPtr()->getUid()).first;
    for (const mzComPtrT<prx_TcFolder>& folder : subfolders())
        if (!path.contains(folder->getModelObjectAutoPtr()->getUid())) folder->collectItems(found, path);
    path.erase(here);
    operation.trace("found ", found.size() - before, " items in the folder and it's subfolders -> returning them.");
}
