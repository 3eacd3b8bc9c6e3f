#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/prx_TcClassProxyBase.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"

#include <limits>

const proxyMethodEntry prx_TcClassProxyBase::members[] = {
    method<&prx_TcClassProxyBase::getProperty>("getProperty"),
    method<&prx_TcClassProxyBase::setProperty>("setProperty"),
    method<&prx_TcClassProxyBase::setMultiValuedProperty>("setMultiValuedProperty"),
    method<&prx_TcClassProxyBase::getPropertyByType2>("getPropertyByType"),
    method<&prx_TcClassProxyBase::getPropertyByType>("getPropertyByType"),
    method<&prx_TcClassProxyBase::isValid>("isValid"),
    method<&prx_TcClassProxyBase::getUID>("getUID"),
    method<&prx_TcClassProxyBase::getTypeName>("getTypeName"),
    method<&prx_TcClassProxyBase::isOfType>("isOfType"),
    method<&prx_TcClassProxyBase::getSupportedProperties>("getSupportedProperties"),
    method<&prx_TcClassProxyBase::getPID>("getPID"),
    method<&prx_TcClassProxyBase::toString>("toString"),
    property<&prx_TcClassProxyBase::toString>(""),
    method<&prx_TcClassProxyBase::convertToAuto>("convertToAuto"),
    method<&prx_TcClassProxyBase::convertTo>("convertTo"),
    method<&prx_TcClassProxyBase::getProxyTypeName>("getProxyTypeName"),
    method<&prx_TcClassProxyBase::reloadObject>("reloadObject"),
    {},
};

mzResult prx_TcClassProxyBase::invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                                            mzComVariantC& result, mzComPtrT<mzIException>& error) {
    const auto guard = [&](const prx_TcAPI& owner) {
        if (!owner.isConnected())
            proxyThrowExecuteException("The Teamcenter session that was used to retrieve this object has been "
                                       "terminated! Please login and try again.",
                                       "prx_TcClassProxyBase::" + name);
        reloadIfSessionChanged(owner);
    };
    return invokeGuarded(*this, apiInstanceId_, guard, name, flags, args, result, error);
}

void prx_TcClassProxyBase::reloadIfSessionChanged(const prx_TcAPI& api) {
    // The reload itself asks this proxy for its object.
    if (reloading_ || sessionNumber_ == api.getSessionNumber() || !isValid()) return;
    reloading_ = true;
    const struct endS {
        ~endS() { reloading = false; }
        bool& reloading;
    } end{reloading_};
    reloadObject();
}

bool prx_TcClassProxyBase::reloadObject() {
    const auto operation = enter("reloadObject()");
    if (!isValid()) refuseInvalid(operation);
    const mzComVariantArrayC reloaded =
        api().getStubContainer()->getDatamanagementService()->reloadObjects(mzComVariantArrayC::of(this));
    if (reloaded.count() != 1) return false;
    modelObject_ = variantToProxyPtr(reloaded[0])->getModelObjectAutoPtr();
    sessionNumber_ = api().getSessionNumber();
    return true;
}

modelObjectC prx_TcClassProxyBase::getModelObjectAutoPtr() {
    // As an argument, the proxy may be of another prx_TcAPI than the one that the call holds.
    reloadIfSessionChanged(*prx_TcAPI::holdInstance(apiInstanceId_).get());
    return modelObject_;
}

AutoPtr<tcModel::WorkspaceObject> prx_TcClassProxyBase::getWorkspaceObjectAutoPtr() {
    AutoPtr<tcModel::WorkspaceObject> object = objectAs<tcModel::WorkspaceObject>();
    if (object || !isValid()) return object;
    const operationC operation(names.name, "getWorkspaceObjectAutoPtr");
    operation.error("dyn_cast ModelObject->WorkspaceObject failed !");
    operation.raise(
        "getWorkspaceObjectAutoPtr on prx_TcClassProxyBase failed. (dyn_cast ModelObject->WorkspaceObject failed) !");
}

void prx_TcClassProxyBase::refuseInvalid(const operationC& operation) {
    operation.fail(operation.name(), " failed (the object is not valid !)");
}

mzComStringC prx_TcClassProxyBase::getUID() { return tcToComString(validObject(enter("getUID()"))->getUid()); }

mzComStringC prx_TcClassProxyBase::toString() { return tcToComString(validObject(enter("toString()"))->toString()); }

mzComStringC prx_TcClassProxyBase::getTypeName() {
    try {
        if (const modelObjectC object = getModelObjectAutoPtr()) return tcToComString(object->getType()->getName());
    } catch (...) {
        // Reported as for a proxy without an object.
    }
    operationC(names.name, "getTypeName").error("catched Exception while getting TypeName -> returning empty string.");
    return {};
}

mzComStringC prx_TcClassProxyBase::getPID() {
    constexpr int32_t notSet = std::numeric_limits<int32_t>::min();
    const int32_t pid = getPropertyByTypeInternalHelper("pid", "int", true, notSet);
    return pid == notSet ? mzComStringC() : mzComStringC::number(pid);
}
