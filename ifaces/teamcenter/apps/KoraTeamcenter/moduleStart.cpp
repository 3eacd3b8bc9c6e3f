// The module exports nothing: being loaded is what starts it. Only this file attaches it to the engine, and no test
// program links this file.
#include "ifaces/teamcenter/libs/api/startUp.h"
#include "libs/KoraCore/loader/engine/engine.h"
#include "libs/KoraCore/loader/engine/serverState.h"
#include "libs/KoraCore/loader/values/log.h"

namespace {

constinit logChannelS moduleLogChannel{.name = "talvero.libs.KoraTeamcenter.KoraTeamcenter"};
const logChannelOwnerS moduleLogChannelOwner{moduleLogChannel};

// The module has no resources, so its tree is an empty root folder: name, flags, number of children and first child.
constexpr uint8_t moduleResourceTree[] = {0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 1};

class mzComAutoResource final : mzComServerStateEventC {
public:
    mzComAutoResource() : mzComServerStateEventC(100) { notifyStartedIfRunning(); }

private:
    mzResult serverInit() override {
        callEngine(&mzIResourceRegistry::registerResource, moduleResourceTree);
        return mzOk;
    }
    mzResult serverDone() override {
        callEngine(&mzIResourceRegistry::unregisterResource, moduleResourceTree);
        return mzOk;
    }
};

class mzComAutoTranslator final : mzComServerStateEventC {
public:
    mzComAutoTranslator() : mzComServerStateEventC(90) { notifyStartedIfRunning(); }

private:
    mzResult serverInit() override {
        callEngine(&mzITranslationRegistry::registerDomain, "KoraTeamcenter112");
        return mzOk;
    }
};

const struct moduleStartS {
    moduleStartS() {
        logResolveChannel(moduleLogChannel);
        initCore();
    }
} moduleStart;
const mzComAutoResource resource;
const mzComAutoTranslator translator;

} // namespace
