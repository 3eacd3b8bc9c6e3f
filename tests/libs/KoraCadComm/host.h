// What the layer's tests share: a CAD application to bind, and the host's side of the story out of the journal.
#pragma once

#include "libs/KoraCadComm/applicationProxy.h"
#include "libs/KoraCadComm/binding.h"
#include "libs/KoraCore/loader/values/log.h"
#include "tests/standIn.h"

using namespace KoraCadComm;
using lines = std::vector<std::string>;
using testing::ElementsAre;
using testing::IsEmpty;

// The journal's lines that begin with `prefix`, without it.
inline lines takeLines(const std::string& prefix) {
    lines taken = takeJournal(prefix);
    for (std::string& line : taken) line.erase(0, prefix.size());
    return taken;
}

inline lines hostCalls() { return takeLines("host "); }

// What the user was shown of errors, and what was logged as one beside that.
struct complaintsS {
    lines shown, logged;

    bool operator==(const complaintsS&) const = default;
    friend void PrintTo(const complaintsS& complaints, std::ostream* out) {
        *out << "shown " << testing::PrintToString(complaints.shown) << ", logged "
             << testing::PrintToString(complaints.logged);
    }
};

inline complaintsS complaints() {
    complaintsS found;
    for (const std::string& line : takeJournal()) {
        if (line.starts_with("host exception(")) found.shown.push_back(line.substr(15, line.size() - 16));
        // The text of an error that is being shown begins with a line feed.
        if (line.starts_with("log 40000 ") && line[10] != '\n') found.logged.push_back(line.substr(10));
    }
    return found;
}

inline const std::string nullCall = "Invoke: Call on NULL object";
inline std::string played(const std::string& member) { return member + ": played fault"; }
inline std::string unconverted(const std::string& member) {
    return "Typeconversion: Error convert return value in method '" + member + "'";
}

// The calls as the host sees them when they are made in a local context.
inline lines inContext(lines calls, const std::string& application = "nothing") {
    calls.insert(calls.begin(), {"CreateContext()", "AddVariable(UserApp, " + application + ")", "activate()"});
    calls.push_back("Deactivate()");
    return calls;
}

class testApplicationC : public cadApplicationProxyC {
public:
    mzComStringC CadName() override { return "TestCAD"; }
    mzComStringC CadVersion() override { return "7"; }

    mzResult OnCommandLineInitialized() override { return got("commandLine"); }
    mzResult OnGuiInitialized() override { return got("gui"); }
    mzResult OnScriptingInitialized() override { return got("scripting"); }
    mzResult OnApplicationInitialized() override { return got("application"); }
    mzResult OnApplicationTerminated() override { return got("terminated"); }

    lines signals;

private:
    mzResult got(const char* signal) {
        signals.push_back(signal);
        return mzOk;
    }
};

// A test begins with no application bound and with errors logged into the journal.
class cadCommTestC : public standInTestC {
protected:
    cadCommTestC() { begin(); }
    ~cadCommTestC() override { begin(); }

    // Also between the cases of a table.
    void begin() {
        standIn().reset();
        handBackUserApplication();
        loadEnvironment({}, "", "");
        standIn().setLogLevel(logError, true);
        application->signals.clear();
        takeJournal();
    }

    bool bind() { return setUserApplication(dispatch, "DemoCAD", "Demo CAD 7"); }

    void restartServer() {
        standIn().stopServer();
        standIn().startServer();
    }

    // The layer's trace of an operation, without the dispatch road's own entries.
    lines traceOf(auto operation) {
        standIn().setLogLevel(logTrace, true);
        takeJournal();
        operation();
        lines trace = takeLines("log ");
        standIn().setLogLevel(logError, true);
        std::erase_if(trace, [](const std::string& line) { return line.find("invokebyname") != line.npos; });
        return trace;
    }

    testApplicationC* const application = new testApplicationC;
    const mzComPtrT<mzIDispatch> dispatch = application;
};
