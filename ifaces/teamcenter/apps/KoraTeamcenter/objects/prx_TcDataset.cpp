#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/tcProxyClasses.h"
#include "ifaces/teamcenter/libs/api/exceptions.h"

namespace {

constexpr int32_t logWarning = 30000;

bool skipsReference(size_t index) {
    return skipsInaccessibleElement(inaccessibleElementText(index, "in the ref_list"));
}

// A file has no object_name.
std::optional<mzComStringC> nameOf(const objectProxyC& reference) {
    for (const char* property : {"object_name", "original_file_name"}) {
        try {
            return reference->getProperty(property);
        } catch (const givenUpExecuteExceptionC&) {
            throw;
        } catch (...) {
            continue;
        }
    }
    return std::nullopt;
}

} // namespace

const proxyMethodEntry prx_TcDataset::members[] = {
    method<&prx_TcDataset::getItemRevision>("getItemRevision"),
    method<&prx_TcDataset::getNamedReferencesByType>("getNamedReferencesByType"),
    method<&prx_TcDataset::getNamedReferencesByName>("getNamedReferencesByName"),
    {},
};

mzComPtrT<prx_TcItemRevision> prx_TcDataset::getItemRevision() {
    const auto operation = enter("getItemRevision()");
    const objectProxyC proxy = variantToProxyPtr(getPropertyByType2("item_revision", "ModelObject"));
    return dynamic_cast<prx_TcItemRevision*>(proxy.get());
}

mzComVariantArrayC prx_TcDataset::getNamedReferencesByType(const mzComStringC& referencesObjectType) {
    const auto operation = enter("getNamedReferencesByType(referencesObjectType)");
    const modelObjectsC references = fetch(getDatasetAutoPtr(), "ref_list").getModelObjectArrayValue();
    mzComVariantArrayC found;
    for (size_t i = 0; i < references.size(); ++i) {
        if (!references[i]) {
            if (skipsReference(i)) continue;
            operationC(prx_TcClassProxyBase::names.name, "getNamedReferencesByType")
                .raise("Cought (...). Element #", i, " of the ref_list is inaccessible!");
        }
        if (isOfTypeInternal(references[i], referencesObjectType, true))
            found << makeFittingProxy(references[i], api());
    }
    return found;
}

mzComVariantArrayC prx_TcDataset::getNamedReferencesByName(const mzComStringC& referencesObjectName) {
    const auto operation = enter("getNamedReferencesByName(referencesObjectName)");
    const modelObjectsC references = fetch(getDatasetAutoPtr(), "ref_list").getModelObjectArrayValue();
    mzComVariantArrayC found;
    for (size_t i = 0; i < references.size(); ++i) {
        if (!references[i]) {
            if (skipsReference(i)) continue;
            throw KoraTeamcenterException("prx_TcClassProxyBase::getNamedReferencesByName",
                                          messageOf("Catched (...). Element #", i, " of the ref_list is inaccessible!"),
                                          notLoadedCode);
        }
        const mzComVariantC reference = makeFittingProxy(references[i], api());
        const std::optional<mzComStringC> name = nameOf(variantToProxyPtr(reference));
        if (!name)
            operation.log(logWarning,
                          ": Dropped named references having neither object_name nor original_file_name property!");
        else if (*name == referencesObjectName)
            found << reference;
    }
    return found;
}
