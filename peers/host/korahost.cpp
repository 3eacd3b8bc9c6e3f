// korahost SCRIPT.lua [ARGUMENT...] stands in for the product's host: it loads the module and runs a script while the
// component server is up. The exit code is 0, 1 after a failure, or 2 when there is no script to run.
#include "libs/KoraCore/loader/engine/services.h"
#include "libs/platform/platform.h"
#include "peers/KoraCore/standIn.h"
#include "peers/host/application.h"
#include "peers/host/engineLibrary.h"
#include "peers/host/errorReport.h"
#include "peers/host/scriptSearch.h"
#include "peers/host/teamcenterLibrary.h"
#include "peers/script/luaErrors.h"
#include "peers/script/luaState.h"
#include "peers/script/luaValues.h"

#include <cstdio>

namespace {

constexpr const char* usage = "usage: korahost SCRIPT.lua [ARGUMENT...]\n";

// As in Lua's own interpreter: the program is arg[-1], the script arg[0].
void setArgTable(lua_State* lua, const mzComVariantArrayC& commandLine) {
    lua_newtable(lua);
    for (uint32_t i = 0; i < commandLine.count(); ++i) {
        pushValue(lua, commandLine[i]);
        lua_rawseti(lua, -2, lua_Integer(i) - 1);
    }
    lua_setglobal(lua, "arg");
}

// The script's objects are released on return, while the server still runs.
mzResult runScript(const mzComVariantArrayC& commandLine, mzComPtrT<mzIException>& error) {
    const mzComStringC script = variantToString(commandLine[1]);
    const auto prepare = [&](lua_State* lua) {
        setArgTable(lua, commandLine);
        openEngineLibrary(lua);
        openTeamcenterLibrary(lua);
        searchScriptsBeside(lua, script);
    };
    luaStateC state;
    if (const mzResult status = state.protect(prepare, error)) return status;
    const mzResult status = state.runFile(script, commandLine.slice(2, commandLine.count() - 2), error);
    terminateApplication();
    return status;
}

mzResult host(const mzComVariantArrayC& commandLine, mzComPtrT<mzIException>& error) {
    if (const mzResult status = loadProductModule("KoraTeamcenter112", error)) return status;
    engineService<standInI>()->startServer();
    const mzResult status = runScript(commandLine, error);
    engineService<standInI>()->stopServer();
    return status;
}

} // namespace

int main(int argc, char** argv) {
    const std::vector<std::u16string> words = platform::commandLine(argc, argv);
    if (words.size() < 2) {
        std::fputs(usage, stderr);
        return scriptUnreadable;
    }
    if (words[1] == u"--help") {
        std::fputs(usage, stdout);
        return 0;
    }
    mzComVariantArrayC commandLine;
    for (const std::u16string& word : words) commandLine << mzComStringC(word);

    mzComPtrT<mzIException> error;
    const mzResult status = host(commandLine, error);
    if (status != mzOk) {
        std::fflush(stdout);
        std::fprintf(stderr, "%s\n", errorReport(error).c_str());
    }
    return int(status);
}
