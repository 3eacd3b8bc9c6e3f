#include "peers/teamcenter/client/model.h"

#include <charconv>

namespace Teamcenter::Soa::Client {
namespace {

template<class Number>
Number numberIn(const std::string& text) {
    Number number{};
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

} // namespace

void Property::expect(int type, bool array) const {
    if (description_->type != type || description_->array != array)
        throw RuntimeException("The property " + description_->name + " is of another kind.");
}

const std::string& Property::single(int type) const {
    expect(type, false);
    if (texts_.empty()) throw RuntimeException("The property " + description_->name + " is not set.");
    return texts_.front();
}

std::string Property::getStringValue() const { return single(PropertyDescription::String); }
int32_t Property::getIntValue() const { return numberIn<int32_t>(single(PropertyDescription::Int)); }
int16_t Property::getShortValue() const { return numberIn<int16_t>(single(PropertyDescription::Short)); }
double Property::getDoubleValue() const { return numberIn<double>(single(PropertyDescription::Double)); }
float Property::getFloatValue() const { return numberIn<float>(single(PropertyDescription::Float)); }
bool Property::getBoolValue() const { return single(PropertyDescription::Bool) == "true"; }
DateTime Property::getDateTimeValue() const { return DateTime(single(PropertyDescription::Date)); }

AutoPtr<ModelObject> Property::getModelObjectValue() const {
    expect(PropertyDescription::Object, false);
    return objects_.empty() ? nullptr : objects_.front();
}

std::vector<std::string> Property::getStringArrayValue() const {
    expect(PropertyDescription::String, true);
    return texts_;
}

std::vector<double> Property::getDoubleArrayValue() const {
    expect(PropertyDescription::Double, true);
    std::vector<double> numbers;
    for (const std::string& text : texts_) numbers.push_back(numberIn<double>(text));
    return numbers;
}

ModelObjects Property::getModelObjectArrayValue() const {
    expect(PropertyDescription::Object, true);
    return objects_;
}

std::vector<std::string> Property::toNeutralStrings() const {
    if (!description_->array && description_->type != PropertyDescription::Object) return {single(description_->type)};
    return texts_;
}

std::string Property::toNeutralString() const {
    std::string joined;
    for (const std::string& text : toNeutralStrings()) joined += ',' + text;
    return joined.erase(0, 1);
}

Property* ModelObject::getProperty(const std::string& name) {
    const auto found = properties_.find(name);
    if (found == properties_.end()) throw NotLoadedException("The property " + name + " is not loaded.");
    return &found->second;
}

const std::vector<std::string>& Preferences::getPreference(const std::string& name) const {
    if (!containsPreference(name)) throw RuntimeException("There is no preference " + name + ".");
    return preferences.at(name);
}

} // namespace Teamcenter::Soa::Client
