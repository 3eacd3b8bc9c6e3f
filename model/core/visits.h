// For a call that follows references: what it has come to already, so that it changes a shared document once and ends
// on a cycle.
#pragma once

#include "model/core/node.h"

#include <unordered_set>

class metaVisitsC {
public:
    // True only the first time for a node.
    bool enter(metaTreePtrT node) { return entered_.insert(node).second; }
    // For a call that only guards against cycles, and comes to a shared node once on every way to it.
    void leave(metaTreePtrT node) { entered_.erase(node); }

private:
    std::unordered_set<metaTreePtrT> entered_;
};
