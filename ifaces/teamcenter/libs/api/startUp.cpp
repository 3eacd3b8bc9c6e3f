#include "ifaces/teamcenter/libs/api/startUp.h"

#include "ifaces/teamcenter/libs/api/scriptCollections.h"
#include "ifaces/teamcenter/libs/api/settings.h"
#include "libs/KoraCadComm/lifeCycle.h"
#include "libs/KoraCore/loader/calls/typedCalls.h"
#include "libs/KoraCore/loader/engine/engine.h"
#include "libs/KoraCore/loader/values/log.h"
#include "libs/KoraCore/loader/values/path.h"
#include "libs/KoraCore/loader/values/systemFunctions.h"
#include "libs/platform/platform.h"

namespace {

void prependToSearchPath(const mzComPathC& folder) {
    const std::u16string path = folder.toString().toStdWString() + platform::pathListSeparator() +
                                platform::environmentVariable(u"PATH").value_or(u"");
    platform::setEnvironmentVariable(u"PATH", path);
    KORA_LOG(logTrace, "IFACE_Teamcenter:: setenv:: PATH=" + mzComStringC(path));
}

void loadLibrariesIn(const mzComPathC& folder) {
    const mzIDispatchC fileSystem("Scripting.FileSystemObject");
    const mzIDispatchC files =
        invokeWithArgsT(fileSystem, "GetFolder", folder.toString()).toIDispatchC().getPropertyObject("Files");
    for (int32_t i = 0, count = collectionCount(files); i < count; ++i) {
        const mzIDispatchC file = collectionItemAt(files, i).toIDispatchC();
        const mzComStringC path = folder.join(textOf(file.getProperty("Name"))).toString();
        if (!path.endsWith(mzComStringC(platform::moduleSuffix()), ignoreCase)) continue;
        KORA_LOG(logTrace, "LoadLibrary(" + path + ")");
        platform::loadModule(path.toStdWString());
    }
}

} // namespace

void initCore() {
    mzComPtrT<mzIComEngine> engine;
    getEngine(engine);

    const mzComPathC clientFolder(KoraCadSystem::resolveEnvironment("%TALVERO%/libs/x86/64/custom/teamcenter/112"));
    prependToSearchPath(clientFolder);

    KORA_LOG(logTrace, "IFACE_Teamcenter:: KoraCadCommInit");
    KoraCadComm::KoraCadCommInit(1);

    if (readDllSetting("preload_teamcenter_dlls", "0") == "1") loadLibrariesIn(clientFolder);
    // An entry without a value leaves the choice to the server, as no entry does; the login still needs an encoding.
    const mzComStringC configured = readDllSetting("string_encoding", "");
    setTcStringEncoding(configured.isEmpty() ? messageOf("cp", platform::localCodePage()) : configured);
}
