// Linking, copying, comparing and deleting trees, all under the `nodeLockC`. Nothing recurses: depth is limited by
// memory alone.
#pragma once

#include "peers/KoraMetaApi/node.h"

enum class placeE { before, after, firstChild, lastChild };
enum class extentE { node, list };

// Moves the node or its list to a place at `anchor`. False when the anchor is, or lies below, one of those moved.
bool link(nodeC node, extentE extent, placeE place, nodeC anchor);
void unlink(nodeC node);
void deleteTree(nodeC node);
void deleteList(nodeC head);

nodeC copyShallow(nodeC node);
nodeC copyDeep(nodeC node, extentE extent);
// Key and value are equal, and every child of the pattern has such a match among the node's children.
bool matches(nodeC node, nodeC pattern);

// Makes a detached list node by node in pre-order, and deletes it unless it is taken.
class listBuilderC {
public:
    listBuilderC() = default;
    listBuilderC(const listBuilderC&) = delete;
    ~listBuilderC() { deleteList(head_); }

    nodeC add() {
        const nodeC node = nodeC::make();
        node->parent = parent_.index();
        node->previous = last_.index();
        if (last_)
            last_->next = node.index();
        else if (parent_)
            parent_->firstChild = node.index();
        else
            head_ = node;
        if (parent_) parent_->lastChild = node.index();
        return last_ = node;
    }
    void addCopy(nodeC source) {
        add().copyOwnData(source);
        last_->location = source->location;
    }
    // The next nodes are the children of the last one.
    void descend() { parent_ = std::exchange(last_, nodeC()); }
    void ascend() { last_ = std::exchange(parent_, parent_.parent()); }
    bool isAtTop() const { return !parent_; }
    nodeC take() { return std::exchange(head_, nodeC()); }

private:
    nodeC head_, parent_, last_;
};

// Calls `visit(node)` in pre-order, `descend()` before a node's children and `ascend()` after them.
void walk(nodeC start, extentE extent, auto visit, auto descend, auto ascend) {
    std::size_t depth = 0;
    for (nodeC node = start; node;) {
        visit(node);
        if (node->firstChild) {
            descend();
            ++depth;
            node = node.firstChild();
            continue;
        }
        for (; depth > 0 && !node->next; --depth) {
            ascend();
            node = node.parent();
        }
        if (depth == 0 && extent == extentE::node) return;
        node = node.next();
    }
}
