// The door for the records and lists inside a script's arguments. A value of the wrong shape fails the operation and
// names its parameter, so that it is never sent as an empty one. The empty value passes for an empty collection.
#pragma once

#include "ifaces/teamcenter/libs/api/operation.h"
#include "ifaces/teamcenter/libs/api/scriptCollections.h"
#include "peers/teamcenter/client/service.h"

// `kind` ends the sentence "The parameter <...> is not".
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
