#include "libs/KoraCore/loader/values/log.h"

#include "libs/KoraCore/loader/engine/refCounted.h"
#include "libs/KoraCore/loader/engine/services.h"

constinit logChannelS codetrackChannel{.name = "talvero.codetrack"};

namespace {

const logChannelOwnerS codetrackOwner{codetrackChannel};

struct mzILogServiceFallback : mzComObjectT<mzILogService> {
    mzResult resolve(logChannelS*) override { return mzOk; }
    mzResult write(logChannelS*, uint32_t, const char*, const char*, int32_t, const mzComStringC*) override {
        return mzOk;
    }
    mzResult unregister(logChannelS*) override { return mzOk; }
};

// It lives in static storage and is never destroyed: creating it cannot fail, and logging goes on during exit.
mzILogService* loggerFallback() {
    alignas(mzILogServiceFallback) static std::byte storage[sizeof(mzILogServiceFallback)];
    static mzILogService* const fallback = ::new (storage) mzILogServiceFallback;
    fallback->addRef();
    return fallback;
}

} // namespace

mzILogService* logService() {
    static constinit std::atomic<mzILogService*> kept{nullptr};
    if (!kept) {
        auto* service = static_cast<mzILogService*>(findEngineService(mzILogService::getter));
        kept = service ? service : loggerFallback();
    }
    return kept;
}

void logResolveChannel(logChannelS& channel) { logService()->resolve(&channel); }

void logWrite(logChannelS& channel, int32_t level, const codeLocationS& where, const mzComStringC& text) {
    logService()->write(&channel, uint32_t(level), where.file, where.signature, int32_t(where.line), &text);
}

void logChannelRelease(logChannelS& channel) {
    const int32_t level = channel.level;
    if (level != logChannelS::unresolved && level != logChannelS::unregistered) logService()->unregister(&channel);
}
