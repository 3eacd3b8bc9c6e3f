// Runs a list of nodes as a program: a node's key names a command, and its children are that command's operands.
// The commands come from the modules that use the reader.
#pragma once

#include "model/core/blockArray.h"
#include "model/core/node.h"

#include <stdexcept>

class metaReaderC;

class metaApiErrorC : public std::runtime_error {
public:
    explicit metaApiErrorC(const mzComStringC& text) : std::runtime_error(text.toStdStringC()) {}
};

class metaReaderCommandC {
public:
    explicit metaReaderCommandC(const mzComStringC& name) : name_(name) {}
    virtual ~metaReaderCommandC() = default;

    // The operands may be run through the reader in turn; `data` is what its caller gave the reader.
    virtual void execute(metaReaderC* reader, metaTreePtrT firstChild, void* data) = 0;
    const mzComStringC& getName() const { return name_; }

private:
    mzComStringC name_;
};

// Serves one thread at a time. Its own failures are metaApiErrorC; what a command throws passes through.
class metaReaderC {
public:
    explicit metaReaderC(bool ownsCommands = true) : ownsCommands_(ownsCommands) {}
    metaReaderC(const metaReaderC&) = delete;
    metaReaderC& operator=(const metaReaderC&) = delete;
    virtual ~metaReaderC();

    void addCommand(metaReaderCommandC* command) { commands_.pushBack(command); }
    std::size_t getCommandCount() const { return commands_.size(); }
    // These two give null when there is none. Of two commands of one name the first counts.
    metaReaderCommandC* getCommand(int32_t index) const;
    metaReaderCommandC* findCommand(const mzComStringC& name) const;

    virtual void execute(metaTreePtrT root, void* data);
    // The node and its following siblings; a key that names no command is passed over.
    void run(metaTreePtrT node, void* data);
    // With `forceClass`, a key that names no command is an error.
    virtual void exeNode(metaTreePtrT node, void* data, bool forceClass);

    void updateLocation(metaTreePtrT node);
    virtual void locationChanged(int32_t /*location*/) {}

private:
    metaBlockArrayT<metaReaderCommandC*> commands_;
    int32_t location_ = 0;
    bool ownsCommands_;
};
