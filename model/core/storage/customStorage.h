// Nodes whose stored form differs from their form in memory. A custom storage is a class that is registered for such a
// node's tag; a pass before every write and one after every read run its hooks.
#pragma once

#include "model/core/view.h"

// On a plain view each hook is that of the class registered for the node's tag. `pass` and `root` together tell one
// pass from another; the answer is 1 when the hook had work to do.
class metaObjectCustomStorageC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    virtual int32_t readResolve(uint32_t pass, metaTreePtrT root);
    // A new detached node that is written in place of this one and its subtree, or none to have it copied.
    virtual metaTreePtrT writeReplace(uint32_t pass, metaTreePtrT root);
    virtual int32_t writePrepare(uint32_t pass, metaTreePtrT root);
    virtual int32_t writeFinish(uint32_t pass, metaTreePtrT root);
    virtual int32_t readPrepare(uint32_t pass, metaTreePtrT root);
    virtual int32_t readFinish(uint32_t pass, metaTreePtrT root);
};

// Tells the nodes that have a storage, for the length of one walk: it asks the registry once, not for every node.
class metaNodeCompareStorageC final : public metaNodeCompareInterfaceC {
public:
    metaNodeCompareStorageC();
    bool match(metaTreePtrT node) override;

private:
    std::vector<mzComStringC> tags_;
    mzComStringC seen_;
};

// Both passes cover the node's subtree and, unless `single`, those of its following siblings. Children come before
// their parent, except for `writeReplace`. Where there is no storage nothing happens. A storage node that a hook adds
// takes part from the next kind of hook on.

// `writePrepare` on the tree, `writeReplace` while it is copied, `writeFinish` on the copy. The copy is the caller's,
// to be written instead of the tree.
metaTreePtrT beforeWritePass(metaTreePtrT node, bool single);
// `readPrepare`, `readResolve`, `readFinish`.
void afterReadPass(metaTreePtrT node, bool single);
