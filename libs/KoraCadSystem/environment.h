// The module's own store of environment variables, which works before the engine is loaded, and the flags by which a
// caller says where a name may come from. Values are stored as written; expansion.h resolves the references in them.
#pragma once

#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/singleton.h"
#include "libs/KoraCadSystem/sysString.h"

#include <cstdint>
#include <string_view>
#include <vector>

// The sources, in the order in which they are asked. Other bits select nothing.
constexpr uint32_t fromProgramValues = 32;
constexpr uint32_t fromStartEnv = 16;
constexpr uint32_t fromSystemEnvironment = 8;
constexpr uint32_t fromUserPathKeys = 2;
constexpr uint32_t fromMachinePathKeys = 4;
constexpr uint32_t fromOsValues = 1;
constexpr uint32_t fromEverySource = 63;

// A null pointer is the empty text; narrow texts are local 8-bit text.
void setProgramVariable(const char16_t* name, const char16_t* value);
void setProgramVariable(const char* name, const char* value);
void setOsVariable(const char16_t* name, const char16_t* value);
void setOsVariable(const char* name, const char* value);

// Whoever uses anything below holds this lock.
inline constinit mzRecursiveMutexC environmentLock;

struct storeEntryS {
    mzSysStringC name; // In lower case.
    mzSysStringC value;
};

using valueSet = std::vector<storeEntryS>;

void setStoreValue(valueSet& set, std::u16string_view name, std::u16string_view value);
bool getStoreValue(const valueSet& set, std::u16string_view name, mzSysStringC& out);

struct mzSysTables : singletonT<mzSysTables, -1000001> {
    static constexpr const char* typeName = "struct mzSysTables";

    valueSet startEnvValues;
    valueSet programValues;
    valueSet osValues;

    // Kept here, so that a store that comes back after its teardown is filled again.
    bool startEnvLoaded = false;
    bool osValuesFilled = false;
};

// In the store's own three sets an empty value is a value.
bool programVariableLookup(std::u16string_view name, mzSysStringC& out);
bool osVariableLookup(std::u16string_view name, mzSysStringC& out);
