// The properties of an object proxy: read as one of fourteen types, and written as texts.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/libs/api/exceptions.h"
#include "ifaces/teamcenter/libs/api/settings.h"
#include "libs/KoraCore/loader/calls/typedCalls.h"

namespace {

// Nothing, like an exception of the client, means that the property is not set.
using readingC = std::optional<mzComVariantC>;

readingC readObject(const Property& property, const prx_TcAPI& api) {
    const modelObjectC object = property.getModelObjectValue();
    return object ? readingC(makeFittingProxy(object, api)) : std::nullopt;
}

readingC readObjects(const Property& property, const prx_TcAPI& api) {
    const modelObjectsC objects = property.getModelObjectArrayValue();
    mzComVariantArrayC proxies;
    for (size_t i = 0; i < objects.size(); ++i) {
        if (objects[i])
            proxies << makeFittingProxy(objects[i], api);
        else if (!skipsInaccessibleElement(inaccessibleElementText(i, "in a ModelObjectVector")))
            return std::nullopt;
    }
    return proxies;
}

mzComVariantC scriptValueOf(int32_t number) { return number; }
mzComVariantC scriptValueOf(double number) { return number; }
mzComVariantC scriptValueOf(bool flag) { return flag ? "true" : "false"; }
mzComVariantC scriptValueOf(const std::string& text) { return tcToComString(text); }
mzComVariantC scriptValueOf(const Teamcenter::Soa::Common::DateTime& date) { return tcToComString(date.toString()); }

template<class Element>
mzComVariantC scriptValueOf(const std::vector<Element>& elements) {
    mzComVariantArrayC list;
    for (const Element& element : elements) list << scriptValueOf(element);
    return list;
}

template<auto Getter>
readingC readValue(const Property& property, const prx_TcAPI&) {
    return scriptValueOf((property.*Getter)());
}

readingC readTimestamp(const Property& property, const prx_TcAPI&) {
    return messageOf(property.getDateTimeValue().toTime());
}

constexpr struct propertyTypeS {
    const char* name;
    readingC (*read)(const Property&, const prx_TcAPI&);
} propertyTypes[] = {
    {"string", readValue<&Property::getStringValue>},
    {"int", readValue<&Property::getIntValue>},
    {"bool", readValue<&Property::getBoolValue>},
    {"double", readValue<&Property::getDoubleValue>},
    {"DateTime", readValue<&Property::getDateTimeValue>},
    {"Timestamp", readTimestamp},
    {"float", readValue<&Property::getFloatValue>},
    {"ModelObject", readObject},
    {"ModelObjectVector", readObjects},
    {"StringVector", readValue<&Property::getStringArrayValue>},
    {"short", readValue<&Property::getShortValue>},
    {"ToString", readValue<&Property::toNeutralString>},
    {"ToStringArray", readValue<&Property::toNeutralStrings>},
    {"DoubleVector", readValue<&Property::getDoubleArrayValue>},
};

const propertyTypeS& propertyTypeNamed(const mzComStringC& name, const operationC& operation) {
    for (const propertyTypeS& type : propertyTypes)
        if (name.compare(type.name, ignoreCase) == 0) return type;
    operation.error("parameter <propertyType> has illegal value: \"", name, "\" !");
    throw KoraTeamcenterException(operation.source(), "Parameter <propertyType> has illegal value: \"" + name + "\" !",
                                  illegalTypeCode);
}

readingC readAs(const propertyTypeS& type, const Property& property, const prx_TcAPI& api) {
    try {
        return type.read(property, api);
    } catch (const proxyExecuteExceptionC&) {
        // A text that is not of the encoding is there all the same, and must not pass for an empty one.
        throw;
    } catch (...) {
        return std::nullopt;
    }
}

mzResult convertResult(const mzComVariantC& value, mzComVariantArrayC& out) { return value.toArray(out); }

} // namespace

mzComStringC inaccessibleElementText(size_t index, const char* place) {
    return messageOf("Exception when accessing element # ", index, " ", place,
                     " - assuming unsupported object type or access violation!");
}

bool skipsInaccessibleElement(const mzComStringC& text) {
    KORA_LOG(logError, text);
    return readDllSetting("ignore_inaccessible_model_object_errors", "1") == "1";
}

const Property& prx_TcClassProxyBase::fetch(const modelObjectC& object, const std::string& propertyName) const {
    return *api().getStubContainer()->getDatamanagementService()->getPropertyByObj(object, propertyName);
}

