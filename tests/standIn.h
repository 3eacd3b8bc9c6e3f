// For tests that run against the stand-in engine: a fixture with a running server, playing faults, reading the
// journal, and printing texts and values in failure messages. peers/KoraCore/faults.h lists faults and journal lines.
#pragma once

#include "libs/KoraCore/loader/engine/engine.h"
#include "libs/KoraCore/loader/engine/services.h"
#include "libs/KoraCore/loader/values/variant.h"
#include "peers/KoraCore/standIn.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

inline standInI& standIn() { return *engineService<standInI>(); }

inline void play(const std::string& operation, mzResult status = mzFailed) {
    standIn().play(operation.c_str(), status);
}

// The lines since the last reading that begin with `prefix`; the others are dropped.
inline std::vector<std::string> takeJournal(std::string_view prefix = {}) {
    mzComVariantArrayC taken;
    standIn().takeJournal(taken);
    std::vector<std::string> lines;
    for (uint32_t i = 0; i < taken.count(); ++i)
        if (std::string line = variantToString(taken[i]).toStdString(); line.starts_with(prefix))
            lines.push_back(std::move(line));
    return lines;
}

// A test begins attached, with the server running, no faults, no log and an empty journal.
class standInTestC : public testing::Test {
protected:
    standInTestC() {
        standIn().reset();
        mzComPtrT<mzIComEngine> engine;
        getEngine(engine);
        standIn().startServer();
        takeJournal();
    }

    ~standInTestC() override {
        standIn().reset();
        standIn().stopServer();
    }
};

inline void PrintTo(const mzComStringC& text, std::ostream* out) { *out << '"' << text.toStdString() << '"'; }

inline void PrintTo(const mzComVariantC& value, std::ostream* out) {
    *out << value.typeName().toStdString() << '(' << value.valueText().toStdString() << ')';
}
