#include "ifaces/teamcenter/libs/api/scriptInput.h"

namespace {

bool isDictionary(const scriptDictionaryC& object) { return object && dictionaryKeys(object); }

double requireNumber(const mzComVariantC& value, const operationC& operation, const char* parameter) {
    double number = 0;
    if (!value.isEmpty() && value.toDouble(number) != mzOk) refuseParameter(operation, parameter, "a number");
    return number;
}

} // namespace

void refuseParameter(const operationC& operation, const mzComStringC& parameter, const char* kind) {
    operation.failAsLastError("The parameter <", parameter, "> is not ", kind, " !");
}

mzComStringC requireText(const mzComVariantC& value, const operationC& operation, const mzComStringC& parameter) {
    mzComStringC text = mzComStringC::adopt(nullptr);
    if (value.toString(text) == mzOk) return text;
    const mzComVariantC plain = value.defaultValue();
    if (plain.isEmpty() || plain.toString(text) != mzOk) refuseParameter(operation, parameter, "a text");
    return text;
}

scriptDictionaryC requireDictionary(const mzComVariantC& value, const operationC& operation,
                                    const mzComStringC& parameter) {
    scriptDictionaryC dictionary = dictionaryOf(value);
    if (!value.isEmpty() && !isDictionary(dictionary)) refuseParameter(operation, parameter, "a dictionary");
    return dictionary;
}

std::vector<dictionaryEntryS> requireEntries(const mzComVariantC& value, const operationC& operation,
                                             const mzComStringC& parameter) {
    if (value.isEmpty()) return {};
    return dictionaryEntries(requireDictionary(value, operation, parameter));
}

scriptValuesC requireList(const mzComVariantC& value, const operationC& operation, const mzComStringC& parameter) {
    if (value.isEmpty()) return {};
    if (auto elements = listOf(value)) return std::move(*elements);

    // A collection without a default member still answers Count and Item.
    const scriptDictionaryC collection = dictionaryOf(value);
    int32_t count = 0;
    if (isDictionary(collection) || collection.invoke("Count").getInt(count) != mzOk)
        refuseParameter(operation, parameter, "a list");
    scriptValuesC elements;
    for (int32_t i = 0; i < count; ++i) elements.push_back(collectionItemAt(collection, i));
    return elements;
}

std::vector<std::string> requireTcTexts(const mzComVariantC& value, const operationC& operation,
                                        const mzComStringC& parameter) {
    std::vector<std::string> texts;
    for (const mzComVariantC& element : requireList(value, operation, parameter))
        texts.push_back(comToTcString(requireText(element, operation, messageOf(parameter, "[", texts.size(), "]"))));
    return texts;
}

std::vector<scriptDictionaryC> requireDictionaries(const mzComVariantC& value, const operationC& operation,
                                                   const mzComStringC& parameter) {
    std::vector<scriptDictionaryC> dictionaries;
    for (const mzComVariantC& element : requireList(value, operation, parameter))
        if (!isDictionary(dictionaries.emplace_back(dictionaryOf(element))))
            refuseParameter(operation, messageOf(parameter, "[", dictionaries.size() - 1, "]"), "a dictionary");
    return dictionaries;
}

mzComVariantC mandatoryValue(const scriptDictionaryC& dictionary, const char* key, const operationC& operation,
                             const char* list) {
    if (!dictionaryExists(dictionary, key))
        operation.fail("Missing mandatory parameter <", list ? messageOf(list, ".", key) : key, ">!");
    return dictionaryItem(dictionary, key);
}

std::vector<Teamcenter::Services::NameValues> convertDictionaryToNameValueList(const mzComVariantC& value,
                                                                               const operationC& operation,
                                                                               const mzComStringC& parameter) {
    std::vector<Teamcenter::Services::NameValues> attributes;
    for (const auto& [key, item] : requireEntries(value, operation, parameter)) {
        const mzComStringC name = textOf(key), path = messageOf(parameter, ".", name);
        auto& attribute = attributes.emplace_back();
        attribute.name = comToTcString(name);
        for (const mzComVariantC& element : listOf(item).value_or(scriptValuesC{item}))
            attribute.values.push_back(comToTcString(requireText(element, operation, path)));
    }
    return attributes;
}

bool keywordFlag(const scriptDictionaryC& dictionary, const char* key) {
    return textOf(dictionaryValue(dictionary, key)).compare("TRUE", ignoreCase) == 0;
}

bool scriptRecordC::flag(const char* key) const {
    bool set = false;
    if (const mzComVariantC held = value(key); !held.isEmpty() && held.toBool(set) != mzOk)
        refuseParameter(operation_, key, "a flag");
    return set;
}

double scriptRecordC::number(const char* key) const { return requireNumber(value(key), operation_, key); }

std::vector<double> scriptRecordC::numbers(const char* key) const {
    std::vector<double> list;
    for (const mzComVariantC& element : requireList(value(key), operation_, key))
        list.push_back(requireNumber(element, operation_, key));
    return list;
}

std::vector<Teamcenter::Services::NameValue> scriptRecordC::pairs(const char* key) const {
    std::vector<Teamcenter::Services::NameValue> list;
    for (const auto& [name, item] : requireEntries(value(key), operation_, key))
        list.push_back({tcTextOf(name), comToTcString(requireText(item, operation_, key))});
    return list;
}
