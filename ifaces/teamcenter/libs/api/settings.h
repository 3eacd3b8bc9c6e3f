// The settings of the Teamcenter interface: teamcentercoreiface.cfg in the product's settings folder.
// The file is read anew for every value, so a change takes effect without a restart.
#pragma once

#include "libs/KoraCore/loader/values/text.h"

mzComStringC readTcCoreIfaceSetting(const mzComStringC& section, const mzComStringC& key,
                                    const mzComStringC& defaultValue);

// A value of the section DLLSETTINGS. Switches are compared as text: "1 " and "true" are not "1".
inline mzComStringC readDllSetting(const mzComStringC& key, const mzComStringC& defaultValue) {
    return readTcCoreIfaceSetting("DLLSETTINGS", key, defaultValue);
}