mzComVariantC prx_TcClassProxyBase::getPropertyByTypeInternal(const mzComStringC& propertyName,
                                                              const mzComStringC& propertyType) {
    const auto operation = enter("getPropertyByTypeInternal(propertyName, propertyType)");
    try {
        const Property& property = fetch(getModelObjectAutoPtr(), comToTcString(propertyName));
        if (readingC value = readAs(propertyTypeNamed(propertyType, operation), property, api()))
            return std::move(*value);
    } catch (const notLoadedExecuteExceptionC& thrown) {
        operation.error("catched NotLoadedException throwing KoraTeamcenterNotLoadedException ! NotLoadedException: ",
                        thrown.clientMessage);
        throw KoraTeamcenterNotLoadedException(
            operation.source(),
            messageOf("GetPropertyByObject on prx_teamcenter_Services_Core_DatamanagementService failed "
                      "(NotLoadedException : ",
                      thrown.clientMessage, ") !"),
            notLoadedCode);
    }

    const mzComStringC subject =
        messageOf("<TypeName=", getTypeName(), " PropertyName=", propertyName, "> >> catched (...). ");
    const char* const reason =
        " -> <propertyName> is ok but property is currently not set or wrong <propertyType> was requested.";
    operation.error(subject, "We got no NotLoadedException", reason, " Throw KoraTeamcenterPropertyNotSetException !");
    throw KoraTeamcenterPropertyNotSetException(
        operation.source(), messageOf(subject, "No NotLoadedException was thrown", reason), notSetCode);
}

mzComVariantC prx_TcClassProxyBase::getPropertyByType(const mzComStringC& propertyName,
                                                      const mzComStringC& propertyType, int32_t& isValid) {
    const auto operation = enter("getPropertyByType(propertyName, propertyType, isValid)");
    isValid = 1;
    try {
        return getPropertyByTypeInternal(propertyName, propertyType);
    } catch (const KoraTeamcenterPropertyNotSetException&) {
        isValid = 0;
        return 0;
    } catch (const KoraTeamcenterException& thrown) {
        operation.error("catched KoraTeamcenterException throwing ExecuteException ! KoraTeamcenterException: ",
                        thrown.getText());
        operation.raise(thrown.getText());
    }
}

mzComVariantC prx_TcClassProxyBase::getPropertyByType2(const mzComStringC& propertyName,
                                                       const mzComStringC& propertyType) {
    const auto operation = enter("getPropertyByType2(propertyName, propertyType)");
    int32_t dropped = 0;
    return getPropertyByType(propertyName, propertyType, dropped);
}

template<class T>
T prx_TcClassProxyBase::getPropertyByTypeInternalHelper(const mzComStringC& propertyName,
                                                        const mzComStringC& propertyType, bool useDefault,
                                                        const T& defaultValue) {
    const operationC operation(names.name, "getPropertyByTypeInternalHelper");
    try {
        T value{};
        convertResult(getPropertyByTypeInternal(propertyName, propertyType), value);
        return value;
    } catch (const KoraTeamcenterPropertyNotSetException& thrown) {
        if (useDefault) return defaultValue;
        operation.error("KoraTeamcenterException: ", thrown.getText(), ".");
        operation.raise(thrown.getText());
    } catch (const KoraTeamcenterException& thrown) {
        operation.error("catched KoraTeamcenterNotLoadedException throwing ExecuteException ! "
                        "KoraTeamcenterNotLoadedException: ",
                        thrown.getText());
        operation.raise(thrown.getText());
    }
}

template int32_t prx_TcClassProxyBase::getPropertyByTypeInternalHelper(const mzComStringC&, const mzComStringC&, bool,
                                                                       const int32_t&);
template mzComVariantC prx_TcClassProxyBase::getPropertyByTypeInternalHelper(const mzComStringC&, const mzComStringC&,
                                                                             bool, const mzComVariantC&);

mzComStringC prx_TcClassProxyBase::getProperty(const mzComStringC& propertyName) {
    return getPropertyByTypeInternalHelper(propertyName, "string", true, mzComStringC());
}

std::vector<objectProxyC> prx_TcClassProxyBase::referencesOf(const mzComStringC& propertyName) {
    const auto list = getPropertyByTypeInternalHelper(propertyName, "ModelObjectVector", true, mzComVariantArrayC());
    std::vector<objectProxyC> proxies;
    for (const mzComVariantC& element : elementsOf(list)) proxies.push_back(variantToProxyPtr(element));
    return proxies;
}

mzComStringC prx_TcClassProxyBase::nameForTrace(const char* propertyName) {
    const mzComStringC lastError = getTcLastErrorText();
    try {
        return getProperty(propertyName);
    } catch (...) {
        setTcLastErrorText(lastError);
        return {};
    }
}

bool prx_TcClassProxyBase::setProperty(const mzComStringC& propertyName, const mzComStringC& propertyValue) {
    return setMultiValuedProperty(propertyName, mzComVariantArrayC::of(propertyValue));
}

bool prx_TcClassProxyBase::setMultiValuedProperty(const mzComStringC& propertyName,
                                                  const mzComVariantArrayC& propertyValues) {
    const scriptDictionaryC properties = dictionaryWith({{propertyName, propertyValues}});
    return api().getStubContainer()->getDatamanagementService()->setProperties(mzComVariantArrayC::of(this),
                                                                               properties);
}

mzComStringC prx_TcClassProxyBase::getSupportedProperties() {
    const operationC operation(names.name, "getSupportedProperties");
    std::string list;
    try {
        for (const auto& [name, description] : validObject(operation)->getType()->getPropertyDescriptions())
            list += (list.empty() ? "" : ", ") + name;
        if (!list.empty()) return "{" + tcToComString(list) + "}";
    } catch (...) {
        operation.error("catched Exception while getting the property names -> returning empty list.");
    }
    return "{ }";
}
