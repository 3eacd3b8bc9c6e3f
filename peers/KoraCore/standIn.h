// What the stand-in engine offers its host and the tests beyond a real engine's interfaces: starting the server,
// playing faults, and a journal of what it was asked. It is fetched like a service: engineService<standInI>().
#pragma once

#include "libs/KoraCore/interfaces/objects.h"

struct standInI : mzIUnknown {
    static constexpr mzIIDS iid = iidFromName("standInI");
    static constexpr const char* getter = "getStandIn";

    // For every attached module. One that attaches while the server runs is started at once.
    virtual mzResult startServer() = 0;
    virtual mzResult stopServer() = 0;

    // Every channel lets entries from this level on through: to standard error, or into the journal as "log LEVEL
    // TEXT".
    virtual mzResult setLogLevel(int32_t level, bool intoJournal) = 0;

    // In the engine's environment, ahead of start.env and the process's own.
    virtual mzResult setVariable(const mzComStringC& name, const mzComStringC& value) = 0;

    // From now on the operation fails with this status; 0 mends it. faults.h lists the operations.
    virtual mzResult play(const char* operation, mzResult status) = 0;
    // Hands out the journal's lines, oldest first, and empties it.
    virtual mzResult takeJournal(mzComVariantArrayC& lines) = 0;
    // No faults, an empty journal, no log.
    virtual mzResult reset() = 0;

    // Makes the calls that are marshalled to this thread meanwhile, as the engine's wait does. No fault cuts it short,
    // and it leaves no line in the journal.
    virtual mzResult serve(uint32_t milliseconds) = 0;
};
