// Deleting objects. What is about to go and what went is logged at the level of errors, so that it can always be
// traced.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"
#include "ifaces/teamcenter/libs/api/exceptions.h"

namespace {

// What cannot be read is missing from a description, and never keeps an object from being deleted.
class describerC {
public:
    explicit describerC(datamanagementProxyC& datamanagement) : datamanagement_(datamanagement) {}

    std::string operator()(const modelObjectC& object) {
        return "<" + object->getUid() + " - " +
               (isKindOf(*object, "ImanRelation") ? typeAndEnds(object) : nameAndType(object)) + ">";
    }

private:
    std::string typeAndEnds(const modelObjectC& relation) {
        std::string text = relation->getType()->getName();
        const auto addEnd = [&](const char* property, const char* opening) {
            const modelObjectC end = datamanagement_.getPropertyByObj(relation, property)->getModelObjectValue();
            if (!end) return;
            text += opening + end->getUid() + ", " + end->getType()->getName() + ", ";
            text += datamanagement_.getPropertyByObj(end, "object_name")->getStringValue() + "}";
        };
        ifReadable([&] { addEnd("primary_object", " - primary_object{"); });
        ifReadable([&] { addEnd("secondary_object", " - secondary_object{ "); });
        return text;
    }

    std::string nameAndType(const modelObjectC& object) {
        std::string name;
        ifReadable([&] { name = datamanagement_.getPropertyByObj(object, "object_name")->getStringValue(); });
        return name + " - " + object->getType()->getName();
    }

    // A log entry is not worth waiting for a dead connection more than once.
    void ifReadable(const std::function<void()>& describe) {
        try {
            if (!givenUp_) describe();
        } catch (const givenUpExecuteExceptionC&) {
            givenUp_ = true;
        } catch (...) {
        }
    }

    datamanagementProxyC& datamanagement_;
    bool givenUp_ = false;
};

void logList(const char* action, const char* kind, const std::vector<std::string>& entries) {
    std::string list;
    const char* separator = "";
    for (const std::string& entry : entries) list += std::exchange(separator, ";") + entry;
    KORA_LOG(logError, messageOf(action, " the following ", entries.size(), " Teamcenter ", kind, ": {", list, "}."));
}

} // namespace

std::vector<std::string> datamanagementProxyC::deleteObjectsInternal(const modelObjectsC& objects,
                                                                     std::set<std::string>* gone) {
    const auto operation = enter("deleteObjectsInternal(objects)");
    describerC describe(*this);
    const auto deleteAll = [&](const modelObjectsC& doomed, const char* kind) {
        std::vector<std::string> descriptions;
        for (const modelObjectC& object : doomed) descriptions.push_back(describe(object));
        logList("Try to delete", kind, descriptions);
        const ServiceData data = service().deleteObjects(doomed);
        if (gone) gone->insert(data.getDeletedUids().begin(), data.getDeletedUids().end());
        logList("Successfully deleted", kind, data.getDeletedUids());
        checkPartialErrors(operation, data, logMode);
        return data.getDeletedUids();
    };

    modelObjectsC relations, others;
    for (const modelObjectC& object : objects)
        if (object) (isKindOf(*object, "ImanRelation") ? relations : others).push_back(object);
    deleteAll(relations, "relations");
    return deleteAll(others, "objects");
}

mzComVariantArrayC datamanagementProxyC::deleteObjects(const mzComVariantArrayC& objects) {
    const auto operation = enter("deleteObjects(objects)");
    modelObjectsC left;
    for (const scriptInputC& element : scriptInputC(objects, operation, "objects").list())
        if (modelObjectC object = element.proxy()->getModelObjectAutoPtr()) left.push_back(std::move(object));

    // An object that is refused while another refers to it may go in a later pass.
    mzComVariantArrayC deletedUids;
    while (!left.empty()) {
        const std::vector<std::string> uids = deleteObjectsInternal(left);
        appendVariantArray(deletedUids, scriptTextsOf(uids));
        const std::set<std::string_view> gone(uids.begin(), uids.end());
        if (std::erase_if(left, [&](const modelObjectC& object) { return gone.contains(object->getUid()); }) == 0)
            break;
    }
    return deletedUids;
}
