#include "model/core/search.h"

#include "libs/KoraCadSystem/singleton.h"
#include "libs/KoraCadSystem/threadLocal.h"

namespace {

// Making a text and dropping it again would cost more than the search that it serves.
struct keyBuffersS : singletonT<keyBuffersS, 0>, mzThreadLocalStorageMgrT<mzComStringC> {
    static constexpr const char* typeName = "struct keyBuffersS";
};

mzComStringC& keyBuffer() { return keyBuffersS::instance()->value(); }

// A node without a key reads as one with the empty key, which only a match has to be told from.
bool carriesKey(metaTreePtrT node, const mzComStringC& key, mzComStringC& seen) {
    node.readKey(seen);
    return seen == key && node.hasKey();
}

metaTreePtrT findFrom(metaTreePtrT start, bool single, metaNodeCompareInterfaceC& predicate, uint32_t depth) {
    return walkTree(start, single, [&](metaTreePtrT node, std::size_t level) {
        if (predicate.match(node)) return walkE::stop;
        return level < depth ? walkE::descend : walkE::skip;
    });
}

} // namespace

metaChildSnapshotC::metaChildSnapshotC(metaTreePtrT parent) : parent_(parent) {
    for (metaTreePtrT child = parent.firstChild(); child; child = child.nextSibling(), ++count_) {
        if (count_ < first_.size())
            first_[count_] = child;
        else
            others_.push_back(child);
    }
}

metaTreePtrT metaChildSnapshotC::next() {
    while (position_ < count_) {
        const std::size_t at = position_++;
        const metaTreePtrT child = at < first_.size() ? first_[at] : others_[at - first_.size()];
        if (child.getParent() == parent_) return child;
    }
    return {};
}

bool carriesKey(metaTreePtrT node, const mzComStringC& key) { return carriesKey(node, key, keyBuffer()); }

bool metaNodeCompareKeyNrC::match(metaTreePtrT node) {
    if (!metaNodeCompareKeyC::match(node)) return false;
    if (counter_ == 0) return true;
    --counter_;
    return false;
}

metaTreePtrT findNode(metaTreePtrT start, metaNodeCompareInterfaceC& predicate, uint32_t depth) {
    return findFrom(start, false, predicate, depth);
}

int32_t countNodes(metaTreePtrT start, metaNodeCompareInterfaceC& predicate, uint32_t depth) {
    int32_t count = 0;
    walkTree(start, false, [&](metaTreePtrT node, std::size_t level) {
        count += predicate.match(node);
        return level < depth ? walkE::descend : walkE::skip;
    });
    return count;
}

metaTreePtrT findNextNode(metaTreePtrT node, metaNodeCompareInterfaceC& predicate, uint32_t depth) {
    return findNode(node.nextSibling(), predicate, depth);
}

metaTreePtrT findPreviousNode(metaTreePtrT node, metaNodeCompareInterfaceC& predicate, uint32_t depth) {
    while ((node = node.previousSibling())) {
        if (const metaTreePtrT found = findFrom(node, true, predicate, depth)) return found;
    }
    return {};
}

metaTreePtrT findNodeByKey(metaTreePtrT start, const mzComStringC& key, uint32_t depth) {
    if (depth > 0) {
        metaNodeCompareKeyC predicate(key);
        return findNode(start, predicate, depth);
    }
    // Every read of a field comes this way, which spares the predicate's copy of the key.
    mzComStringC& seen = keyBuffer();
    while (start && !carriesKey(start, key, seen)) start = start.nextSibling();
    return start;
}

metaTreePtrT findNextNodeByKey(metaTreePtrT node, const mzComStringC& key, uint32_t depth) {
    return findNodeByKey(node.nextSibling(), key, depth);
}

metaTreePtrT findPreviousNodeByKey(metaTreePtrT node, const mzComStringC& key, uint32_t depth) {
    metaNodeCompareKeyC predicate(key);
    return findPreviousNode(node, predicate, depth);
}
