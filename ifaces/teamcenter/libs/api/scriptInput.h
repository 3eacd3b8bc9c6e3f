// The door for the records and lists inside a script's arguments. A value of the wrong shape fails the operation and
// names its parameter, so that it is never sent as an empty one. The empty value passes for an empty collection.
#pragma once

#include "ifaces/teamcenter/libs/api/operation.h"
#include "ifaces/teamcenter/libs/api/scriptCollections.h"
#include "peers/teamcenter/client/service.h"

// `kind` ends the sentence "The parameter <...> is not". It is the last error text too, for calls that only answer
// false.
[[noreturn]] void refuseParameter(const operationC& operation, const mzComStringC& parameter, const char* kind);

// Also a number, a flag, or an object whose default member has a text.
mzComStringC requireText(const mzComVariantC& value, const operationC& operation, const mzComStringC& parameter);
scriptDictionaryC requireDictionary(const mzComVariantC& value, const operationC& operation,
                                    const mzComStringC& parameter);
std::vector<dictionaryEntryS> requireEntries(const mzComVariantC& value, const operationC& operation,
                                             const mzComStringC& parameter);
scriptValuesC requireList(const mzComVariantC& value, const operationC& operation, const mzComStringC& parameter);
std::vector<std::string> requireTcTexts(const mzComVariantC& value, const operationC& operation,
                                        const mzComStringC& parameter);
std::vector<scriptDictionaryC> requireDictionaries(const mzComVariantC& value, const operationC& operation,
                                                   const mzComStringC& parameter);

// The empty text for an absent key.
inline std::string dictionaryTcText(const scriptDictionaryC& dictionary, const char* key, const operationC& operation) {
    return comToTcString(requireText(dictionaryValue(dictionary, key), operation, key));
}

template<class Record>
struct textFieldT {
    const char* key;
    std::string Record::*member;
};

template<class Record>
void readTextFields(const scriptDictionaryC& dictionary, const operationC& operation, Record& record,
                    std::initializer_list<textFieldT<std::type_identity_t<Record>>> fields) {
    for (const auto& field : fields) record.*field.member = dictionaryTcText(dictionary, field.key, operation);
}

// Fails with "Missing mandatory parameter <list.key>!", where `list` is the one that holds the dictionary, if any.
mzComVariantC mandatoryValue(const scriptDictionaryC& dictionary, const char* key, const operationC& operation,
                             const char* list = nullptr);

// From a dictionary of attributes, each of which is one value or a list of values.
std::vector<Teamcenter::Services::NameValues> convertDictionaryToNameValueList(const mzComVariantC& value,
                                                                               const operationC& operation,
                                                                               const mzComStringC& parameter);

// True only for the text "TRUE", in any case.
bool keywordFlag(const scriptDictionaryC& dictionary, const char* key);

inline bool hasTextCompare(const scriptDictionaryC& dictionary) {
    return dictionaryGetCompareMode(dictionary) == textCompare;
}

// A dictionary in which every key is optional, read field by field. An absent key gives the field's empty value.
class scriptRecordC {
public:
    scriptRecordC(scriptDictionaryC dictionary, const operationC& operation)
        : dictionary_(std::move(dictionary)), operation_(operation) {}

    const scriptDictionaryC& dictionary() const { return dictionary_; }
    const operationC& operation() const { return operation_; }
    bool has(const char* key) const { return dictionaryExists(dictionary_, key); }
    mzComVariantC value(const char* key) const { return dictionaryValue(dictionary_, key); }

    std::string text(const char* key) const { return dictionaryTcText(dictionary_, key, operation_); }
    bool flag(const char* key) const;
    bool keyword(const char* key) const { return keywordFlag(dictionary_, key); }
    double number(const char* key) const;

    std::vector<std::string> texts(const char* key) const { return requireTcTexts(value(key), operation_, key); }
    std::vector<double> numbers(const char* key) const;
    // Both from a dictionary; an attribute may have several values.
    std::vector<Teamcenter::Services::NameValue> pairs(const char* key) const;
    std::vector<Teamcenter::Services::NameValues> attributes(const char* key) const {
        return convertDictionaryToNameValueList(value(key), operation_, key);
    }

    // What `convert` makes of each dictionary of a list.
    auto records(const char* key, auto convert, auto&... more) const {
        std::vector<decltype(convert(*this, more...))> converted;
        for (const scriptDictionaryC& element : requireDictionaries(value(key), operation_, key))
            converted.push_back(convert(scriptRecordC(element, operation_), more...));
        return converted;
    }

private:
    scriptDictionaryC dictionary_;
    const operationC& operation_;
};
