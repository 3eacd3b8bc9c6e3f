// Bringing objects into the client by their UIDs, dropping them, and the two together to read them afresh.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"

#include <algorithm>
#include <unordered_set>

namespace {

constexpr const char* loadCallText = "getObjectsByUID(uids)";

std::vector<std::string> uidsOf(const modelObjectsC& objects) {
    std::vector<std::string> uids;
    for (const modelObjectC& object : objects) uids.push_back(object->getUid());
    return uids;
}

// Each where it comes first.
std::vector<std::string> distinct(const std::vector<std::string>& uids) {
    std::vector<std::string> kept;
    kept.reserve(uids.size());
    std::unordered_set<std::string_view> seen(uids.size());
    for (const std::string& uid : uids)
        if (seen.insert(uid).second) kept.push_back(uid);
    return kept;
}

// Logs the failure and gives its text for the script.
mzComStringC requestFailed(const operationC& operation, const char* request) {
    operation.error("catched (...) throwing ExecuteException !");
    return messageOf(request, " on ", datamanagementProxyC::names.name, " failed (...) !");
}

} // namespace

modelObjectsC datamanagementProxyC::loadObjects(const operationC& operation, const std::vector<std::string>& uids) {
    const std::vector<std::string> wanted = distinct(uids);
    auto& stub = service();
    ServiceData data;
    try {
        data = stub.load(wanted);
    } catch (...) {
        operation.raiseInstead(requestFailed(operation, "getObjectsByUID"));
    }
    checkPartialErrors(operation, data);
    if (data.getPlainObjs().size() != wanted.size())
        operation.fail("Got ", data.getPlainObjs().size(), " ModelObjects - expected exactly ", wanted.size(), " !");
    return data.getPlainObjs();
}

mzComVariantArrayC datamanagementProxyC::getObjectsByUID(const mzComVariantArrayC& uids) {
    const auto operation = enter(loadCallText);
    const modelObjectsC objects = loadObjects(operation, tcTextsOf(scriptInputC(uids, operation, "uids").list()));
    return makeFittingProxies(objects, api());
}

bool datamanagementProxyC::unloadObjects(const mzComVariantArrayC& mobs) {
    const auto operation = enter("unloadObjects(mobs)");
    const modelObjectsC objects = scriptInputC(mobs, operation, "mobs").objects();
    auto& stub = service();
    ServiceData data;
    try {
        data = stub.unload(objects);
    } catch (...) {
        operation.raiseInstead(requestFailed(operation, "unloadObjects"));
    }
    return checkPartialErrors(operation, data, logMode);
}

mzComVariantArrayC datamanagementProxyC::reloadObjects(const mzComVariantArrayC& mobs) {
    const auto operation = enter("reloadObjects(mobs)");
    if (mobs.count() == 0) return {};
    const mzComVariantArrayC uids = scriptTextsOf(uidsOf(scriptInputC(mobs, operation, "mobs").objects()));
    if (!unloadObjects(mobs)) operation.raise(requestFailed(operation, "unloadObjects"));
    return getObjectsByUID(uids);
}

modelObjectsC datamanagementProxyC::reloadModelObjects(const modelObjectsC& mobs) {
    const auto operation = enter("reloadModelObjects(mobs)");
    if (mobs.empty()) return {};
    if (std::count(mobs.begin(), mobs.end(), nullptr) > 0) operation.fail("An object to be reloaded is not valid !");
    auto& stub = service();
    try {
        stub.unload(mobs);
    } catch (...) {
        operation.error("failed to unload the provided objects !");
        operation.raiseInstead("UnloadObjects on datamanagementServiceStub failed (...) !");
    }
    return loadObjects(enter(loadCallText), uidsOf(mobs));
}

modelObjectC datamanagementProxyC::reloadModelObject(const modelObjectC& mob) {
    const auto operation = enter("reloadModelObject(mob)");
    modelObjectC reloaded = reloadModelObjects({mob}).front();
    if (reloaded) return reloaded;
    operation.error("failed to reload the provided objects !");
    operation.raise("reloadModelObjects on ", names.name, " failed (...) !");
}
