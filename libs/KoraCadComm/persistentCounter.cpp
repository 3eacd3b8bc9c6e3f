/*
 * Keeps a count as a text entry in a settings file, using a new file object for each read or
 * write. Each operation first names the file and then loads it; a change goes through
 * loadForChange and then store, which adds the entry and saves. Nothing of the count is cached,
 * only the path and the entry's names.
 */
#include "libs/KoraCadComm/persistentCounter.h"

#include "libs/KoraCore/loader/values/systemFunctions.h"

#include <limits>

namespace KoraCadComm {

namespace {

// What the host answers to a load says nothing: only the call can fail.
bool load(const configFileC& file) {
    bool ok = false;
    file.LoadConfig(&ok);
    return ok;
}

} // namespace

PersistentCounterC::PersistentCounterC(const mzComStringC& fileName, const mzComStringC& section,
                                       const mzComStringC& key, int32_t defaultValue)
    : section_(section), key_(key) {
    KORA_LOG(logTrace, "PersistentCounterC CTOR");
    path_ = mzComPathC(KoraCadSystem::resolveEnvironment(fileName));
    const configFileC file = createConfigFile();
    bool asked = false;
    // EntryExists gives 0 both for a missing entry and for a failed call. `asked` separates them,
    // so that a failed question does not overwrite an existing count with the default.
    if (loadForChange(file) && !file.EntryExists(section_, key_, &asked) && asked) store(file, defaultValue);
}

int32_t PersistentCounterC::getExecutionCounter() const { return read().value_or(0); }

bool PersistentCounterC::setExecutionCounter(int32_t newValue) {
    return traced("setExecutionCounter( newValue )", [&] {
        const configFileC file = createConfigFile();
        return loadForChange(file) && store(file, newValue);
    });
}

void PersistentCounterC::operator++(int) {
    const std::optional<int32_t> count = read();
    // The limit is tested before adding, because 2147483647 + 1 would overflow. A count of 41 is
    // stored as 42.
    if (count && *count < std::numeric_limits<int32_t>::max()) setExecutionCounter(*count + 1);
}

std::optional<int32_t> PersistentCounterC::read() const {
    return traced("getExecutionCounter()", [&]() -> std::optional<int32_t> {
        const configFileC file = createConfigFile();
        if (!name(file) || !load(file)) return std::nullopt;
        bool ok = false;
        const int32_t count = file.GetEntry(section_, key_, &ok).toInt();
        return ok ? std::optional(count) : std::nullopt;
    });
}

bool PersistentCounterC::name(const configFileC& file) const {
    bool ok = false;
    file.SetConfigName(path_.toString(), &ok);
    return ok;
}

// Saving a file that is there but was not loaded would drop its other entries.
bool PersistentCounterC::loadForChange(const configFileC& file) const {
    // A file that does not exist yet passes without a load, which lets the first store go ahead.
    if (name(file) && (!path_.exists() || load(file))) return true;
    KORA_LOG(logError, "counter not stored, failed to load " + path_.toString());
    return false;
}

bool PersistentCounterC::store(const configFileC& file, int32_t value) const {
    bool ok = false;
    file.AddEntry(section_, key_, mzComStringC::number(value), &ok);
    // Saves only if the entry was accepted, and reuses `ok` so that the one test below covers both
    // failures.
    if (ok) file.SaveConfig(&ok);
    if (!ok) KORA_LOG(logError, "counter not stored, failed to save " + path_.toString());
    return ok;
}

} // namespace KoraCadComm
