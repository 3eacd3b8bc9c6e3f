// A test of the Teamcenter interface begins with a fresh server, UTF-8, no settings and no last error text.
#pragma once

#include "ifaces/teamcenter/libs/api/tcText.h"
#include "peers/teamcenter/control.h"
#include "tests/libs/KoraCore/loader/fixtures.h"

inline constexpr const char* host = "http://teamcenter.example/tc";

class teamcenterTestC : public standInTestC {
protected:
    teamcenterTestC() {
        standIn().setVariable("TALVERO_SETUP", mzComStringC(folder.path()));
        Teamcenter::control("reset");
        setTcStringEncoding("UTF-8");
        setTcLastErrorText("");
    }

    void writeSettings(std::string_view text) const { folder.write(u"teamcentercoreiface.cfg", text); }

    const scratchFolderC folder;
};

// The text of the script error that `work` raises.
std::string failureOf(auto work) {
    try {
        work();
    } catch (const proxyExecuteExceptionC& failure) {
        return failure.description.toStdString();
    }
    return "no failure";
}
