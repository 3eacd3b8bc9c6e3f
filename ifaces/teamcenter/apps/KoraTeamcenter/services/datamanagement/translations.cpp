// The values of an object's properties in other languages.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_LanguageInformationService.h"
#include "ifaces/teamcenter/libs/api/scriptInput.h"

#include <algorithm>

namespace {

using Teamcenter::Services::Core::LocalizedValue;

LocalizedValue localizedValueOf(const scriptDictionaryC& definition, const scriptValuesC& languages,
                                const operationC& operation) {
    const auto mandatory = [&](const char* key) {
        if (!dictionaryExists(definition, key))
            operation.fail("\"", key, "\" entry missing in property definition dictionary!");
        return dictionaryItem(definition, key);
    };
    const auto texts = [&](const char* key, std::vector<std::string> absent) {
        if (!dictionaryExists(definition, key)) return absent;
        return std::vector{comToTcString(requireText(dictionaryItem(definition, key), operation, key))};
    };

    const mzComStringC locale = textOf(mandatory("locale"));
    if (std::find(languages.begin(), languages.end(), mzComVariantC(locale)) == languages.end())
        operation.fail("The locale <", locale, "> is not supported by Teamcenter!");
    return {.name = tcTextOf(mandatory("name")),
            .values = requireTcTexts(mandatory("values"), operation, "values"),
            .locale = comToTcString(locale),
            .sequenceNumber = textOf(dictionaryValue(definition, "sequence_number")).toInt(),
            .status = texts("status", {"Approved"}),
            .statusDescription = texts("status_desc", {})};
}

// Made when it is first asked for.
scriptDictionaryC innerDictionary(const scriptDictionaryC& outer, const std::string& name) {
    const mzComStringC key = tcToComString(name);
    if (!dictionaryExists(outer, key)) dictionaryAdd(outer, key, createScriptingDictionary());
    return dictionaryOf(dictionaryItem(outer, key));
}

} // namespace

int32_t datamanagementProxyC::setLocalizedProperties(const objectProxyC& object,
                                                     const scriptArrayC& localizedPropsData) {
    const auto operation = enter("setLocalizedProperties(object, localizedPropsData)");
    const scriptValuesC languages =
        elementsOf(stubs().getLanguageInformationService()->getLanguageCodes("localizationLanguages"));

    Teamcenter::Services::Core::LocalizedValues input;
    for (const mzComVariantC& definition : requireList(localizedPropsData, operation, "localizedPropsData"))
        input.values.push_back(localizedValueOf(dictionaryOf(definition), languages, operation));
    input.object = requireObject(object, operation, "object");
    checkPartialErrors(operation, service().setLocalizedProperties(input));
    return 0;
}

scriptDictionaryC datamanagementProxyC::getLocalizedProperties(const objectProxyC& object,
                                                               const scriptDictionaryC& localizedPropsData) {
    const auto operation = enter("getLocalizedProperties(object, localizedPropsData)");
    Teamcenter::Services::Core::LocalizedQuery query{.object = requireObject(object, operation, "object")};
    for (const auto& [name, locales] : requireEntries(localizedPropsData, operation, "localizedPropsData"))
        query.properties.push_back(
            {tcTextOf(name), requireTcTexts(locales, operation, "localizedPropsData." + textOf(name))});
    const auto response = service().getLocalizedProperties({query});
    checkPartialErrors(operation, response.serviceData);

    const scriptDictionaryC properties = createScriptingDictionary();
    for (const auto& answered : response.output) {
        for (const LocalizedValue& value : answered.values) {
            const scriptDictionaryC translation =
                innerDictionary(innerDictionary(properties, value.name), value.locale);
            dictionaryAdd(translation, "values", arrayWith(value.values, tcToComString));
            dictionaryAdd(translation, "sequence_number", value.sequenceNumber);
            dictionaryAdd(translation, "status", arrayWith(value.status, tcToComString));
            dictionaryAdd(translation, "status_desc", arrayWith(value.statusDescription, tcToComString));
        }
    }
    return properties;
}
