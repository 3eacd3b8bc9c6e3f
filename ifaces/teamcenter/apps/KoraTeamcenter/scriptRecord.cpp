#include "ifaces/teamcenter/apps/KoraTeamcenter/scriptRecord.h"

using namespace Teamcenter::Services;

bool scriptRecordC::flag(const char* key) const {
    bool set = false;
    if (const mzComVariantC held = value(key); !held.isEmpty() && held.toBool(set) != mzOk)
        refuseParameter(operation_, key, "a flag");
    return set;
}

DateTime scriptRecordC::date(const char* key) const {
    if (!dictionaryExists(dictionary_, key)) return {};
    const mzIDispatchC date = dictionaryItem(dictionary_, key).toIDispatchC();
    if (!date) refuseParameter(operation_, key, "a date object");
    return prx_TcAPI::tvxDateTimeToTcDateTime(date);
}

Texts scriptRecordC::texts(const char* key) const {
    Texts list;
    for (const mzComVariantC& element : requireList(value(key), operation_, key)) list.push_back(textIn(element, key));
    return list;
}

std::vector<double> scriptRecordC::numbers(const char* key) const {
    std::vector<double> list;
    for (const mzComVariantC& element : requireList(value(key), operation_, key))
        list.push_back(numberIn(element, key));
    return list;
}

std::vector<NameValue> scriptRecordC::pairs(const char* key) const {
    std::vector<NameValue> list;
    for (const auto& [name, item] : requireEntries(value(key), operation_, key))
        list.push_back({tcTextOf(name), textIn(item, key)});
    return list;
}

std::vector<NameValues> scriptRecordC::attributes(const char* key) const {
    return convertDictionaryToNameValueList(value(key), operation_, key);
}

std::string scriptRecordC::textIn(const mzComVariantC& value, const char* key) const {
    return value.isEmpty() ? std::string() : comToTcString(requireText(value, operation_, key));
}

double scriptRecordC::numberIn(const mzComVariantC& value, const char* key) const {
    double number = 0;
    if (!value.isEmpty() && value.toDouble(number) != mzOk) refuseParameter(operation_, key, "a number");
    return number;
}
