#include "libs/KoraCore/loader/callAdapter.h"

#include "libs/KoraCore/loader/typeNames.h"

mzComStringC typeNameOf(const proxyTypeRefS& type) {
    return type.scriptName ? type.scriptName : mzComTypeLookupCache::instance()->lookup(*type.type);
}
