// The server's types with their properties, and the one text form in which a value of each kind is stored.
#pragma once

#include "peers/teamcenter/client/model.h"
#include "peers/teamcenter/message.h"

namespace Teamcenter {

using textsS = std::vector<std::string>;
using propertyS = Soa::Client::PropertyDescription;

// The codes of the server's own partial errors.
enum class refusalE { noSuchObject = 1001, noSuchType, noSuchProperty, badValue, duplicate, referenced, outOfDate };

// Thrown for what the server will not do. An operation turns it into a partial error, a command into a failure.
struct refusalS {
    refusalE code;
    std::string text;
    std::string uid{};
};

struct typeS {
    bool isA(std::string_view ancestor) const { return name == ancestor || (parent && parent->isA(ancestor)); }
    const propertyS& property(const std::string& wanted) const;
    // As the client's Type.
    messageC describe() const;

    std::string name;
    const typeS* parent;
    bool isClass;
    // The inherited ones too.
    std::map<std::string, propertyS> properties;
};

class typesC {
public:
    typesC();

    // `properties` holds a kind such as "double[]" under each name.
    void add(const std::string& name, const std::string& parent, const messageC& properties, bool isClass = false);
    const typeS* find(const std::string& name) const;
    // Refuses a type that is not of the wanted kind.
    const typeS& get(const std::string& name, std::string_view kind = {}) const;
    const std::map<std::string, typeS>& all() const { return types_; }

private:
    std::map<std::string, typeS> types_;
};

// `value` is one value or a list, each a text or a plain value. Unless it is a text, an empty text is no value.
textsS storedForm(const propertyS& property, const messageC& value);
messageC plainForm(const propertyS& property, const textsS& texts);
messageC listOf(const textsS& texts);
// Without the empty ones.
textsS split(std::string_view text, char separator);

} // namespace Teamcenter
