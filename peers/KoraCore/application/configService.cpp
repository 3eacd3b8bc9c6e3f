// "iface.configservice": the global options, from options.cfg in the setup folder. The two texts of an option are its
// section and its key; for one application, the section "APPLICATION/section" goes first.
#include "peers/KoraCore/application/hostComponent.h"
#include "peers/KoraCore/application/settingsFile.h"

#include <set>

namespace {

// An object that stands for a list.
class keyListC : public componentT<keyListC> {
public:
    static constexpr namesS names{"keyListC"};
    static const proxyMethodEntry members[];

    // The set has already sorted the keys and dropped duplicates, so the list keeps that order.
    explicit keyListC(const std::set<mzComStringC>& keys) {
        for (const mzComStringC& key : keys) keys_ << key;
    }

private:
    mzComVariantArrayC keys() const { return keys_; }

    mzComVariantArrayC keys_;
};

// The list is handed out for a method call as well as for a property read.
const proxyMethodEntry keyListC::members[] = {member<&keyListC::keys>("", callMethod | callPropertyGet), {}};

// Has no options until it is opened.
class optionsC : public hostComponentT<optionsC> {
public:
    static constexpr namesS names{"optionsC"};
    static const proxyMethodEntry members[];

private:
    // With an empty application the prefix is "/", so option tries "/SECTION" first and then the
    // plain section.
    int32_t open() { return openFor({}); }

    // Reads the file again each time and replaces the prefix, so one object can be reopened for
    // another application.
    int32_t openFor(const mzComStringC& application) {
        file_ = loadSetupFile(u"options.cfg");
        prefix_ = application + "/";
        return 1;
    }

    // For application "A" and section "S" it looks in "A/S", then in "S". An entry found in the
    // first wins even if its text is empty. The result is an empty variant only if neither section
    // has the key.
    mzComVariantC option(const mzComStringC& section, const mzComStringC& key) const {
        for (const mzComStringC& each : {prefix_ + section, section})
            if (const std::optional<mzComStringC> value = file_.find(each, key)) return *value;
        return {};
    }

    mzComVariantC optionArray(const mzComStringC& section, const mzComStringC& key) const {
        const mzComVariantC value = option(section, key);
        // A missing option stays an empty variant, so callers can tell it from a list.
        if (value.isEmpty()) return {};
        mzComVariantArrayC list;
        for (const mzComStringC& part : splitList(variantToString(value))) list << part;
        return list;
    }

    // Gathers keys from the general section and the application's own; one that stands in both
    // appears once. An empty keyStart lets all keys of the two sections through.
    mzIDispatchC optionKeys(const mzComStringC& section, const mzComStringC& keyStart) const {
        std::set<mzComStringC> keys;
        for (const settingS& each : file_.entries())
            if ((each.section == section || each.section == prefix_ + section) && each.key.startsWith(keyStart))
                keys.insert(each.key);
        return new keyListC(keys);
    }

    settingsFileC file_;
    mzComStringC prefix_;
};

const proxyMethodEntry optionsC::members[] = {
    method<&optionsC::open>("Open"),
    method<&optionsC::openFor>("OpenWithConfigName"),
    method<&optionsC::option>("GetGlobalOption"),
    method<&optionsC::optionArray>("GetGlobalOptionArray"),
    method<&optionsC::optionKeys>("GetGlobalOptionKeys"),
    {},
};

// Each GetConfig makes a new object that still has to be opened, so callers with different
// applications do not disturb each other.
struct configServiceS : hostComponentT<configServiceS> {
    static constexpr namesS names{"configServiceS"};
    static const proxyMethodEntry members[];
};

const proxyMethodEntry configServiceS::members[] = {method<&configServiceS::newObject<optionsC>>("GetConfig"), {}};

const bool added = addHostService<configServiceS>("iface.configservice");

} // namespace
