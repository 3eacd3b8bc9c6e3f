#include "libs/KoraCadComm/persistentCounter.h"

#include "libs/KoraCore/loader/values/systemFunctions.h"

#include <limits>

namespace KoraCadComm {

namespace {

// A call that failed answers just as it does for an entry that is not there.
bool lastCallWorked() { return !getLastException(); }

} // namespace

PersistentCounterC::PersistentCounterC(const mzComStringC& fileName, const mzComStringC& section,
                                       const mzComStringC& key, int32_t defaultValue)
    : path_(KoraCadSystem::resolveEnvironment(fileName)), section_(section), key_(key) {
    KORA_LOG(logTrace, "PersistentCounterC CTOR");
    const configFileC file = namedFile();
    if (loadForChange(file) && !file.EntryExists(section_, key_) && lastCallWorked()) store(file, defaultValue);
}

int32_t PersistentCounterC::getExecutionCounter() const {
    return traced("getExecutionCounter()", [&] {
        const configFileC file = namedFile();
        file.LoadConfig();
        return lastCallWorked() ? file.GetEntry(section_, key_).toInt() : 0;
    });
}

bool PersistentCounterC::setExecutionCounter(int32_t newValue) {
    return traced("setExecutionCounter( newValue )", [&] {
        const configFileC file = namedFile();
        return loadForChange(file) && store(file, newValue);
    });
}

void PersistentCounterC::operator++(int) {
    const int32_t count = getExecutionCounter();
    if (lastCallWorked() && count < std::numeric_limits<int32_t>::max()) setExecutionCounter(count + 1);
}

configFileC PersistentCounterC::namedFile() const {
    configFileC file = createConfigFile();
    file.SetConfigName(path_.toString());
    return file;
}

// Saving a file that is there but was not loaded would drop its other entries.
bool PersistentCounterC::loadForChange(const configFileC& file) const {
    if (!path_.exists() || file.LoadConfig()) return true;
    KORA_LOG(logError, "counter not stored, failed to load " + path_.toString());
    return false;
}

bool PersistentCounterC::store(const configFileC& file, int32_t value) const {
    file.AddEntry(section_, key_, mzComStringC::number(value));
    if (lastCallWorked()) file.SaveConfig();
    if (lastCallWorked()) return true;
    KORA_LOG(logError, "counter not stored, failed to save " + path_.toString());
    return false;
}

} // namespace KoraCadComm
