// A count that outlives the process, such as how often a batch job has run. It is one entry of a settings file, which
// is read or written with every operation; several processes that count at once may lose a step.
#pragma once

#include "libs/KoraCadComm/configFile.h"
#include "libs/KoraCore/loader/values/path.h"

#include <optional>

namespace KoraCadComm {

class PersistentCounterC {
public:
    // References to the environment in the file name are resolved now. A missing entry is stored as `defaultValue`.
    PersistentCounterC(const mzComStringC& fileName, const mzComStringC& section, const mzComStringC& key,
                       int32_t defaultValue);

    // 0 when it cannot be read.
    int32_t getExecutionCounter() const;
    // False when it was not stored. The file is then as it was, and the log tells why.
    bool setExecutionCounter(int32_t newValue);

    // Stops at the largest value, and leaves a count alone that it cannot read.
    void operator++(int);
    void operator=(int32_t value) { setExecutionCounter(value); }
    bool operator>=(int32_t value) const { return getExecutionCounter() >= value; }
    operator int32_t() const { return getExecutionCounter(); }

private:
    // Each step answers whether it worked.
    std::optional<int32_t> read() const;
    bool name(const configFileC& file) const;
    bool loadForChange(const configFileC& file) const;
    bool store(const configFileC& file, int32_t value) const;

    mzComPathC path_;
    mzComStringC section_;
    mzComStringC key_;
};

} // namespace KoraCadComm
