#include "peers/teamcenter/server/types.h"

#include <algorithm>
#include <charconv>

namespace Teamcenter {
namespace {

// In the order of their type numbers.
constexpr std::string_view kinds[] = {"char", "date",  "double", "float",  "int",
                                      "bool", "short", "string", "object", "note"};

// A property is a text unless a kind follows its name.
constexpr struct {
    const char *name, *parent;
    bool isClass;
    const char* properties;
} builtInTypes[] = {
    {"POM_object", "", true, "pid:int object_type object_string"},
    {"WorkspaceObject", "POM_object", true,
     "object_name object_desc owning_user:object owning_group:object creation_date:date last_mod_date:date "
     "revision_number:int release_status_list:object[] project_list:object[] IMAN_specification:object[] "
     "IMAN_reference:object[] IMAN_manifestation:object[] IMAN_Rendering:object[]"},
    {"Folder", "WorkspaceObject", true, "contents:object[]"},
    {"Item", "WorkspaceObject", true,
     "item_id uom revision_list:object[] item_master_tag:object bom_view_tags:object[]"},
    {"ItemRevision", "WorkspaceObject", true,
     "item_id item_revision_id items_tag:object item_master_tag:object structure_revisions:object[] view:object[] "
     "ps_children:object[]"},
    {"Form", "WorkspaceObject", true, ""},
    {"ItemMaster", "Form", false, "material weight:double keywords:string[]"},
    {"ItemRevisionMaster", "Form", false, "material weight:double keywords:string[]"},
    {"SampleForm", "Form", false,
     "charValue:char dateValue:date doubleValue:double floatValue:float intValue:int boolValue:bool shortValue:short "
     "stringValue objectValue:object noteValue:note dateValues:date[] doubleValues:double[] floatValues:float[] "
     "intValues:int[] boolValues:bool[] shortValues:short[] stringValues:string[] objectValues:object[]"},
    {"Dataset", "WorkspaceObject", true,
     "dataset_id dataset_rev tool ref_list:object[] ref_names:string[] item_revision:object keywords:string[]"},
    {"Text", "Dataset", false, ""},
    {"PDF", "Dataset", false, ""},
    {"CADModel", "Dataset", false, ""},
    {"CADDrawing", "Dataset", false, ""},
    {"ImanFile", "POM_object", true, "original_file_name is_text:bool"},
    {"ImanVolume", "POM_object", true, "volume_name"},
    {"PSBOMView", "WorkspaceObject", true, "view_type"},
    {"PSBOMViewRevision", "WorkspaceObject", true, "bom_view:object is_precise:bool bvr_occurrences:object[]"},
    {"PSOccurrence", "POM_object", true,
     "child_item:object cad_occ_id as_required:bool transform:double[] attributes:string[] notes:string[]"},
    {"BOMLine", "", true,
     "bl_item:object bl_item_item_id bl_revision:object bl_occurrence:object bl_parent:object bl_is_precise:bool "
     "bl_has_children:bool bl_all_child_lines:object[]"},
    {"ImanRelation", "POM_object", true, "primary_object:object secondary_object:object"},
    {"contents", "ImanRelation", false, ""},
    {"IMAN_specification", "ImanRelation", false, ""},
    {"IMAN_reference", "ImanRelation", false, ""},
    {"IMAN_manifestation", "ImanRelation", false, ""},
    {"IMAN_Rendering", "ImanRelation", false, ""},
    {"POM_user", "POM_object", true, "user_id user_name object_name default_group:object"},
    {"User", "POM_user", true, "home_folder:object"},
    {"Group", "POM_object", true, "name object_name"},
    {"Role", "POM_object", true, "role_name object_name"},
    {"GroupMember", "POM_object", true, "user:object group:object role:object object_name"},
    {"POM_imc", "POM_object", true, "name object_name"},
    {"ImanQuery", "POM_object", true,
     "query_name query_class query_entries:string[] query_attributes:string[] object_name"},
    {"TC_Project", "POM_object", true, "project_id project_name object_name"},
    {"ReleaseStatus", "POM_object", true, "name object_name"},
    {"EPMTaskTemplate", "POM_object", true, "template_name object_name"},
    {"EPMJob", "WorkspaceObject", true, "process_template:object subject state deadline:date attachments:object[]"},
};

template<class Number>
std::string textOf(Number number) {
    char text[32];
    return {text, std::to_chars(text, std::end(text), number).ptr};
}

template<class Number>
std::optional<std::string> normalNumber(const std::string& text) {
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return textOf(number);
}

std::optional<std::string> normalText(int kind, const std::string& text) {
    switch (kind) {
    case propertyS::Double: return normalNumber<double>(text);
    case propertyS::Float: return normalNumber<float>(text);
    case propertyS::Int: return normalNumber<int32_t>(text);
    case propertyS::Short: return normalNumber<int16_t>(text);
    case propertyS::Bool:
        if (text == "true" || text == "1") return "true";
        if (text == "false" || text == "0") return "false";
        return std::nullopt;
    case propertyS::Date: try { return Soa::Common::DateTime(text).toString();
        } catch (const Soa::Client::RuntimeException&) {
            return std::nullopt;
        }
    default: return text;
    }
}

std::string givenText(const messageC& value) {
    if (value.is<bool>()) return value.flag() ? "true" : "false";
    if (value.is<int64_t>()) return textOf(value.integer());
    if (value.is<double>()) return textOf(std::get<double>(value.value));
    return value.text();
}

messageC plainValue(int kind, const std::string& text) {
    if (kind == propertyS::Bool) return text == "true";
    if (kind < propertyS::Double || kind > propertyS::Short) return text;
    double number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return kind <= propertyS::Float ? messageC(number) : messageC(int64_t(number));
}

} // namespace

const propertyS& typeS::property(const std::string& wanted) const {
    const auto found = properties.find(wanted);
    if (found == properties.end()) throw refusalS{refusalE::noSuchProperty, name + " has no property " + wanted + "."};
    return found->second;
}

messageC typeS::describe() const {
    messageC description{{"name", name}};
    for (const typeS* type = isClass ? this : parent; type; type = type->parent)
        description.field("hierarchy").append(type->name);
    for (const auto& [key, property] : properties)
        description.field("properties").field(key) = {
            {"name", key}, {"type", property.type}, {"array", property.array}};
    return description;
}

typesC::typesC() {
    for (const auto& type : builtInTypes) {
        messageC properties;
        for (const std::string& property : split(type.properties, ' ')) {
            const textsS parts = split(property + ":string", ':');
            properties.field(parts[0]) = parts[1];
        }
        add(type.name, type.parent, properties, type.isClass);
    }
}

void typesC::add(const std::string& name, const std::string& parent, const messageC& properties, bool isClass) {
    if (name.empty() || find(name)) throw refusalS{refusalE::duplicate, "'" + name + "' is no new name for a type."};
    typeS type{name, parent.empty() ? nullptr : &get(parent), isClass, {}};
    if (type.parent) type.properties = type.parent->properties;
    for (const auto& [property, value] : properties.record()) {
        std::string_view kind = value.text();
        const bool array = kind.ends_with("[]");
        if (array) kind.remove_suffix(2);
        const auto* known = std::find(std::begin(kinds), std::end(kinds), kind);
        if (known == std::end(kinds)) throw refusalS{refusalE::badValue, "There is no kind '" + value.text() + "'."};
        if (!type.properties.try_emplace(property, propertyS{property, int(known - kinds) + 1, array}).second)
            throw refusalS{refusalE::duplicate, parent + " already has the property " + property + "."};
    }
    types_.emplace(name, std::move(type));
}

const typeS* typesC::find(const std::string& name) const {
    const auto found = types_.find(name);
    return found != types_.end() ? &found->second : nullptr;
}

const typeS& typesC::get(const std::string& name, std::string_view kind) const {
    const typeS* type = find(name);
    if (type && (kind.empty() || type->isA(kind))) return *type;
    throw refusalS{refusalE::noSuchType,
                   "There is no " + std::string(kind) + (kind.empty() ? "" : " ") + "type '" + name + "'."};
}

textsS storedForm(const propertyS& property, const messageC& value) {
    textsS texts;
    const auto add = [&](const messageC& element) {
        const std::string text = givenText(element);
        if (text.empty() && (property.type != propertyS::String || !element.is<std::string>())) return;
        const std::optional<std::string> normal = normalText(property.type, text);
        if (!normal) throw refusalS{refusalE::badValue, "'" + text + "' is no value for " + property.name + "."};
        texts.push_back(*normal);
    };
    add(value);
    for (const messageC& element : value.list()) add(element);
    if (texts.size() > 1 && !property.array) throw refusalS{refusalE::badValue, property.name + " takes one value."};
    return texts;
}

messageC plainForm(const propertyS& property, const textsS& texts) {
    if (!property.array) return texts.empty() ? messageC() : plainValue(property.type, texts.front());
    messageC::listS list;
    for (const std::string& text : texts) list.push_back(plainValue(property.type, text));
    return list;
}

messageC listOf(const textsS& texts) { return messageC::listS(texts.begin(), texts.end()); }

textsS split(std::string_view text, char separator) {
    textsS parts;
    while (!text.empty()) {
        const std::string_view part = text.substr(0, text.find(separator));
        if (!part.empty()) parts.emplace_back(part);
        text.remove_prefix(std::min(text.size(), part.size() + 1));
    }
    return parts;
}

} // namespace Teamcenter
