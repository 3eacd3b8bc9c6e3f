#include "ifaces/teamcenter/libs/api/settings.h"

#include "libs/KoraCadComm/configFile.h"
#include "libs/KoraCore/loader/values/path.h"
#include "libs/KoraCore/loader/values/systemFunctions.h"

mzComStringC readTcCoreIfaceSetting(const mzComStringC& section, const mzComStringC& key,
                                    const mzComStringC& defaultValue) {
    const KoraCadComm::configFileC file = KoraCadComm::createConfigFile();
    if (!file) return defaultValue;
    file.LoadConfig(
        mzComPathC(KoraCadSystem::resolveEnvironment("%TALVERO_SETUP%/teamcentercoreiface.cfg")).toString());
    return file.GetEntry(section, key, defaultValue);
}
