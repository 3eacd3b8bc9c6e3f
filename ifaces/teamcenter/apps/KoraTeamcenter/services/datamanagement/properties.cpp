// Reading and writing the properties of objects, and handing objects to another owner.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "ifaces/teamcenter/libs/api/exceptions.h"

namespace {

using Teamcenter::Soa::Client::PropertyDescription;

// What the two readers of properties say when they fail.
struct readFailureS {
    proxyExecuteExceptionC error(const auto&... reason) const {
        return {{},
                operation.source(),
                messageOf(shownName, " on ", datamanagementProxyC::names.name, " failed (", reason...)};
    }
    [[noreturn]] void raise(const auto&... reason) const { throw error(reason...); }
    [[noreturn]] void invalidObject() const {
        operation.error("the passed object is not valid !");
        raise("the passed object is not valid !)");
    }
    [[noreturn]] void noObjectReturned(const char* reason) const {
        operation.error("no property obj returned !");
        raise(reason, ")");
    }
    proxyExecuteExceptionC clientThrew(const char* kind, const std::string& message) const {
        operation.error("catched ", kind, " throwing ExecuteException ! ", kind, ": ", message);
        return showsKind ? error(kind, " : ", message, ") !") : error(message, ") !");
    }

    const operationC& operation;
    const char* shownName;
    bool showsKind;
};

auto readingProperties(const readFailureS& failure, auto&& read) {
    try {
        return read();
    } catch (const tcExceptions::NotLoadedException& thrown) {
        throw notLoadedExecuteExceptionC{failure.clientThrew("NotLoadedException", thrown.getMessage()),
                                         thrown.getMessage()};
    } catch (const tcExceptions::RuntimeException& thrown) {
        throw failure.clientThrew("RuntimeException", thrown.getMessage());
    }
}

// Nothing for an empty reference. Only texts and references are read as arrays.
std::optional<mzComVariantC> scriptValueOf(const Property& property, const prx_TcAPI& api,
                                           const readFailureS& failure) {
    const PropertyDescription& description = *property.getPropertyDescription();
    switch (description.getType()) {
    case PropertyDescription::Date: return tcToComString(property.getDateTimeValue().toString());
    case PropertyDescription::Double: return property.getDoubleValue();
    case PropertyDescription::Float: return double(property.getFloatValue());
    case PropertyDescription::Int: return property.getIntValue();
    case PropertyDescription::Bool: return property.getBoolValue() ? "true" : "false";
    case PropertyDescription::Short: return int32_t(property.getShortValue());
    case PropertyDescription::String:
        if (description.isArray()) return scriptTextsOf(property.getStringArrayValue());
        return tcToComString(property.getStringValue());
    case PropertyDescription::Object:
        if (description.isArray()) return makeFittingProxies(property.getModelObjectArrayValue(), api);
        if (const modelObjectC object = property.getModelObjectValue()) return makeFittingProxy(object, api);
        return std::nullopt;
    }
    const mzComStringC reason =
        messageOf("unsupported property type: ", description.getType(), " (", description.getName());
    failure.operation.error(reason);
    failure.raise(" ", reason, ")");
}

modelObjectC objectToHandOver(const mzComVariantC& element, uint32_t index, const operationC& operation) {
    const objectProxyC proxy = variantToProxyPtr(element);
    if (!proxy || !proxy->isValid()) {
        operation.error("objects[", index, "].isValid()->false -> throw ExecuteException.");
        operation.raise("changeOwnership failed. (objects[", index, "].isValid()->false).");
    }
    if (modelObjectC object = proxy->getModelObjectAutoPtr()) return object;
    operation.error("dyn_cast WorkspaceObject -> ModekObject failed. Throwing ExecuteException.");
    operation.raise("changeOwnership failed. (dyn_cast WorkspaceObject -> ModekObject failed.)");
}

} // namespace

