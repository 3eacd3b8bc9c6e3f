#include "peers/KoraCore/logService.h"

#include "libs/KoraCadSystem/modules.h"
#include "libs/platform/export.h"
#include "peers/KoraCore/permanent.h"

#include <cstdio>
#include <mutex>
#include <set>

namespace {

class logServiceC final : public permanentObjectT<mzILogService> {
public:
    mzResult resolve(logChannelS* channel) override {
        // The log tells what the modules do, not how the engine's own components serve them.
        if (moduleFileNameOf(channel) == thisModuleFileName()) {
            channel->level = logChannelS::unregistered;
            return mzOk;
        }
        const std::lock_guard guard(lock_);
        channels_.insert(channel);
        channel->level = level_;
        return mzOk;
    }

    mzResult write(logChannelS* channel, uint32_t level, const char*, const char*, int32_t,
                   const mzComStringC* text) override {
        if (intoJournal_)
            journal("log " + mzComStringC::number(int32_t(level)) + " " + *text);
        else
            std::fprintf(stderr, "%u %s: %s\n", level, channel->name, text->toStdString().c_str());
        return mzOk;
    }

    mzResult unregister(logChannelS* channel) override {
        journal(mzComStringC("unregister channel ") + channel->name);
        const std::lock_guard guard(lock_);
        channels_.erase(channel);
        channel->level = logChannelS::unregistered;
        return mzOk;
    }

    void configure(int32_t level, bool intoJournal) {
        const std::lock_guard guard(lock_);
        level_ = std::clamp(level, 0, logOff);
        intoJournal_ = intoJournal;
        for (logChannelS* channel : channels_) channel->level = level_;
    }

private:
    std::mutex lock_;
    std::set<logChannelS*> channels_;
    int32_t level_ = logOff;
    std::atomic<bool> intoJournal_{false};
};

} // namespace

void configureLog(int32_t level, bool intoJournal) { permanent<logServiceC>().configure(level, intoJournal); }

KORA_EXPORT void getLogService(void** slot) { handOutService<mzILogService>(permanent<logServiceC>(), slot); }
