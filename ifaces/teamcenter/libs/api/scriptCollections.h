// The lists and records that scripts hand over and get back, which are objects of the engine and are worked by name.
// A call that fails, also on an empty wrapper, gives 0 or an empty value. List positions count from 0.
// What a script hands over is therefore read through scriptInputC, which refuses instead.
#pragma once

#include "ifaces/teamcenter/libs/api/tcText.h"
#include "libs/KoraCore/loader/calls/dispatch.h"

#include <optional>
#include <vector>

class scriptDictionaryC : public mzIDispatchC {
public:
    using mzIDispatchC::mzIDispatchC;
};

// A tvxtools.array, or any list that answers Count and Item.
class scriptArrayC : public mzIDispatchC {
public:
    using mzIDispatchC::mzIDispatchC;
};

inline scriptDictionaryC createScriptingDictionary() { return scriptDictionaryC("scripting.dictionary"); }
inline scriptArrayC createScriptArray() { return scriptArrayC("tvxtools.array"); }

int32_t collectionCount(const mzIDispatchC& collection);
mzComVariantC collectionItemAt(const mzIDispatchC& collection, int32_t index);

void arrayAdd(const scriptArrayC& array, const mzComVariantC& item);
// A new list of what `convert` makes of each element.
scriptArrayC arrayWith(const auto& elements, const auto& convert) {
    scriptArrayC array = createScriptArray();
    for (const auto& element : elements) arrayAdd(array, convert(element));
    return array;
}

// The compare mode under which keys match in any case.
inline constexpr int32_t textCompare = 1;

inline int32_t dictionaryCount(const scriptDictionaryC& dictionary) { return collectionCount(dictionary); }
void dictionaryAdd(const scriptDictionaryC& dictionary, const mzComVariantC& key, const mzComVariantC& item);
bool dictionaryExists(const scriptDictionaryC& dictionary, const mzComVariantC& key);
// Asking for an absent key may add it.
mzComVariantC dictionaryItem(const scriptDictionaryC& dictionary, const mzComVariantC& key);
scriptArrayC dictionaryKeys(const scriptDictionaryC& dictionary);
int32_t dictionaryGetCompareMode(const scriptDictionaryC& dictionary);
void dictionarySetCompareMode(const scriptDictionaryC& dictionary, int32_t mode);
inline bool hasTextCompare(const scriptDictionaryC& dictionary) {
    return dictionaryGetCompareMode(dictionary) == textCompare;
}

// Empty for a value that holds no object.
scriptDictionaryC dictionaryOf(const mzComVariantC& value);

struct dictionaryEntryS {
    mzComVariantC key;
    mzComVariantC value;
};
std::vector<dictionaryEntryS> dictionaryEntries(const scriptDictionaryC& dictionary);
// A new dictionary; without a compare mode it keeps its own.
scriptDictionaryC dictionaryWith(std::initializer_list<dictionaryEntryS> entries,
                                 std::optional<int32_t> compareMode = {});

using scriptValuesC = std::vector<mzComVariantC>;
scriptValuesC elementsOf(const mzComVariantArrayC& list);

mzComVariantArrayC scriptTextsOf(const std::vector<std::string>& texts);
void appendVariantArray(mzComVariantArrayC& target, const mzComVariantArrayC& source);

// False for anything but the boolean true.
bool variantGetBool(const mzComVariantC& value);
