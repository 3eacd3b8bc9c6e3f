// For a call that goes from a document to those that it holds or refers to: the walk, and what it has come to already,
// so that it changes a shared document once and ends on a cycle.
#pragma once

#include "model/core/node.h"

#include <algorithm>
#include <unordered_set>
#include <vector>

// Depth first, and without recursion, because a file may nest to any depth. `visit(node, next)` appends the nodes that
// this one leads to, and answers true to end the walk. The result is the node at which it did.
metaTreePtrT walkLinks(metaTreePtrT start, auto&& visit) {
    for (std::vector<metaTreePtrT> waiting{start}; !waiting.empty();) {
        const metaTreePtrT node = waiting.back();
        waiting.pop_back();
        const std::ptrdiff_t before = std::ssize(waiting);
        if (visit(node, waiting)) return node;
        std::reverse(waiting.begin() + before, waiting.end());
    }
    return {};
}

class metaVisitsC {
public:
    // True only the first time for a node.
    bool enter(metaTreePtrT node) { return entered_.insert(node).second; }
    // For a call that only guards against cycles, and comes to a shared node once on every way to it.
    void leave(metaTreePtrT node) { entered_.erase(node); }

private:
    std::unordered_set<metaTreePtrT> entered_;
};
