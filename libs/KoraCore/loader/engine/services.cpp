#include "libs/KoraCore/loader/engine/services.h"

#include "libs/KoraCore/loader/engine/startupLoader.h"
#include "libs/platform/platform.h"

#include <cstdio>
#include <cstdlib>

namespace {

// No clean-up runs: it would ask for the missing service again, or wait for a singleton that is half built.
[[noreturn]] void endProcess() {
    std::fflush(nullptr);
    std::_Exit(-42);
}

} // namespace

void reportStartupError(const char* text) {
    if (!platform::environmentVariable(u"KORA_BUILD")) return platform::fatalBox("Fatal KORA Startup Error", text);
    std::printf("%s\n", text);
    endProcess();
}

void fatalStartupError(const char* text) {
    reportStartupError(text);
    endProcess();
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
