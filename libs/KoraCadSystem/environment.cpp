#include "libs/KoraCadSystem/environment.h"

#include "libs/KoraCadSystem/modules.h"

#include <algorithm>

namespace {

auto findEntry(auto& set, std::u16string_view name) {
    return std::find_if(set.begin(), set.end(), [&](const storeEntryS& entry) {
        // From the end, because the product's names tend to begin alike.
        return entry.name.size() == name.size() &&
               std::equal(name.rbegin(), name.rend(), entry.name.rbegin(),
                          [](char16_t asked, char16_t stored) { return foldAscii(asked) == stored; });
    });
}

void setLocked(valueSet mzSysTables::*set, const mzSysStringC& name, const mzSysStringC& value) {
    const mzMutexLockGuardC guard(environmentLock);
    setStoreValue(mzSysTables::instance()->*set, name, value);
}

} // namespace

void setProgramVariable(const char16_t* name, const char16_t* value) {
    setLocked(&mzSysTables::programValues, name, value);
}

void setProgramVariable(const char* name, const char* value) {
    setLocked(&mzSysTables::programValues, mzSysStringC(name), mzSysStringC(value));
}

void setOsVariable(const char16_t* name, const char16_t* value) { setLocked(&mzSysTables::osValues, name, value); }

void setOsVariable(const char* name, const char* value) {
    setLocked(&mzSysTables::osValues, mzSysStringC(name), mzSysStringC(value));
}

void setStoreValue(valueSet& set, std::u16string_view name, std::u16string_view value) {
    if (const auto entry = findEntry(set, name); entry != set.end())
        entry->value.assign(value);
    else
        set.push_back({mzSysStringC::toLower(name), value});
}

bool getStoreValue(const valueSet& set, std::u16string_view name, mzSysStringC& out) {
    const auto entry = findEntry(set, name);
    if (entry == set.end()) return false;
    out = entry->value;
    return true;
}

bool programVariableLookup(std::u16string_view name, mzSysStringC& out) {
    return getStoreValue(mzSysTables::instance()->programValues, name, out);
}

bool osVariableLookup(std::u16string_view name, mzSysStringC& out) {
    mzSysTables* tables = mzSysTables::instance();
    if (!std::exchange(tables->osValuesFilled, true)) {
        setStoreValue(tables->osValues, u"OSNAME", osName());
        setStoreValue(tables->osValues, u"OSSIZE", u"64");
        setStoreValue(tables->osValues, u"OSDLLEXT", dllExtension());
    }
    return getStoreValue(tables->osValues, name, out);
}
