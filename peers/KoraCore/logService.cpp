#include "peers/KoraCore/logService.h"

#include "libs/KoraCadSystem/modules.h"
#include "libs/KoraCore/loader/values/log.h"
#include "libs/platform/export.h"
#include "peers/KoraCore/permanent.h"

#include <cstdio>
#include <map>
#include <mutex>

namespace {

class logServiceC final : public permanentObjectT<mzILogService> {
public:
    mzResult resolve(logChannelS* channel) override {
        // The log tells what the modules do; of the engine's own components it tells only the errors.
        const int32_t lowest = moduleFileNameOf(channel) == thisModuleFileName() ? logError : 0;
        const std::lock_guard guard(lock_);
        channels_[channel] = lowest;
        channel->level = std::max(level_, lowest);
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
        for (const auto& [channel, lowest] : channels_) channel->level = std::max(level_, lowest);
    }

private:
    std::mutex lock_;
    std::map<logChannelS*, int32_t> channels_; // with the lowest level that each may have
    int32_t level_ = logOff;
    std::atomic<bool> intoJournal_{false};
};

} // namespace

void configureLog(int32_t level, bool intoJournal) { permanent<logServiceC>().configure(level, intoJournal); }

KORA_EXPORT void getLogService(void** slot) { handOutService<mzILogService>(permanent<logServiceC>(), slot); }
