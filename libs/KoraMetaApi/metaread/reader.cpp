/*
 * Runs a list of nodes by handing each node's first child to the command whose name equals the
 * node's key. execute wraps run in a trace, run walks the siblings, and exeNode finds and calls
 * the command, which gets the reader itself and can so run nested lists.
 */
#include "libs/KoraMetaApi/metaread/reader.h"

#include "libs/KoraCore/loader/values/trace.h"

namespace {

mzComStringC describe(const mzComStringC& key, metaTreePtrT node) {
    return "Name '" + key + "' at location " + mzComStringC::number(node.getLocation());
}

} // namespace

metaReaderC::~metaReaderC() {
    if (!ownsCommands_) return;
    for (metaReaderCommandC* command : commands_) delete command;
}

metaReaderCommandC* metaReaderC::getCommand(int32_t index) const {
    return index >= 0 && index < commands_.count() ? commands_[std::size_t(index)] : nullptr;
}

metaReaderCommandC* metaReaderC::findCommand(const mzComStringC& name) const {
    for (metaReaderCommandC* command : commands_)
        if (command && command->getName() == name) return command;
    return nullptr;
}

void metaReaderC::execute(metaTreePtrT root, void* data) {
    traced("execute(root,data)", [&] { run(root, data); });
}

void metaReaderC::run(metaTreePtrT node, void* data) {
    if (!node) throw metaApiErrorC("Run to empty Node");
    // The next sibling is fetched only after the command has returned, so a command that relinks
    // its own node changes what runs next.
    for (; node; node = node.nextSibling()) exeNode(node, data, false);
}

void metaReaderC::exeNode(metaTreePtrT node, void* data, bool forceClass) {
    traced("exeNode(node,data,forceClass)", [&] {
        if (!node) throw metaApiErrorC("Exe to a NULL node");
        // Comes before the key check, so locationChanged has already seen a node that is then
        // refused.
        updateLocation(node);
        if (!node.hasKey()) throw metaApiErrorC("non name token");

        const mzComStringC key = node.getKey();
        metaReaderCommandC* command = findCommand(key);
        if (!command && forceClass) throw metaApiErrorC("unknown commando:" + key);
        if (!command) return;

        KORA_LOG(logInfo, "ExeNode Start " + describe(key, node));
        command->execute(this, node.firstChild(), data);
        KORA_LOG(logInfo, "ExeNode End " + describe(key, node));
    });
}

void metaReaderC::updateLocation(metaTreePtrT node) {
    const int32_t location = node.getLocation();
    // The new location is stored before the hook runs. Nodes at locations 7, 7, 9 give two calls.
    if (std::exchange(location_, location) != location) locationChanged(location);
}
