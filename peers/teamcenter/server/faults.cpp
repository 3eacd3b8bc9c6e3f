/*
 * Plays planned faults on requests. `add` turns the call number of a fault into a count of
 * requests, and `receive` counts each request, remembers it and picks the faults whose span covers
 * it. `playBefore` takes such a list and throws, adds errors or says that the request is not to be
 * carried out, while `playAfter` alters fields of a finished answer. `alteration` and `isFailure`
 * sort the kinds between the two.
 */
#include "peers/teamcenter/server/faults.h"

#include <algorithm>

namespace Teamcenter {
namespace {

constexpr std::size_t rememberedRequests = 100;

constexpr std::string_view failures[] = {"connection", "protocol",  "internal", "cancel", "lostSession", "credentials",
                                         "service",    "notLoaded", "runtime",  "fcc",    "foreign"};

// Searches lists and records to any depth, but not inside a field that it has altered, so `alter`
// may replace the whole value.
void forEachField(messageC& message, const std::string& name, const std::function<void(messageC&)>& alter) {
    if (auto* list = std::get_if<messageC::listS>(&message.value)) {
        for (messageC& element : *list) forEachField(element, name, alter);
    } else if (auto* record = std::get_if<messageC::recordS>(&message.value)) {
        for (messageC::fieldS& field : *record) {
            if (field.name == name)
                alter(field.value);
            else
                forEachField(field.value, name, alter);
        }
    }
}

void none(messageC& field, const messageC&) { field = {}; }

// An empty list or record stays as it is, since there is nothing to take from its end.
void fewer(messageC& field, const messageC&) {
    if (!field.list().empty()) std::get<messageC::listS>(field.value).pop_back();
    if (!field.record().empty()) std::get<messageC::recordS>(field.value).pop_back();
}

void more(messageC& field, const messageC&) {
    if (!field.list().empty()) field.append(field.list().back());
    if (field.record().empty()) return;
    // A copy, because adding a field may move the record's fields in memory. A last field "b" is
    // followed by "b+" with the same value.
    const messageC::fieldS last = field.record().back();
    field.field(last.name + '+') = last.value;
}

void answer(messageC& field, const messageC& fault) { field = fault["value"]; }

void foreignId(messageC& field, const messageC& fault) {
    const std::string id = textOr(fault["text"], "foreign");
    // Comes before the renaming below, after which a clientId directly in this record could no
    // longer be found by its name.
    forEachField(field, "clientId", [&](messageC& clientId) { clientId = id; });
    if (auto* map = std::get_if<messageC::recordS>(&field.value)) {
        // With several entries, all end up under the same name.
        for (messageC::fieldS& entry : *map) entry.name = id;
    }
}

using alterFunction = void(messageC& field, const messageC& fault);

alterFunction* alteration(std::string_view kind) {
    static constexpr std::pair<std::string_view, alterFunction*> alterations[] = {
        {"none", none}, {"fewer", fewer}, {"more", more}, {"answer", answer}, {"foreignId", foreignId}};
    for (const auto& [name, alter] : alterations) {
        if (name == kind) return alter;
    }
    return nullptr;
}

bool isFailure(std::string_view kind) { return std::count(std::begin(failures), std::end(failures), kind) != 0; }

} // namespace

void faultsC::add(const messageC& fault) {
    const std::string& kind = fault["kind"].text();
    // An unknown kind is refused here; once accepted, it could strike without showing why nothing
    // was played.
    if (!isFailure(kind) && !alteration(kind) && kind != "partial" && kind != "file")
        throw refusalS{refusalE::badValue, "There is no kind of fault '" + kind + "'."};
    // The bounds keep the sum below from overflowing, and a call of 0 or less means the next one.
    const int64_t call = std::clamp<int64_t>(fault["call"].integer(1), 1, INT32_MAX);
    // Calls are counted from now: after three requests of the operation, call 2 strikes its fifth.
    faults_.push_back({fault, count(fault["operation"].text()) + call, fault["times"].integer(1)});
}

messageC::listS faultsC::receive(const std::string& operation, const messageC& arguments) {
    // One copy serves both `requests_` and `seen_`, so the latest request of an operation stays
    // known after the queue has dropped it.
    const auto request = std::make_shared<messageC>(arguments);
    request->field("operation") = operation;
    if (requests_.size() == rememberedRequests) requests_.pop_front();
    requests_.push_back(request);
    seenS& seen = seen_[operation];
    seen.latest = request;
    ++seen.count;

    messageC::listS striking;
    for (const auto& [description, first, times] : faults_) {
        // The span begins at `first` and lasts for `times` requests: 5 and 2 strike the fifth and
        // the sixth. With 0 it has no end.
        if (description["operation"].text() == operation && seen.count >= first &&
            (times == 0 || seen.count - first < times))
            striking.push_back(description);
    }
    return striking;
}

int64_t faultsC::count(const std::string& operation) const {
    int64_t sum = 0;
    for (const auto& [name, seen] : seen_) sum += operation.empty() || name == operation ? seen.count : 0;
    return sum;
}

// Oldest first, and only from the requests still in the queue, which all operations share. `count`
// can therefore be higher than the number found.
messageC::listS faultsC::requests(const std::string& operation) const {
    messageC::listS found;
    for (const auto& request : requests_) {
        if (operation.empty() || (*request)["operation"].text() == operation) found.push_back(*request);
    }
    return found;
}

messageC faultsC::latestRequest(const std::string& operation) const {
    const auto seen = seen_.find(operation);
    return seen != seen_.end() ? *seen->second.latest : messageC();
}

bool playBefore(const messageC::listS& faults, callC& call, messageC& output) {
    bool carriedOut = true;
    for (const messageC& fault : faults) {
        const std::string& kind = fault["kind"].text();
        const std::string text = textOr(fault["text"], "The server plays the fault '" + kind + "'.");
        const int64_t code = fault["code"].integer(1);
        // The session loses its member before the throw, so it stays without one for later
        // requests.
        if (kind == "lostSession" && call.session) call.session->member.clear();
        if (isFailure(kind)) throw failureS{kind, text};
        if (kind == "partial") call.addError(fault["uid"].text(), code, fault["level"].integer(3), text);
        if (kind == "file") {
            for (const messageC::fieldS& file : call.in["files"].record()) output.field(file.name) = code;
        }
        // An alteration needs an answer to work on, so it does not stop the request. A partial or
        // file fault does, unless its description says otherwise, and one such fault is enough.
        if (!alteration(kind) && !fault["carriedOut"].flag()) carriedOut = false;
    }
    return carriedOut;
}

void playAfter(const messageC::listS& faults, messageC& answer) {
    for (const messageC& fault : faults) {
        alterFunction* alter = alteration(fault["kind"].text());
        if (!alter) continue;
        const std::string& operation = fault["operation"].text();
        // Where no field is named, these two operations are altered in "plain" and the others in
        // "output".
        const char* usual = operation == "load" || operation == "getProperties" ? "plain" : "output";
        forEachField(answer, textOr(fault["field"], usual), [&](messageC& field) { alter(field, fault); });
    }
}

} // namespace Teamcenter
