#include "libs/KoraCore/loader/proxy/callAdapter.h"

#include "libs/KoraCore/loader/proxy/typeNames.h"

mzComStringC typeNameOf(const proxyTypeRefS& type) {
    return type.scriptName ? type.scriptName : mzComTypeLookupCache::instance()->lookup(*type.type);
}
