// A walk over sibling nodes that survives changes of the tree: after one it goes on with the parent's first child that
// it has not handed out yet. A frozen one only follows next siblings, and keeps no record.
#pragma once

#include "model/core/node.h"

#include <unordered_set>

class metaObjEnumC {
public:
    metaObjEnumC() = default;
    explicit metaObjEnumC(metaTreePtrT first, bool frozen = false) : frozen_(frozen) { reset(first); }
    // A copy starts at the source's current node.
    metaObjEnumC(const metaObjEnumC& source, bool frozen) : metaObjEnumC(source.getCurrent(), frozen) {}
    metaObjEnumC(const metaObjEnumC& source) : metaObjEnumC(source, source.frozen_) {}
    metaObjEnumC& operator=(const metaObjEnumC& source);

    metaTreePtrT getCurrent() const;
    bool isValid() const { return getCurrent().isValid(); }
    bool hasNext() const { return getCurrent().nextSibling().isValid(); }
    bool currentHasKey(const mzComStringC& key) const;
    int32_t count() const { return int32_t(getCurrent().getFirstSibling().listLength()); }
    int32_t remaining() const { return int32_t(getCurrent().listLength()); }

    // False at the end, where the last node stays current: a loop tests this after its body.
    bool next();
    void rewind();
    void reset(metaTreePtrT node);

private:
    bool treeHasChanged() const;
    void refresh() const;
    void seek(metaTreePtrT node) const;

    metaTreePtrT parent_;
    bool frozen_ = false;
    // Reading moves on from a current node that has left the list.
    mutable metaTreePtrT current_;
    mutable uint32_t stamp_ = 0;
    mutable std::unordered_set<uint32_t> visitedSerials_;
};
