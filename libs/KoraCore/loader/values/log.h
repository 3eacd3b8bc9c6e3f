// Log entries by channel and level, written through the engine's log service or, when it has none, to nowhere.
// The text of an entry is built only when its channel lets it through.
#pragma once

#include "libs/KoraCore/interfaces/logService.h"
#include "libs/KoraCore/loader/values/text.h"

inline constexpr int32_t logTrace = 5000;
inline constexpr int32_t logInfo = 10000;
inline constexpr int32_t logError = 40000;

// "talvero.codetrack", through which nearly all code logs.
extern constinit logChannelS codetrackChannel;

struct codeLocationS {
    const char* file;
    const char* signature;
    uint32_t line;
};

mzILogService* logService();
void logResolveChannel(logChannelS& channel);
void logWrite(logChannelS& channel, int32_t level, const codeLocationS& where, const mzComStringC& text);
void logChannelRelease(logChannelS& channel);

inline int32_t logLevelOf(logChannelS& channel) {
    if (channel.level.load(std::memory_order_relaxed) == logChannelS::unresolved) [[unlikely]]
        logResolveChannel(channel);
    return channel.level.load(std::memory_order_relaxed);
}

inline int32_t currentLogLevel() { return logLevelOf(codetrackChannel); }

// Stands beside a channel and releases it at exit. The channel itself has no destructor, so that it can still be used.
struct logChannelOwnerS {
    ~logChannelOwnerS() { logChannelRelease(channel); }

    logChannelS& channel;
};

#define KORA_HERE (codeLocationS{__FILE__, __PRETTY_FUNCTION__, __LINE__})

#define KORA_LOG_TO(channel, level, ...)                                                                               \
    (logLevelOf(channel) <= (level) ? logWrite(channel, level, KORA_HERE, __VA_ARGS__) : void())

#define KORA_LOG(level, ...) KORA_LOG_TO(codetrackChannel, level, __VA_ARGS__)
