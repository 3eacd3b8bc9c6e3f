// The CAD Structuremanagement service writes the children of one revision, and opens a structure as BOM lines.
#pragma once

#include "peers/teamcenter/client/service.h"

namespace Teamcenter::Services::Cad {

struct ClassAttributes {
    std::string topLineAttrThatRefersToObject{};
    std::vector<NameValues> attributes{};
    TC_FIELDS(topLineAttrThatRefersToObject, attributes)
};

// A complete structure loses the occurrences that it does not list.
struct ParentInput {
    std::string clientId{};
    bool complete = false;
    std::string bomViewTypeName{};
    AutoPtr<ModelObject> parent{};
    AutoPtr<ModelObject> changeContext{};
    DateTime lastModifiedofBVR{};
    bool precise = false;
    std::vector<ClassAttributes> supportingClassAttrs{};
    TC_FIELDS(clientId, complete, bomViewTypeName, parent, changeContext, lastModifiedofBVR, precise,
              supportingClassAttrs)
};

struct OccurrenceInput {
    std::vector<NameValue> attributes{};
    bool asRequired = false;
    std::vector<double> occTransform{};
    std::vector<NameValue> occNotes{};
    TC_FIELDS(attributes, asRequired, occTransform, occNotes)
};

// Updates the occurrence that has this `cadOccId`, or makes a new one.
struct ChildInput {
    std::string clientId{};
    std::string cadOccId{};
    AutoPtr<ModelObject> child{};
    OccurrenceInput occurrence{};
    TC_FIELDS(clientId, cadOccId, child, occurrence)
};

struct StructureInput {
    ParentInput parent{};
    std::vector<ChildInput> children{};
    TC_FIELDS(parent, children)
};

struct StructurePreferences {
    bool overwriteForLastModDate = false;
    bool continueOnError = false;
    std::string bomViewTypeName{};
    std::string cadOccIdAttrName{};
    Texts objectTypes{};
    TC_FIELDS(overwriteForLastModDate, continueOnError, bomViewTypeName, cadOccIdAttrName, objectTypes)
};

struct ChildOutput {
    AutoPtr<ModelObject> bvr{};
    AutoPtr<ModelObject> child{};
    AutoPtr<ModelObject> occurrence{};
    TC_FIELDS(bvr, child, occurrence)
};

struct OpenInput {
    std::string clientId{};
    AutoPtr<Model::ItemRevision> itemRevision{};
    TC_FIELDS(clientId, itemRevision)
};

struct OpenOutput {
    std::string clientId{};
    AutoPtr<ModelObject> topLine{};
    TC_FIELDS(clientId, topLine)
};

class StructuremanagementService : public ServiceOf<StructuremanagementService> {
public:
    // By the client id of the child.
    Response<std::map<std::string, ChildOutput>>
    createOrUpdateRelativeStructure(const std::vector<StructureInput>& inputs, const StructurePreferences& preferences);
    // The lines stay until the session ends.
    Response<std::vector<OpenOutput>> openStructure(const std::vector<OpenInput>& inputs);
};

} // namespace Teamcenter::Services::Cad
