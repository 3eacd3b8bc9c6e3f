#include "libs/KoraCore/loader/proxy/typeNames.h"

#include "libs/platform/platform.h"

mzComStringC normalizeTypeName(mzComStringC name) {
    for (const char* dropped : {"class ", "struct ", "const ", " "}) name.replace(dropped, "");
    const int32_t qualifier = name.findLast("::");
    if (qualifier < 0) return name;
    const auto start = uint32_t(name.findLast("<", uint32_t(qualifier)) + 1);
    return name.remove(start, uint32_t(qualifier) + 2 - start);
}

mzComStringC mzComTypeLookupCache::lookup(const std::type_info& type) {
    {
        const mzSharedLockGuardC guard(lock_);
        if (const auto known = names_.find(type.name()); known != names_.end()) return known->second;
    }
    mzComStringC name = normalizeTypeName(platform::readableTypeName(type).c_str());
    const mzLockGuardC guard(lock_);
    return names_.try_emplace(type.name(), std::move(name)).first->second;
}
