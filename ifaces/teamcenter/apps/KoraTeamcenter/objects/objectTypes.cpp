// The type of a proxy's object: tests of it, the class of proxy that fits it, and the proxy in a script value.
#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "libs/KoraCore/loader/proxy/tearOff.h"

#include <algorithm>

namespace {

// Goes through all the names that a type answers to, without building a list of them.
bool anyNameOf(const Teamcenter::Soa::Client::Type& type, const auto& matches) {
    const std::vector<std::string>& hierarchy = type.getClassNameHierarchy();
    const auto any = [&](const auto& test) {
        return test(type.getName()) || std::any_of(hierarchy.begin(), hierarchy.end(), test) ||
               (test("WorkspaceObject") && type.getName() == "BOMLine");
    };
    return any(matches) ||
           (matches("ModelObject") && any([](std::string_view name) { return name == "WorkspaceObject"; }));
}

struct proxyClassS {
    std::string_view type;
    const char* name;
    prx_TcClassProxyBase* (*make)(const modelObjectC&, const prx_TcAPI&);
};

template<class T>
constexpr proxyClassS classFor(std::string_view type) {
    return {type, T::names.name, [](const modelObjectC& object, const prx_TcAPI& api) -> prx_TcClassProxyBase* {
                return new T(object, api);
            }};
}

// The first that fits wins.
constexpr proxyClassS proxyClasses[] = {
    classFor<prx_TcItem>("Item"),
    classFor<prx_TcItemRevision>("ItemRevision"),
    classFor<prx_TcDataset>("Dataset"),
    classFor<prx_TcImanFile>("ImanFile"),
    classFor<prx_TcFolder>("Folder"),
    classFor<prx_TcUser>("User"),
    classFor<prx_TcGroup>("Group"),
    classFor<prx_TcPSBOMViewRevision>("PSBOMViewRevision"),
    classFor<prx_TcPSBOMView>("PSBOMView"),
    classFor<prx_TcWorkspaceObject>("WorkspaceObject"),
    classFor<prx_TcModelObject>("ModelObject"),
};

const proxyClassS* classFitting(const ModelObject& object) {
    for (const proxyClassS& each : proxyClasses)
        if (isKindOf(object, each.type)) return &each;
    return nullptr;
}

const proxyClassS* classNamed(const mzComStringC& name) {
    for (const proxyClassS& each : proxyClasses)
        if (name.compare(each.name, ignoreCase) == 0) return &each;
    return nullptr;
}

} // namespace

bool isKindOf(const ModelObject& object, std::string_view typeName) {
    return anyNameOf(*object.getType(), [&](std::string_view name) {
        return std::equal(name.begin(), name.end(), typeName.begin(), typeName.end(),
                          [](char a, char b) { return foldAscii(a) == foldAscii(b); });
    });
}

mzComVariantC makeFittingProxy(const modelObjectC& object, const prx_TcAPI& api) {
    const proxyClassS* fitting = object ? classFitting(*object) : nullptr;
    if (!fitting) return makeProxy<prx_TcModelObject>(object, api);
    return objectProxyC(fitting->make(object, api));
}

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

bool prx_TcClassProxyBase::isOfType(const mzComStringC& typeName, bool checkParentTypes) {
    const auto operation = enter("isOfType(typeName, checkParentTypes)");
    return isOfTypeInternal(validObject(operation), typeName, checkParentTypes);
}

bool prx_TcClassProxyBase::isOfTypeInternal(const modelObjectC& modelObject, const mzComStringC& typeName,
                                            bool checkParentTypes) {
    const auto operation = enter("isOfTypeInternal(modelObject, typeName, checkParentTypes)");
    if (!modelObject) refuseInvalid(operation);
    const auto matches = [&](const std::string& name) {
        return tcToComString(name).compare(typeName, ignoreCase) == 0;
    };
    const auto& type = *modelObject->getType();
    return checkParentTypes ? anyNameOf(type, matches) : matches(type.getName());
}

mzComVariantC prx_TcClassProxyBase::convertToAuto() {
    const auto operation = enter("convertToAuto()");
    const modelObjectC object = validObject(operation);
    const proxyClassS* fitting = classFitting(*object);
    return objectProxyC(fitting ? fitting->make(object, api()) : this);
}

mzComVariantC prx_TcClassProxyBase::convertTo(const mzComStringC& targetPrxTypeName) {
    const auto operation = enter("convertTo(targetPrxTypeName)");
    const proxyClassS* target = classNamed(targetPrxTypeName);
    mzComStringC refusal;
    if (target) {
        const modelObjectC object = getModelObjectAutoPtr();
        if (!object) operation.fail("Dynamic cast failed !");
        if (isKindOf(*object, target->type)) return objectProxyC(target->make(object, api()));
        refusal = messageOf("Called convertTo(", targetPrxTypeName, ") on a ", className(),
                            ". These types are not compatible !");
    } else {
        refusal = "Not supported value for <targetPrxTypeName> provided : <" + targetPrxTypeName + "> !";
    }
    KORA_LOG(logError, refusal);
    operation.raise(refusal);
}
