// The values of an object's properties in other languages.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_LanguageInformationService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"

#include <algorithm>

namespace {

using Teamcenter::Services::Core::LocalizedValue;

LocalizedValue localizedValueOf(const scriptRecordC& definition, const scriptValuesC& languages,
                                const operationC& operation) {
    const auto mandatory = [&](const char* key) {
        if (!definition.has(key)) operation.fail("\"", key, "\" entry missing in property definition dictionary!");
        return definition[key];
    };
    const auto texts = [&](const char* key, std::vector<std::string> absent) {
        if (!definition.has(key)) return absent;
        return std::vector{definition[key].tcText()};
    };
    const scriptInputC sequenceNumber = definition["sequence_number"];

    const mzComStringC locale = mandatory("locale").text();
    if (std::ranges::find(languages, locale, textOf) == languages.end())
        operation.fail("The locale <", locale, "> is not supported by Teamcenter!");
    return {.name = mandatory("name").tcText(),
            .values = tcTextsOf(mandatory("values").values()),
            .locale = comToTcString(locale),
            .sequenceNumber = sequenceNumber.text().isEmpty() ? 0 : sequenceNumber.integer(),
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
    input.values =
        convertRecords({localizedPropsData, operation, "localizedPropsData"}, localizedValueOf, languages, operation);
    input.object = scriptInputC(object, operation, "object").object();
    checkPartialErrors(operation, service().setLocalizedProperties(input));
    return 0;
}

scriptDictionaryC datamanagementProxyC::getLocalizedProperties(const objectProxyC& object,
                                                               const scriptDictionaryC& localizedPropsData) {
    const auto operation = enter("getLocalizedProperties(object, localizedPropsData)");
    Teamcenter::Services::Core::LocalizedQuery query{.object = scriptInputC(object, operation, "object").object()};
    for (const auto& property : scriptInputC(localizedPropsData, operation, "localizedPropsData").record().entries())
        query.properties.push_back({property.tcKey(), tcTextsOf(property.value.list())});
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
