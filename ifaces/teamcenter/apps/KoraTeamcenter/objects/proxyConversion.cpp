#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/prx_TcClassProxyBase.h"
#include "libs/KoraCore/loader/proxy/tearOff.h"

mzComVariantArrayC makeFittingProxies(const modelObjectsC& objects, const prx_TcAPI& api) {
    mzComVariantArrayC proxies;
    for (const modelObjectC& object : objects) proxies << makeFittingProxy(object, api);
    return proxies;
}

objectProxyC variantToProxyPtr(const mzComVariantC& value) {
    mzComPtrT<mzIUnknown> object;
    value.dereferencedFully().getObject(object);
    const mzComPtrT<mzIComNativePointer> native = object;
    void* proxy = nullptr;
    if (!native || native->getNativePointer(prx_TcClassProxyBase::names.name, &nativePointerMarker, proxy) != mzOk)
        return {};
    return static_cast<prx_TcClassProxyBase*>(proxy);
}

namespace {

modelObjectC objectOf(const mzComVariantC& value) {
    const objectProxyC proxy = variantToProxyPtr(value);
    return proxy ? proxy->getModelObjectAutoPtr() : modelObjectC();
}

[[noreturn]] void refuse(const operationC& operation, const mzComStringC& parameter) {
    operation.fail("The parameter <", parameter, "> is not a valid Teamcenter object !");
}

} // namespace

objectProxyC requireProxy(const mzComVariantC& value, const operationC& operation, const mzComStringC& parameter) {
    objectProxyC proxy = variantToProxyPtr(value);
    if (!proxy) refuse(operation, parameter);
    return proxy;
}

modelObjectC requireObject(const mzComVariantC& value, const operationC& operation, const mzComStringC& parameter) {
    modelObjectC object = objectOf(value);
    if (!object) refuse(operation, parameter);
    return object;
}

modelObjectsC requireObjects(const scriptValuesC& values, const operationC& operation, const char* parameter) {
    modelObjectsC objects;
    for (const mzComVariantC& value : values)
        if (!objects.emplace_back(objectOf(value)))
            refuse(operation, messageOf(parameter, "[", objects.size() - 1, "]"));
    return objects;
}

std::optional<modelObjectsC> objectsOf(const mzComVariantArrayC& list) {
    modelObjectsC objects;
    for (const mzComVariantC& value : elementsOf(list))
        if (!objects.emplace_back(objectOf(value))) return std::nullopt;
    return objects;
}

Teamcenter::Soa::Common::DateTime dateIn(const scriptRecordC& record, const char* key) {
    if (!record.has(key)) return {};
    const mzIDispatchC date = record.value(key).toIDispatchC();
    if (!date) refuseParameter(record.operation(), key, "a date object");
    return prx_TcAPI::tvxDateTimeToTcDateTime(date);
}
