// The engine's services: each is fetched through its exported getter on first use and kept for the life of the process.
#pragma once

#include <atomic>

// With KORA_BUILD set it prints the text and ends the process with the exit code -42; else it shows it and returns.
void reportStartupError(const char* text);
// The same, but the process ends either way.
[[noreturn]] void fatalStartupError(const char* text);

// Null when the engine has no such service.
void* findEngineService(const char* getter);
// A missing service is a fatal start-up error.
void* requireEngineService(const char* getter);

// Two threads that both find the pointer unset store the same service, so no lock is needed.
template<class Service>
Service* engineService() {
    static constinit std::atomic<Service*> kept{nullptr};
    Service* service = kept.load(std::memory_order_acquire);
    if (!service) [[unlikely]]
        kept = service = static_cast<Service*>(requireEngineService(Service::getter));
    return service;
}
