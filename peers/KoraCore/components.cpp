#include "peers/KoraCore/components.h"

#include "libs/KoraCore/loader/calls/exception.h"
#include "peers/KoraCore/permanent.h"

#include <map>
#include <vector>

namespace {

using sourceIndex = std::map<mzIIDS, objectSource, iidLessS>;

// Written only while the module is being loaded, so it is read without a lock.
struct handedInS {
    sourceIndex classes;
    sourceIndex runningObjects;
    objectSource appFramework = nullptr;
    std::vector<void (*)()> resetHandlers;
};

handedInS& handedIn() { return permanent<handedInS>(); }

mzComPtrC objectOf(const sourceIndex& index, const mzIIDS& name) {
    const auto found = index.find(name);
    return found != index.end() ? found->second() : nullptr;
}

} // namespace

mzResult componentC::invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                                  mzComVariantC& result, mzComPtrT<mzIException>& error) {
    if (const mzResult fault = playedFault("call", name)) {
        error = makeException(name, "played fault");
        result.clear();
        return fault;
    }
    const mzResult status = proxyObjectC::invokeByName(name, flags, args, result, error);
    if (status == mzOk && playedFault("result", name))
        result = result.isObject() ? mzComVariantC(1) : mzComVariantC(new componentC);
    return status;
}

bool addEngineClass(const mzIIDS& classId, objectSource source) {
    return handedIn().classes.emplace(classId, source).second;
}

bool addRunningObject(const char* name, objectSource source) {
    return handedIn().runningObjects.emplace(iidFromName(name), source).second;
}

bool addAppFramework(objectSource source) { return !std::exchange(handedIn().appFramework, source); }

bool addResetHandler(void (*handler)()) {
    handedIn().resetHandlers.push_back(handler);
    return true;
}

mzComPtrC createEngineClass(const mzIIDS& classId) { return objectOf(handedIn().classes, classId); }
mzComPtrC engineRunningObject(const mzIIDS& name) { return objectOf(handedIn().runningObjects, name); }
mzComPtrC engineAppFramework() { return handedIn().appFramework ? handedIn().appFramework() : nullptr; }

void resetComponents() {
    for (const auto handler : handedIn().resetHandlers) handler();
}
