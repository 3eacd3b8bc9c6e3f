// Creating objects of any type, whose properties come in one group for each kind of value.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"

#include <cmath>
#include <limits>

using Teamcenter::Services::Core::ObjectDescription;
using Teamcenter::Services::Core::ObjectInput;
using Teamcenter::Soa::Common::DateTime;

namespace {

// Each reads the value of one property into the type that its group stores.
void readProperty(const scriptInputC& value, bool& out) { out = value.boolean(); }
void readProperty(const scriptInputC& value, int32_t& out) { out = value.integer(); }
void readProperty(const scriptInputC& value, double& out) { out = value.number(); }
void readProperty(const scriptInputC& value, std::string& out) { out = value.tcText(); }
// A proxy without an object stands for the empty reference.
void readProperty(const scriptInputC& value, modelObjectC& out) { out = value.proxy()->getModelObjectAutoPtr(); }

void readProperty(const scriptInputC& value, float& out) {
    const double number = value.number();
    const bool fits = std::abs(number) <= std::numeric_limits<float>::max();
    if (!fits) value.refuse("a single-precision number");
    out = float(number);
}

void readProperty(const scriptInputC& value, DateTime& out) {
    const std::string text = value.tcText();
    try {
        out = DateTime(text);
    } catch (const tcExceptions::SoaException&) {
        value.refuse("a date");
    }
}

template<class T>
void readProperty(const scriptInputC& value, std::vector<T>& out) {
    for (const scriptInputC& element : value.values()) {
        T converted{};
        readProperty(element, converted);
        out.push_back(std::move(converted));
    }
}

template<class T>
void convertDictionaryToPropertyMap(const scriptRecordC& group, std::map<std::string, T>& properties) {
    for (const auto& property : group.entries()) {
        T converted{};
        readProperty(property.value, converted);
        properties.emplace(property.tcKey(), std::move(converted));
    }
}

ObjectDescription descriptionOf(const scriptRecordC& data, const operationC& operation) {
    if (!data.has("TeamcenterObjectType")) operation.fail("No value for mandatory parameter <TeamcenterObjectType>!");
    ObjectDescription description{.typeName = data["TeamcenterObjectType"].tcText()};
    const auto read = [&](const char* group, auto& properties) {
        convertDictionaryToPropertyMap(data[group].record(), properties);
    };
    read("BoolArrayProps", description.boolArrayProps);
    read("BoolProps", description.boolProps);
    read("DateArrayProps", description.dateArrayProps);
    read("DateProps", description.dateProps);
    read("DoubleArrayProps", description.doubleArrayProps);
    read("DoubleProps", description.doubleProps);
    read("FloatArrayProps", description.floatArrayProps);
    read("FloatProps", description.floatProps);
    read("IntArrayProps", description.intArrayProps);
    read("IntProps", description.intProps);
    read("StringArrayProps", description.stringArrayProps);
    read("StringProps", description.stringProps);
    read("TagArrayProps", description.tagArrayProps);
    read("TagProps", description.tagProps);
    return description;
}

} // namespace

mzComVariantArrayC datamanagementProxyC::createObjects(const mzComVariantArrayC& dataArray) {
    const auto operation = enter("createObjects(dataArray)");
    std::vector<ObjectInput> inputs;
    for (const scriptRecordC& data : scriptInputC(dataArray, operation, "dataArray").records())
        inputs.push_back({std::to_string(inputs.size()), descriptionOf(data, operation)});

    const auto response = service().createObjects(inputs);
    checkPartialErrors(operation, response.serviceData);
    if (response.output.size() < inputs.size()) operation.failAsLastError("createObjects failed. (empty response) !");
    const prx_TcAPI& owner = api();
    mzComVariantArrayC created;
    for (const auto& output : response.output)
        for (const modelObjectC& object : output.objects) created << makeProxy<prx_TcModelObject>(object, owner);
    return created;
}
