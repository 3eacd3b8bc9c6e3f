#include "peers/teamcenter/client/objectStore.h"

#include "peers/teamcenter/client/codec.h"
#include "peers/teamcenter/control.h"

namespace Teamcenter::Soa::Client {
namespace {

template<class Class>
AutoPtr<ModelObject> make() {
    return std::make_shared<Class>();
}

AutoPtr<ModelObject> makeObject(const Type& type) {
    using namespace Model;
    static constexpr std::pair<std::string_view, AutoPtr<ModelObject> (*)()> classes[] = {
        {"WorkspaceObject", make<WorkspaceObject>},
        {"Folder", make<Folder>},
        {"Item", make<Item>},
        {"ItemRevision", make<ItemRevision>},
        {"Form", make<Form>},
        {"Dataset", make<Dataset>},
        {"PSBOMView", make<PSBOMView>},
        {"PSBOMViewRevision", make<PSBOMViewRevision>},
        {"POM_user", make<POM_user>},
        {"User", make<User>},
        {"Group", make<Group>},
        {"ImanQuery", make<ImanQuery>},
        {"ImanFile", make<ImanFile>},
        {"ImanVolume", make<ImanVolume>},
        {"TC_Project", make<TC_Project>},
    };
    for (const std::string& ancestor : type.hierarchy) {
        for (const auto& [name, maker] : classes) {
            if (name == ancestor) return maker();
        }
    }
    return make<ModelObject>();
}

} // namespace

ObjectStore::~ObjectStore() {
    for (const auto& [uid, object] : objects_) object->properties_.clear();
}

void ObjectStore::load(const messageC::listS& objects, const Codec& codec) {
    for (const messageC& described : objects) {
        const std::string& uid = described["uid"].text();
        if (objects_.contains(uid)) continue;
        const AutoPtr<const Type>& type = typeNamed(described["type"].text(), codec);
        ModelObject& object = *objects_.emplace(uid, makeObject(*type)).first->second;
        object.uid_ = uid;
        object.type_ = type;
    }
    // Only now is every object there that a property may refer to.
    for (const messageC& described : objects) {
        ModelObject& object = *objects_.at(described["uid"].text());
        for (const messageC::fieldS& values : described["properties"].record()) loadProperty(object, values, codec);
    }
}

void ObjectStore::loadProperty(ModelObject& object, const messageC::fieldS& values, const Codec& codec) const {
    Property property;
    property.description_ = &object.type_->properties.at(codec.fromServer(values.name));
    property.texts_ = codec.read<std::vector<std::string>>(values.value);
    if (property.description_->type == PropertyDescription::Object) {
        for (const std::string& uid : property.texts_) property.objects_.push_back(find(uid));
    }
    Property& loaded = object.properties_[property.description_->name];
    loaded = std::move(property);
}

const AutoPtr<const Type>& ObjectStore::typeNamed(const std::string& name, const Codec& codec) {
    AutoPtr<const Type>& type = types_[name];
    if (!type) type = std::make_shared<Type>(codec.read<Type>(control("describeType", name)));
    return type;
}

AutoPtr<ModelObject> ObjectStore::find(const std::string& uid) const {
    const auto found = objects_.find(uid);
    return found != objects_.end() ? found->second : nullptr;
}

void ObjectStore::unload(const std::string& uid) {
    if (const AutoPtr<ModelObject> object = find(uid)) object->properties_.clear();
}

void ObjectStore::forget(const std::string& uid) {
    unload(uid);
    objects_.erase(uid);
}

} // namespace Teamcenter::Soa::Client
