// Creating objects of any type, whose properties come in one group for each kind of value.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/libs/api/scriptInput.h"

#include <cmath>
#include <limits>

using Teamcenter::Services::Core::ObjectDescription;
using Teamcenter::Services::Core::ObjectInput;
using Teamcenter::Soa::Common::DateTime;

namespace {

// Reads the value of one property into the type that its group stores.
struct propertyReaderS {
    const operationC& operation;
    mzComStringC parameter;

    void read(const mzComVariantC& value, bool& out) const { expect(value.toBool(out) == mzOk, "a boolean"); }
    void read(const mzComVariantC& value, int32_t& out) const { expect(value.toInt(out) == mzOk, "an integer"); }
    void read(const mzComVariantC& value, double& out) const { expect(value.toDouble(out) == mzOk, "a number"); }

    // A proxy without an object stands for the empty reference.
    void read(const mzComVariantC& value, modelObjectC& out) const {
        out = requireProxy(value, operation, parameter)->getModelObjectAutoPtr();
    }

    void read(const mzComVariantC& value, std::string& out) const {
        mzComStringC text;
        expect(value.toString(text) == mzOk, "a text");
        out = comToTcString(text);
    }

    void read(const mzComVariantC& value, float& out) const {
        double number = 0;
        read(value, number);
        expect(std::abs(number) <= std::numeric_limits<float>::max(), "a single-precision number");
        out = float(number);
    }

    void read(const mzComVariantC& value, DateTime& out) const {
        std::string text;
        read(value, text);
        try {
            out = DateTime(text);
        } catch (const tcExceptions::SoaException&) {
            refuseParameter(operation, parameter, "a date");
        }
    }

    template<class T>
    void read(const mzComVariantC& value, std::vector<T>& out) const {
        for (const mzComVariantC& element : requireList(value, operation, parameter)) {
            T converted{};
            read(element, converted);
            out.push_back(std::move(converted));
        }
    }

    void expect(bool converted, const char* kind) const {
        if (!converted) refuseParameter(operation, parameter, kind);
    }
};

template<class T>
void convertDictionaryToPropertyMap(const scriptDictionaryC& data, const char* group, const operationC& operation,
                                    std::map<std::string, T>& properties) {
    for (const auto& [name, value] : requireEntries(dictionaryValue(data, group), operation, group)) {
        T converted{};
        propertyReaderS{operation, messageOf(group, ".", textOf(name))}.read(value, converted);
        properties.emplace(tcTextOf(name), std::move(converted));
    }
}

ObjectDescription descriptionOf(const scriptDictionaryC& data, const operationC& operation) {
    if (!dictionaryExists(data, "TeamcenterObjectType"))
        operation.fail("No value for mandatory parameter <TeamcenterObjectType>!");
    ObjectDescription description{.typeName = dictionaryTcText(data, "TeamcenterObjectType", operation)};
    const auto read = [&](const char* group, auto& properties) {
        convertDictionaryToPropertyMap(data, group, operation, properties);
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
    for (const scriptDictionaryC& data : requireDictionaries(dataArray, operation, "dataArray"))
        inputs.push_back({std::to_string(inputs.size()), descriptionOf(data, operation)});

    const auto response = service().createObjects(inputs);
    checkPartialErrors(operation, response.serviceData);
    const prx_TcAPI& owner = api();
    mzComVariantArrayC created;
    for (const auto& output : response.output)
        for (const modelObjectC& object : output.objects) created << makeProxy<prx_TcModelObject>(object, owner);
    return created;
}
