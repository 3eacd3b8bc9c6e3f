#include "ifaces/teamcenter/libs/api/scriptCollections.h"

#include "libs/KoraCadComm/hostCalls.h"
#include "libs/KoraCore/loader/calls/typedCalls.h"

namespace {

int32_t intOf(const mzComVariantC& value) { return KoraCadComm::convertedBy(&mzComVariantC::toInt, value); }

} // namespace

int32_t collectionCount(const mzIDispatchC& collection) { return intOf(collection.invoke("Count")); }

mzComVariantC collectionItemAt(const mzIDispatchC& collection, int32_t index) {
    return invokeWithArgsT(collection, "Item", index);
}

void arrayAdd(const scriptArrayC& array, const mzComVariantC& item) { invokeWithArgsT(array, "Add", item); }

void dictionaryAdd(const scriptDictionaryC& dictionary, const mzComVariantC& key, const mzComVariantC& item) {
    invokeWithArgsT(dictionary, "Add", key, item);
}

bool dictionaryExists(const scriptDictionaryC& dictionary, const mzComVariantC& key) {
    return intOf(invokeWithArgsT(dictionary, "Exists", key)) != 0;
}

mzComVariantC dictionaryItem(const scriptDictionaryC& dictionary, const mzComVariantC& key) {
    return invokeWithArgsT(dictionary, "Item", key);
}

scriptArrayC dictionaryKeys(const scriptDictionaryC& dictionary) {
    return dictionary.invoke("Keys").toIDispatchC().object();
}

int32_t dictionaryGetCompareMode(const scriptDictionaryC& dictionary) {
    return intOf(dictionary.getProperty("CompareMode"));
}

void dictionarySetCompareMode(const scriptDictionaryC& dictionary, int32_t mode) {
    invokeWithArgsT(dictionary, "CompareMode", mode);
}

scriptDictionaryC dictionaryOf(const mzComVariantC& value) { return value.dereferenced().toIDispatchC().object(); }

std::vector<dictionaryEntryS> dictionaryEntries(const scriptDictionaryC& dictionary) {
    const scriptArrayC keys = dictionaryKeys(dictionary);
    std::vector<dictionaryEntryS> entries;
    for (int32_t i = 0, count = collectionCount(keys); i < count; ++i) {
        const mzComVariantC key = collectionItemAt(keys, i);
        entries.push_back({key, dictionaryItem(dictionary, key)});
    }
    return entries;
}

scriptDictionaryC dictionaryWith(std::initializer_list<dictionaryEntryS> entries, std::optional<int32_t> compareMode) {
    scriptDictionaryC dictionary = createScriptingDictionary();
    if (compareMode) dictionarySetCompareMode(dictionary, *compareMode);
    for (const auto& [key, value] : entries) dictionaryAdd(dictionary, key, value);
    return dictionary;
}

scriptValuesC elementsOf(const mzComVariantArrayC& list) {
    scriptValuesC elements;
    elements.reserve(list.count());
    for (uint32_t i = 0, count = list.count(); i < count; ++i) elements.push_back(list[i]);
    return elements;
}

mzComVariantArrayC scriptTextsOf(const std::vector<std::string>& texts) {
    mzComVariantArrayC list;
    for (const std::string& text : texts) list << tcToComString(text);
    return list;
}

void appendVariantArray(mzComVariantArrayC& target, const mzComVariantArrayC& source) {
    for (uint32_t i = 0, count = source.count(); i < count; ++i) target << source[i];
}

bool variantGetBool(const mzComVariantC& value) { return KoraCadComm::convertedBy(&mzComVariantC::getBool, value); }
