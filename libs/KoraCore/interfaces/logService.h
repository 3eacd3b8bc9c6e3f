// The engine's log service. It owns the layout and destination of entries and sets each channel's level.
#pragma once

#include "libs/KoraCore/interfaces/objects.h"

// A channel lets the entries through whose level is at least its own.
struct logChannelS {
    static constexpr int32_t unresolved = -2;
    static constexpr int32_t unregistered = 100001;

    std::atomic<int32_t> level{unresolved};
    const char* name = nullptr;
};

struct mzILogService : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("mzILogService");
    static constexpr const char* getter = "getLogService";

    virtual mzResult resolve(logChannelS* channel) = 0;
    virtual mzResult unused2() { return mzFailed; }
    virtual mzResult write(logChannelS* channel, uint32_t level, const char* file, const char* signature, int32_t line,
                           const mzComStringC* text) = 0;
    virtual mzResult unused4() { return mzFailed; }
    virtual mzResult unused5() { return mzFailed; }
    virtual mzResult unused6() { return mzFailed; }
    virtual mzResult unused7() { return mzFailed; }
    virtual mzResult unused8() { return mzFailed; }
    virtual mzResult unregister(logChannelS* channel) = 0;
};
