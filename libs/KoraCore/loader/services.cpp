#include "libs/KoraCore/loader/services.h"

#include "libs/KoraCore/loader/startupLoader.h"
#include "libs/platform/platform.h"

#include <cstdio>
#include <cstdlib>

void fatalStartupError(const char* text) {
    if (platform::environmentVariable(u"KORA_BUILD"))
        std::printf("%s\n", text);
    else
        platform::fatalBox("Fatal KORA Startup Error", text);
    // No clean-up runs: it would ask for the missing service again, or wait for a singleton that is half built.
    std::fflush(nullptr);
    std::_Exit(-42);
}

void* findEngineService(const char* getter) {
    void* address = nullptr;
    void* service = nullptr;
    if (lookupExport(getter, &address)) reinterpret_cast<void (*)(void**)>(address)(&service);
    return service;
}

void* requireEngineService(const char* getter) {
    void* service = findEngineService(getter);
    if (!service) fatalStartupError((std::string("Error Load Service:") + getter).c_str());
    return service;
}
