#include "peers/KoraCore/standIn.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/platform/export.h"
#include "peers/KoraCore/components.h"
#include "peers/KoraCore/logService.h"
#include "peers/KoraCore/marshaller.h"
#include "peers/KoraCore/permanent.h"
#include "peers/KoraCore/server.h"

namespace {

struct standInS final : permanentObjectT<standInI> {
    mzResult startServer() override {
        startModules();
        return mzOk;
    }

    mzResult stopServer() override {
        stopModules();
        return mzOk;
    }

    mzResult setLogLevel(int32_t level, bool intoJournal) override {
        configureLog(level, intoJournal);
        return mzOk;
    }

    mzResult setVariable(const mzComStringC& name, const mzComStringC& value) override {
        setProgramVariable(name.toStdWString().c_str(), value.toStdWString().c_str());
        return mzOk;
    }

    mzResult play(const char* operation, mzResult status) override {
        playFault(operation, status);
        return mzOk;
    }

    mzResult takeJournal(mzComVariantArrayC& lines) override {
        lines = takeJournalLines();
        return mzOk;
    }

    mzResult reset() override {
        mendAllFaults();
        configureLog(logOff, false);
        resetComponents();
        takeJournalLines();
        return mzOk;
    }

    mzResult serve(uint32_t milliseconds) override {
        serveCalls(milliseconds);
        return mzOk;
    }
};

} // namespace

KORA_EXPORT void getStandIn(void** slot) { handOutService<standInI>(permanent<standInS>(), slot); }
