// The module exports nothing: being loaded is what starts it. Only this file attaches it to the engine, and no test
// program links this file.
#include "libs/KoraCadComm/lifeCycle.h"
#include "libs/KoraCore/loader/engine.h"
#include "libs/KoraCore/loader/log.h"

namespace {

constinit logChannelS moduleChannel{.name = "talvero.libs.KoraTeamcenter.KoraTeamcenter"};
const logChannelOwnerS moduleChannelOwner{moduleChannel};

void initCore() {
    mzComPtrT<mzIComEngine> engine;
    getEngine(engine);
    KoraCadComm::KoraCadCommInit(1);
}

const struct moduleStartS {
    moduleStartS() {
        logResolveChannel(moduleChannel);
        initCore();
    }
} moduleStart;

} // namespace
