/*
 * Runs the hooks of storage nodes around writing and reading a tree. Each pass lets storageNodesC
 * collect these nodes, then calls one kind of hook on all of them before the next kind. The hooks
 * go through a plain view, from which dispatch reaches the class registered for the tag. A write
 * pass also builds a copy, in which storages may put other nodes in their place.
 */
#include "model/core/storage/customStorage.h"

#include "model/core/registry.h"

#include <algorithm>
#include <unordered_set>

namespace {

using storageC = metaObjectCustomStorageC;

// Incremented before use, so the first pass is 1 and differs from the 0 with which the
// translations in reference.cpp start. Being atomic, they give passes on different threads
// different numbers.
constinit std::atomic<uint32_t> writePasses{0};
constinit std::atomic<uint32_t> readPasses{0};

template<class Result>
Result dispatch(storageC& view, Result (storageC::*hook)(uint32_t, metaTreePtrT), uint32_t pass, metaTreePtrT root) {
    // Without a registered class the answer is 0 or no node. copyTree relies on this, as it calls
    // writeReplace on ordinary ancestors too.
    if (const metaObjectInterfaceBindingT<storageC> storage{view}) return (storage.operator->()->*hook)(pass, root);
    return {};
}

// The storage nodes of a tree, children before their parent. They are few and finding them is what a pass costs, so
// they are looked for again only when a round of hooks has changed something.
class storageNodesC {
public:
    storageNodesC(metaTreePtrT root, bool single) : root_(root), single_(single) { find(); }

    bool isEmpty() const { return nodes_.empty(); }

    void visit(int32_t (storageC::*hook)(uint32_t, metaTreePtrT), uint32_t pass) {
        // The list is fetched once per round, so a storage added by a hook waits for the next
        // round.
        for (const metaTreePtrT node : current()) (storageC(node).*hook)(pass, root_);
    }

    // Goes node by node only on the ways to the storages; what lies beside them is copied in one piece.
    metaNodeChainC copyTree(uint32_t pass) {
        std::unordered_set<metaNodeRef> ways;
        // Each climb ends at the first ancestor already noted, so a path shared by several
        // storages is walked once.
        for (metaTreePtrT node : current())
            while (node && ways.insert(node.reference()).second) node = node.getParent();

        // The copies made so far on each level from the top to the current node.
        std::vector<metaNodeChainC> levels(1);
        const auto enter = [&](metaTreePtrT node, std::size_t) {
            // For a parent P with a plain child A and a storage S, P is copied alone, A with all
            // below it, and S is replaced or, if its hook gives no node, copied alone and
            // descended into.
            const metaTreePtrT whole =
                ways.contains(node.reference()) ? storageC(node).writeReplace(pass, root_) : node.copyNode();
            levels.back().add(whole ? whole : node.copyNodeShallow());
            // Opened even for a node that is skipped, because walkTree calls `leave` for it too
            // and that takes one level off.
            levels.emplace_back();
            return whole ? walkE::skip : walkE::descend;
        };
        const auto leave = [&](metaTreePtrT) {
            // Taken off first, so that the back is the parent's level again. Its last node is the
            // copy of the one being left, which receives the children.
            metaNodeChainC children = std::move(levels.back());
            levels.pop_back();
            children.appendTo(levels.back().last());
        };
        walkTree(root_, single_, enter, leave);
        return std::move(levels.front());
    }

private:
    const std::vector<metaTreePtrT>& current() {
        if (stamp_ != metaTreeChangeCounter()) find();
        return nodes_;
    }

    void find() {
        stamp_ = metaTreeChangeCounter();
        nodes_.clear();
        metaNodeCompareStorageC isStorage;
        const auto enter = [](metaTreePtrT, std::size_t) { return walkE::descend; };
        // Matching on leaving a node, not on entering, is what puts children before their parent.
        const auto leave = [&](metaTreePtrT node) {
            if (isStorage.match(node)) nodes_.push_back(node);
        };
        walkTree(root_, single_, enter, leave);
    }

    metaTreePtrT root_;
    bool single_;
    uint32_t stamp_ = 0;
    std::vector<metaTreePtrT> nodes_;
};

} // namespace

int32_t storageC::readResolve(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::readResolve, pass, root);
}

metaTreePtrT storageC::writeReplace(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::writeReplace, pass, root);
}

int32_t storageC::writePrepare(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::writePrepare, pass, root);
}

int32_t storageC::writeFinish(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::writeFinish, pass, root);
}

int32_t storageC::readPrepare(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::readPrepare, pass, root);
}

int32_t storageC::readFinish(uint32_t pass, metaTreePtrT root) {
    return dispatch(*this, &storageC::readFinish, pass, root);
}

// The tags are copied here, so a class registered later is unknown to this object.
metaNodeCompareStorageC::metaNodeCompareStorageC() : tags_(getInterfaceKeys(interfaceIndex<storageC>())) {}

bool metaNodeCompareStorageC::match(metaTreePtrT node) {
    if (!node.hasKey()) return false;
    node.readKey(seen_);
    return std::find(tags_.begin(), tags_.end(), seen_) != tags_.end();
}

metaTreePtrT beforeWritePass(metaTreePtrT node, bool single) {
    storageNodesC storages(node, single);
    // No node means that there is nothing to replace and the tree can be written as it is.
    if (storages.isEmpty()) return {};
    const uint32_t pass = ++writePasses;
    // Must be complete before copying starts: references hand in their targets here, and the first
    // writeReplace that needs a position numbers them all in one walk.
    storages.visit(&storageC::writePrepare, pass);
    metaNodeChainC copy = storages.copyTree(pass);
    // Searches the copy afresh, since the hooks must act on its nodes and not on those of the
    // original. Their root is the copy's first node, while the pass number stays.
    storageNodesC(copy.first(), single).visit(&storageC::writeFinish, pass);
    return copy.release();
}

void afterReadPass(metaTreePtrT node, bool single) {
    storageNodesC storages(node, single);
    if (storages.isEmpty()) return;
    const uint32_t pass = ++readPasses;
    // One round per hook, as the first readResolve of a reference translates the positions that
    // all have requested in readPrepare.
    for (const auto hook : {&storageC::readPrepare, &storageC::readResolve, &storageC::readFinish})
        storages.visit(hook, pass);
}
