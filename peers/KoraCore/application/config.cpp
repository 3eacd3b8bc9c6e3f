// "tvxtools.config": one settings file. Saving writes this object's changes into the file as it is by then, so it
// drops nothing that was never loaded or that somebody else has stored since.
#include "libs/platform/platform.h"
#include "peers/KoraCore/application/settingsFile.h"
#include "peers/KoraCore/components.h"

#include <mutex>

namespace {

// For loading too: Windows does not replace a file that somebody is reading.
constinit platform::lockC fileLock;

class configC : public componentT<configC> {
public:
    static constexpr namesS names{"configC", "tvxtools.config"};
    static const proxyMethodEntry members[];

private:
    bool setConfigName(const mzComStringC& path) {
        const bool same = path == path_ || platform::isSameFile(path.toStdWString(), path_.toStdWString());
        if (!same) changes_ = file_.entries(); // all of them are new to another file
        path_ = path;
        return true;
    }

    // False when there is no such file yet.
    bool load() {
        const std::lock_guard guard(fileLock);
        file_ = {};
        changes_.clear();
        file_ = stored("LoadConfig");
        return platform::pathExists(path_.toStdWString());
    }

    bool loadNamed(const mzComStringC& path) {
        path_ = path;
        return load();
    }

    bool save() {
        const std::lock_guard guard(fileLock);
        settingsFileC merged = stored("SaveConfig");
        for (const settingS& change : changes_) merged.set(change);
        if (!merged.save(path_)) proxyThrowExecuteException("cannot write '" + path_ + "'", "SaveConfig");
        file_ = std::move(merged);
        changes_.clear();
        return true;
    }

    bool addEntry(const mzComStringC& section, const mzComStringC& key, const mzComStringC& value) {
        file_.set(changes_.emplace_back(settingS{section, key, value}));
        return true;
    }

    bool entryExists(const mzComStringC& section, const mzComStringC& key) const {
        return file_.find(section, key).has_value();
    }

    mzComStringC entry(const mzComStringC& section, const mzComStringC& key) const { return entryOr(section, key, {}); }

    mzComStringC entryOr(const mzComStringC& section, const mzComStringC& key, const mzComStringC& fallback) const {
        return file_.find(section, key).value_or(fallback);
    }

    settingsFileC stored(const char* member) const {
        std::optional<settingsFileC> file = settingsFileC::load(path_);
        if (!file) proxyThrowExecuteException("cannot read '" + path_ + "'", member);
        return std::move(*file);
    }

    mzComStringC path_;
    settingsFileC file_;
    std::vector<settingS> changes_;
};

const proxyMethodEntry configC::members[] = {
    method<&configC::setConfigName>("SetConfigName"),
    method<&configC::load>("LoadConfig"),
    method<&configC::loadNamed>("LoadConfig"),
    method<&configC::save>("SaveConfig"),
    method<&configC::addEntry>("AddEntry"),
    method<&configC::entryExists>("EntryExists"),
    method<&configC::entry>("GetEntry"),
    method<&configC::entryOr>("GetEntry"),
    {},
};

const bool added = addComponent<configC>();

} // namespace