Property* datamanagementProxyC::getPropertyByObj(const modelObjectC& obj, const std::string& propName) {
    const auto operation = enter("getPropertyByObj(obj, propName)");
    const readFailureS failure{.operation = operation, .shownName = "getProperty", .showsKind = true};
    if (!obj) failure.invalidObject();
    return readingProperties(failure, [&] {
        const ServiceData data = service().getProperties({obj}, {propName});
        checkPartialErrors(operation, data);
        const modelObjectsC& answered = data.getPlainObjs();
        if (answered.empty() || !answered[0]) failure.noObjectReturned("no property obj returned !");
        operation.trace("got a property obj -> returning it.");
        return answered[0]->getProperty(propName);
    });
}

scriptDictionaryC datamanagementProxyC::getPropertiesByObject(const objectProxyC& obj,
                                                              const mzComVariantArrayC& propertyNames) {
    const auto operation = enter("getPropertiesByObject(obj, propertyNames)");
    const readFailureS failure{.operation = operation, .shownName = "getPropertiesByObject", .showsKind = false};
    if (!obj->isValid()) failure.invalidObject();
    const modelObjectC object = obj->getModelObjectAutoPtr();
    const scriptValuesC keys = elementsOf(propertyNames);
    const std::vector<std::string> wanted = tcTextsOf(scriptInputC(propertyNames, operation, "propertyNames").list());
    return readingProperties(failure, [&] {
        const ServiceData data = service().getProperties({object}, wanted);
        checkPartialErrors(operation, data);
        const modelObjectsC& answered = data.getPlainObjs();
        if (answered.empty() || !answered[0]) failure.noObjectReturned("getProperties returned 0 objects !");
        const scriptDictionaryC values = createScriptingDictionary();
        for (size_t i = 0; i < keys.size(); ++i)
            if (const auto value = scriptValueOf(*answered[0]->getProperty(wanted[i]), api(), failure))
                dictionaryAdd(values, keys[i], *value);
        return values;
    });
}

bool datamanagementProxyC::setProperties(const mzComVariantArrayC& objects, const scriptDictionaryC& properties) {
    const operationC operation = named("setProperties");
    const std::optional<modelObjectsC> targets = scriptInputC(objects, operation, "objects").objectsOrNothing();
    if (!targets) return false;
    try {
        writeProperties(*targets, properties);
        return true;
    } catch (...) {
        KORA_LOG(logError, "Internal call to setProperties(..) failed with exception.");
        return false;
    }
}

void datamanagementProxyC::writeProperties(const modelObjectsC& objects, const scriptDictionaryC& properties) {
    const auto operation = enter("setProperties(objects, properties)");
    Teamcenter::Services::Core::PropertyValues values;
    for (const auto& property : scriptInputC(properties, operation, "properties").record().entries())
        values.try_emplace(property.tcKey(), tcTextsOf(property.value.values()));
    const modelObjectsC reloaded = reloadModelObjects(objects);
    checkPartialErrors(operation, service().setProperties(reloaded, values));
}

bool datamanagementProxyC::changeOwnership(const mzComPtrT<prx_TcUser>& user, const mzComPtrT<prx_TcGroup>& group,
                                           const mzComVariantArrayC& objects) {
    const auto operation = enter("changeOwnership(user , group, objects)");
    if (!user->isValid() || !group->isValid()) {
        operation.error("user AND group is not valid. Throwing ExecuteException.");
        operation.raise("changeOwnership failed. (user AND group is not valid.)");
    }

    // Empty for an object of another class, which the server refuses.
    const auto owningUser = user->getUserAutoPtr();
    const auto owningGroup = group->getGroupAutoPtr();
    std::vector<Teamcenter::Services::Core::OwnershipInput> inputs;
    for (uint32_t i = 0; i < objects.count(); ++i) {
        if (isTracing()) {
            operation.trace("user=", user->nameForTrace("user_id"), ".");
            operation.trace("group=", group->nameForTrace(), ".");
        }
        inputs.push_back({objectToHandOver(objects[i], i, operation), owningUser, owningGroup});
        operation.trace("object=", inputs.back().object->getUid(), ".");
    }

    operation.trace("calling changeOwnership on the stub.");
    if (!checkPartialErrors(operation, service().changeOwnership(inputs), logMode)) return false;
    operation.trace(inputs.size(), " objects updated.");
    return true;
}
