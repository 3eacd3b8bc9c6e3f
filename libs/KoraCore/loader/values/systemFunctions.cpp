#include "libs/KoraCore/loader/values/systemFunctions.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/modules.h"
#include "libs/KoraCore/loader/values/log.h"
#include "libs/KoraCore/loader/values/path.h"
#include "libs/KoraCore/loader/values/variables.h"

// These entries name the library as their source, not the file.
#define TRACK(text)                                                                                                    \
    if (currentLogLevel() <= logTrace)                                                                                 \
    logWrite(codetrackChannel, logTrace, {"KoraCadSystem", __PRETTY_FUNCTION__, __LINE__}, text)

namespace KoraCadSystem {

mzComStringC resolveEnvironment(const mzComStringC& text) {
    TRACK("Resolve Input =" + text);
    mzComStringC resolved = resolveVariables(text, fromEverySource);
    TRACK("Resolve Output=" + resolved);
    return resolved;
}

bool fileExists(const mzComStringC& path) {
    const mzComPathC file(path);
    const bool found = file.exists() && file.isFile();
    TRACK("FileExists:" + path + "=" + mzComStringC::number(found));
    return found;
}

bool pathExists(const mzComStringC& path) {
    const mzComPathC folder(path);
    const bool found = folder.exists() && folder.isDirectory();
    TRACK("PathExists:" + path + "=" + mzComStringC::number(found));
    return found;
}

bool copyFile(const mzComStringC& source, const mzComStringC& destination) {
    const bool copied = mzComPathC(source).copyTo(destination);
    TRACK("CopyFile:" + source + "->" + destination + "=" + mzComStringC::number(copied));
    return copied;
}

bool deleteFile(const mzComStringC& path) {
    const bool deleted = mzComPathC(path).remove();
    TRACK("deleteFile:" + path + "=" + mzComStringC::number(deleted));
    return deleted;
}

mzComStringC currentModulName() {
    mzComStringC name = thisModuleBaseName();
    TRACK("CurrentModulName=" + name);
    return name;
}

mzComStringC currentModulPath() {
    mzComStringC path = thisModuleFileName();
    TRACK("CurrentModulPath=" + path);
    return path;
}

mzComStringC translateString(const mzComStringC& text) {
    static const mzComStringC context = currentModulName();
    mzComStringC translated = mzComStringC::translate(text, context);
    TRACK("Translate '" + text + "'->'" + translated + "'");
    return translated;
}

} // namespace KoraCadSystem
