// The objects that one connection has seen, with the properties that it has loaded of them.
#pragma once

#include "peers/teamcenter/client/model.h"
#include "peers/teamcenter/message.h"

#include <unordered_map>

namespace Teamcenter::Soa::Client {

class Codec;

class ObjectStore {
public:
    ObjectStore() = default;
    ObjectStore(const ObjectStore&) = delete;
    // Objects that others still hold keep their UID and type. Their properties go, since these form rings.
    ~ObjectStore();

    // Takes in the objects of an answer, each {uid, type, properties}.
    void load(const messageC::listS& objects, const Codec& codec);
    AutoPtr<ModelObject> find(const std::string& uid) const;
    // The object stays the one for its UID, so that whoever holds it sees what is loaded next.
    void unload(const std::string& uid);
    void forget(const std::string& uid);

private:
    const AutoPtr<const Type>& typeNamed(const std::string& name, const Codec& codec);
    void loadProperty(ModelObject& object, const messageC::fieldS& values, const Codec& codec) const;

    std::unordered_map<std::string, AutoPtr<ModelObject>> objects_;
    std::unordered_map<std::string, AutoPtr<const Type>> types_;
};

} // namespace Teamcenter::Soa::Client
