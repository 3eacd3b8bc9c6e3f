// The client's view of the server's objects. A connection has one object for each UID, which holds only the properties
// that the policy brought along or that were asked for; nothing here sends a request.
#pragma once

#include "peers/teamcenter/client/common.h"
#include "peers/teamcenter/client/exceptions.h"

namespace Teamcenter::Soa::Client {

using Common::AutoPtr;
using Common::DateTime;

class ModelObject;
using ModelObjects = std::vector<AutoPtr<ModelObject>>;

struct PropertyDescription {
    enum TypeNumber { Char = 1, Date, Double, Float, Int, Bool, Short, String, Object, Note };

    const std::string& getName() const { return name; }
    int getType() const { return type; }
    bool isArray() const { return array; }

    std::string name{};
    int type = 0;
    bool array = false;
    TC_FIELDS(name, type, array)
};

struct Type {
    const std::string& getName() const { return name; }
    // The nearest first. Only a type that is a class of its own stands in it itself.
    const std::vector<std::string>& getClassNameHierarchy() const { return hierarchy; }
    const std::map<std::string, PropertyDescription>& getPropertyDescriptions() const { return properties; }

    std::string name{};
    std::vector<std::string> hierarchy{};
    std::map<std::string, PropertyDescription> properties{};
    TC_FIELDS(name, hierarchy, properties)
};

// A reader throws a RuntimeException when the property is of another kind or not set. An array or a reference is
// always set, if only to nothing; an object that the user may not see is an empty reference.
class Property {
public:
    const PropertyDescription* getPropertyDescription() const { return description_; }

    std::string getStringValue() const;
    int32_t getIntValue() const;
    int16_t getShortValue() const;
    double getDoubleValue() const;
    float getFloatValue() const;
    bool getBoolValue() const;
    DateTime getDateTimeValue() const;
    AutoPtr<ModelObject> getModelObjectValue() const;

    std::vector<std::string> getStringArrayValue() const;
    std::vector<double> getDoubleArrayValue() const;
    ModelObjects getModelObjectArrayValue() const;

    // Of any kind, in the form that setProperties reads: "true", "1.5", an ISO date, a UID. The first joins an
    // array with commas.
    std::string toNeutralString() const;
    std::vector<std::string> toNeutralStrings() const;

private:
    friend class ObjectStore;

    void expect(int type, bool array) const;
    const std::string& single(int type) const;

    const PropertyDescription* description_ = nullptr;
    std::vector<std::string> texts_;
    ModelObjects objects_;
};

class ModelObject {
public:
    virtual ~ModelObject() = default;

    const std::string& getUid() const { return uid_; }
    const Type* getType() const { return type_.get(); }
    // Throws a NotLoadedException, also for a name that the type lacks. The property lives until the object is
    // unloaded or deleted or its connection ends.
    Property* getProperty(const std::string& name);
    // "TYPE UID"
    std::string toString() const { return type_->name + ' ' + uid_; }

private:
    friend class ObjectStore;

    std::string uid_;
    AutoPtr<const Type> type_;
    std::map<std::string, Property> properties_;
};

namespace Model {

struct WorkspaceObject : ModelObject {};
struct Folder : WorkspaceObject {};

struct Item : WorkspaceObject {
    std::string get_item_id() { return getProperty("item_id")->getStringValue(); }
};

struct ItemRevision : WorkspaceObject {
    std::string get_item_revision_id() { return getProperty("item_revision_id")->getStringValue(); }
    AutoPtr<Item> get_items_tag() {
        return std::dynamic_pointer_cast<Item>(getProperty("items_tag")->getModelObjectValue());
    }
};

struct Form : WorkspaceObject {};
struct Dataset : WorkspaceObject {};
struct PSBOMView : WorkspaceObject {};
struct PSBOMViewRevision : WorkspaceObject {};

struct POM_user : ModelObject {
    std::string get_user_id() { return getProperty("user_id")->getStringValue(); }
};
struct User : POM_user {};
struct Group : ModelObject {};

struct ImanQuery : ModelObject {
    std::string get_query_name() { return getProperty("query_name")->getStringValue(); }
};
struct ImanFile : ModelObject {};
struct ImanVolume : ModelObject {};
struct TC_Project : ModelObject {};

} // namespace Model

struct ErrorValue {
    int code = 0;
    int level = 0;
    std::string message{};
    TC_FIELDS(code, level, message)
};

struct ErrorStack {
    // May be empty.
    const AutoPtr<ModelObject>& getAssociatedObject() const { return object; }
    std::size_t getErrorValueCount() const { return values.size(); }
    const ErrorValue& getErrorValue(std::size_t index) const { return values.at(index); }

    AutoPtr<ModelObject> object{};
    std::vector<ErrorValue> values{};
    TC_FIELDS(object, values)
};

// What a request did, and for which of its inputs it failed.
struct ServiceData {
    const std::vector<ErrorStack>& getPartialErrors() const { return errors; }
    const ModelObjects& getCreatedObjs() const { return created; }
    const ModelObjects& getUpdatedObjs() const { return updated; }
    const ModelObjects& getPlainObjs() const { return plain; }
    const std::vector<std::string>& getDeletedUids() const { return deleted; }

    std::vector<ErrorStack> errors{};
    ModelObjects created{};
    ModelObjects updated{};
    ModelObjects plain{};
    std::vector<std::string> deleted{};
    TC_FIELDS(errors, created, updated, plain, deleted)
};

struct Preferences {
    bool containsPreference(const std::string& name) const { return preferences.contains(name); }
    // Throws a RuntimeException for one that it does not contain.
    const std::vector<std::string>& getPreference(const std::string& name) const;

    std::map<std::string, std::vector<std::string>> preferences{};
    TC_FIELDS(preferences)
};

} // namespace Teamcenter::Soa::Client
