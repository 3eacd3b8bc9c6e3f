/*
 * Issues tickets for files, copies their bytes into the volume and out of it, and ties them to
 * datasets. A write ticket is entered as false by `issueTickets`, becomes true when `uploadFiles`
 * has copied the bytes, and is used up by `commitDatasetFiles`, where it becomes the content name
 * of a new ImanFile. A read ticket is not recorded: it is a prefix and the file's UID, which
 * `downloadFilesToLocation` takes apart again. Named references are two lists that belong together
 * by position, ref_names and ref_list.
 */
#include "peers/teamcenter/server/files.h"

#include "peers/KoraCore/systemPath.h"
#include "peers/teamcenter/client/fccProxy.h"

#include <algorithm>
#include <cstdlib>

namespace Teamcenter {
namespace {

using Soa::Client::FccProxy;

constexpr std::string_view readPrefix = "read_";

messageC getFileReadTickets(callC& call) {
    messageC::recordS tickets;
    call.each(call.in["files"], [&](const messageC& uid) {
        // The ticket is made before the entry is added, so a refused file leaves no entry. The
        // result goes into the record under the UID, which is why the function itself gives an
        // empty message.
        tickets.push_back({uid.text(), readTicket(call.database.get(uid, "ImanFile"))});
        return messageC();
    });
    return tickets;
}

// Each result has the fields that `commitDatasetFiles` reads from its inputs, so it can be sent
// back once the files are uploaded.
messageC getDatasetWriteTickets(callC& call) {
    return call.each(call.in["inputs"], [&](const messageC& input) {
        return issueTickets(call, call.database.get(input["dataset"], "Dataset"), input["createNewVersion"].flag(),
                            input["files"]);
    });
}

// Gives the file whose place the new one took, if any.
objectS* attachFile(callC& call, objectS& dataset, const messageC& input, const objectS& file) {
    databaseC& database = call.database;
    // A file is the same one only if both the reference name and the original file name agree.
    for (const auto& [name, old] : namedReferences(database, dataset)) {
        if (name != input["namedReferenceName"].text() ||
            database.text(*old, "original_file_name") != input["fileName"].text())
            continue;
        if (!input["allowReplace"].flag())
            throw refusalS{refusalE::duplicate, "The dataset already has the file " + input["fileName"].text() + ".",
                           dataset.uid};
        // Works on the stored list, not on the references found, so the new file takes the old
        // one's position and ref_names still fits.
        textsS uids = database.values(dataset, "ref_list");
        std::replace(uids.begin(), uids.end(), old->uid, file.uid);
        database.set(dataset, "ref_list", listOf(uids));
        return old;
    }
    addNamedReference(database, dataset, input["namedReferenceName"].text(), file);
    return nullptr;
}

messageC commitDatasetFiles(callC& call) {
    databaseC& database = call.database;
    return call.each(call.in["inputs"], [&](const messageC& input) {
        objectS& dataset = database.get(input["dataset"], "Dataset");
        std::map<std::string, objectS*> filesByTicket;
        objectSetS replaced;
        for (const messageC& entry : input["tickets"].list()) {
            const messageC& given = entry["file"];
            const auto ticket = call.site.writeTickets.find(entry["ticket"].text());
            // Refuses a ticket that is unknown, whose upload has not succeeded, or that this input
            // has used already.
            if (ticket == call.site.writeTickets.end() || !ticket->second || filesByTicket.contains(ticket->first))
                throw refusalS{refusalE::badValue, "The file " + given["fileName"].text() + " was not uploaded.",
                               dataset.uid};
            objectS& file =
                call.create("ImanFile", {}, {{"original_file_name", given["fileName"]}, {"is_text", given["isText"]}});
            filesByTicket[ticket->first] = &file;
            if (objectS* old = attachFile(call, dataset, given, file)) replaced.insert(old);
        }
        // Without a number the text is empty and counts as 0, so the first new version is 1.
        const int64_t version = std::strtoll(database.text(dataset, "revision_number").c_str(), nullptr, 10);
        if (input["createNewVersion"].flag()) database.set(dataset, "revision_number", version + 1);
        call.touch(dataset);

        // Left until the changes above have gone through, because an undo covers neither the
        // tickets nor `content`. Had the content been set earlier, undoing the creation would also
        // remove the uploaded bytes, and the ticket could not be used again.
        for (const auto& [ticket, file] : filesByTicket) {
            file->content = ticket;
            call.site.writeTickets.erase(ticket);
        }
        // Comes last, as a removal cannot be taken back. A file made and replaced within the same
        // input is in both collections, so it needs its content by now for its bytes to go with
        // it.
        for (objectS* old : replaced) {
            // Another dataset may still refer to the old file, which then stays.
            if (old->referrersBy("ref_list").empty()) database.remove(*old);
        }
        return messageC();
    });
}

// The answer names only the tickets that failed, with their codes; an empty record means that all
// went well.
messageC transferEach(callC& call,
                      const std::function<int(const std::string& ticket, const std::string& local)>& transfer) {
    messageC::recordS failures;
    for (const auto& [ticket, local] : call.in["files"].record()) {
        if (const int code = transfer(ticket, local.text())) failures.push_back({ticket, code});
    }
    return failures;
}

messageC uploadFiles(callC& call) {
    return transferEach(call, [&](const std::string& ticket, const std::string& path) -> int {
        const auto issued = call.site.writeTickets.find(ticket);
        if (issued == call.site.writeTickets.end()) return FccProxy::UnknownTicket;
        const int code = copyFile(systemPath(platform::fromUtf8(path)), call.database.volume.pathOf(ticket));
        // Set on failure too, so a second upload that fails makes the ticket unfit for a commit
        // again.
        issued->second = code == 0;
        return code;
    });
}

messageC downloadFilesToLocation(callC& call) {
    const std::string folder = textOr(call.in["folder"], ".");
    return transferEach(call, [&](const std::string& ticket, const std::string& name) -> int {
        const objectS* file =
            ticket.starts_with(readPrefix) ? call.database.find(ticket.substr(readPrefix.size())) : nullptr;
        // The file is looked up anew at each download, so a ticket no longer works once its file
        // is removed or made inaccessible.
        if (!file || !file->isA("ImanFile") || file->inaccessible) return FccProxy::UnknownTicket;
        return copyFile(call.database.volume.pathOf(file->content),
                        systemPath(platform::fromUtf8(folder + '/' + name)));
    });
}

constexpr operationS operations[] = {
    {"getFileReadTickets", getFileReadTickets},
    {"getDatasetWriteTickets", getDatasetWriteTickets},
    {"commitDatasetFiles", commitDatasetFiles},
    {"uploadFiles", uploadFiles, operationS::needsE::nothing},
    {"downloadFilesToLocation", downloadFilesToLocation, operationS::needsE::nothing},
};

} // namespace

constinit const std::span<const operationS> fileOperations = operations;

std::vector<namedReferenceS> namedReferences(databaseC& database, const objectS& dataset) {
    const textsS uids = database.values(dataset, "ref_list"), names = database.values(dataset, "ref_names");
    std::vector<namedReferenceS> references;
    // A UID that leads nowhere is skipped together with its name, and one beyond the end of the
    // names gets an empty name.
    for (std::size_t i = 0; i < uids.size(); ++i) {
        if (objectS* object = database.find(uids[i])) references.push_back({i < names.size() ? names[i] : "", object});
    }
    return references;
}

void addNamedReference(databaseC& database, objectS& dataset, const std::string& name, const objectS& object) {
    textsS names, uids;
    // Builds both lists anew from the references that still lead somewhere, which keeps them
    // equally long. Names a, b with UIDs x and a missing one, plus c for y, become a, c and x, y.
    for (const namedReferenceS& reference : namedReferences(database, dataset)) {
        if (reference.name == name && reference.object == &object) return;
        names.push_back(reference.name);
        uids.push_back(reference.object->uid);
    }
    names.push_back(name);
    uids.push_back(object.uid);
    database.setAll(dataset, {{"ref_names", listOf(names)}, {"ref_list", listOf(uids)}});
}

std::string readTicket(const objectS& file) { return std::string(readPrefix) + file.uid; }

messageC issueTickets(callC& call, const objectS& dataset, bool createNewVersion, const messageC& files) {
    messageC commit{{"dataset", dataset.uid}, {"createNewVersion", createNewVersion}};
    for (const messageC& file : files.list()) {
        const std::string ticket = call.database.volume.newName();
        // The ticket is also the name under which the volume will hold the bytes; false means that
        // they are not there yet.
        call.site.writeTickets[ticket] = false;
        commit.field("tickets").append({{"file", file}, {"ticket", ticket}});
    }
    return commit;
}

} // namespace Teamcenter
