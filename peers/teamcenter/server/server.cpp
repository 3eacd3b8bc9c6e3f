#include "peers/teamcenter/server/server.h"

#include "libs/platform/export.h"
#include "libs/platform/platform.h"

#include <mutex>

namespace Teamcenter {
namespace {

using needsE = operationS::needsE;

constinit platform::lockC serverLock;
// Never destroyed: a session may be closed while the process ends.
constinit serverS* theServer = nullptr;

const struct volumeRemoverS {
    ~volumeRemoverS() {
        if (theServer) theServer->site.database.volume.clear();
    }
} volumeRemover;

messageC serveOperation(serverS& server, const messageC& request) {
    const operationS& operation = operationNamed(request["operation"].text());
    const messageC::listS faults = server.faults.receive(request["operation"].text(), request["arguments"]);
    const messageC& connection = request["connection"];
    if (operation.needs != needsE::nothing && !server.site.settings.encodingByHost.contains(connection["host"].text()))
        throw failureS{"connection", "No server answers at " + connection["host"].text() + "."};

    callC call(server.site, request["arguments"]);
    if (const auto known = server.site.sessions.find(connection["session"].integer());
        known != server.site.sessions.end()) {
        call.session = &known->second;
        call.session->connection = connection;
    }
    messageC output;
    if (playBefore(faults, call, output)) {
        if (operation.needs == needsE::session && (!call.session || call.session->member.empty()))
            throw failureS{"lostSession", "The session is not logged in."};
        call.attempt([&] { output = operation.run(call); });
    }

    messageC answer;
    answer.field("output") = std::move(output);
    answer.field("serviceData") = call.serviceData();
    playAfter(faults, answer);
    messageC objects = call.describeObjects(answer);
    answer.field("objects") = std::move(objects);
    if (call.session && call.session->id != connection["session"].integer()) {
        call.session->connection = connection;
        answer.field("session") = call.session->id;
    }
    return answer;
}

messageC serve(const messageC& request) {
    const std::lock_guard guard(serverLock);
    if (!theServer) {
        theServer = new serverS;
        addSampleData(*theServer);
    }
    if (request["command"].isNothing()) return serveOperation(*theServer, request);
    return {{"output", runCommand(*theServer, request["command"].text(), request["argument"])}};
}

} // namespace

const operationS& operationNamed(const std::string& name) {
    for (const auto& operations :
         {propertyOperations, queryOperations, structureOperations, partOperations, fileOperations, creationOperations,
          relationOperations, workflowOperations, sessionOperations}) {
        for (const operationS& operation : operations) {
            if (operation.name == name) return operation;
        }
    }
    throw refusalS{refusalE::badValue, "There is no operation '" + name + "'."};
}

KORA_EXPORT void serveTeamcenter(const messageC& request, messageC& answer) noexcept {
    try {
        answer = serve(request);
    } catch (const failureS& failure) {
        answer = {{"failure", failure.kind}, {"text", failure.text}};
    } catch (const refusalS& refusal) {
        answer = {{"failure", "runtime"}, {"text", refusal.text}};
    } catch (const std::exception& exception) {
        answer = {{"failure", "runtime"}, {"text", exception.what()}};
    }
}

} // namespace Teamcenter
