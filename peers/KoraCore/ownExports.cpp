// The engine writes its components with the framework, like any module. The engine that its copy of the framework
// talks to is this very module, wherever it was loaded from.
#include "libs/KoraCadSystem/modules.h"
#include "libs/KoraCore/loader/engine/startupLoader.h"
#include "libs/platform/platform.h"

bool lookupExport(const char* exportName, void** slot) {
    if (!*slot) *slot = platform::findSymbol(platform::loadModule(thisModuleFileName()), exportName);
    return *slot != nullptr;
}
