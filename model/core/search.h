// Walking and searching lists of nodes with what lies below them: depth first, and without recursion, because a tree
// from a file may be of any depth.
#pragma once

#include "model/core/node.h"

#include <array>
#include <vector>

enum class walkE { descend, skip, stop };

// Walks the start node and, unless `single`, its following siblings. `enter(node, depth)` is called before a node's
// children and says how to go on, `leave(node)` after them. The result is the node at which the walk was stopped.
metaTreePtrT walkTree(metaTreePtrT start, bool single, auto&& enter, auto&& leave) {
    std::vector<metaTreePtrT> ancestors;
    for (metaTreePtrT node = start; node;) {
        const walkE step = enter(node, ancestors.size());
        if (step == walkE::stop) return node;
        metaTreePtrT next = step == walkE::descend ? node.firstChild() : metaTreePtrT();
        if (next) ancestors.push_back(node);
        while (!next) {
            leave(node);
            if (ancestors.empty() && single) return {};
            next = node.nextSibling();
            if (next || ancestors.empty()) break;
            node = ancestors.back();
            ancestors.pop_back();
        }
        node = next;
    }
    return {};
}

metaTreePtrT walkTree(metaTreePtrT start, bool single, auto&& enter) {
    return walkTree(start, single, enter, [](metaTreePtrT) {});
}

// The children that a node has now, for a loop that may change them.
class metaChildSnapshotC {
public:
    explicit metaChildSnapshotC(metaTreePtrT parent);
    // The next of them that is still its child; at the end no node.
    metaTreePtrT next();

private:
    metaTreePtrT parent_;
    std::array<metaTreePtrT, 16> first_;
    std::vector<metaTreePtrT> others_;
    std::size_t count_ = 0;
    std::size_t position_ = 0;
};

bool carriesKey(metaTreePtrT node, const mzComStringC& key);

class metaNodeCompareInterfaceC {
public:
    virtual ~metaNodeCompareInterfaceC() = default;
    virtual bool match(metaTreePtrT node) = 0;
};

class metaNodeCompareKeyC : public metaNodeCompareInterfaceC {
public:
    explicit metaNodeCompareKeyC(const mzComStringC& key) : key_(key) {}
    bool match(metaTreePtrT node) override { return carriesKey(node, key_); }

private:
    mzComStringC key_;
};

// The node at position n among those with the key. It counts down as it goes, so it serves one search.
class metaNodeCompareKeyNrC : public metaNodeCompareKeyC {
public:
    metaNodeCompareKeyNrC(const mzComStringC& key, uint32_t n) : metaNodeCompareKeyC(key), counter_(n) {}
    bool match(metaTreePtrT node) override;

private:
    uint32_t counter_;
};

class metaNodeCompareKeySubstrC : public metaNodeCompareInterfaceC {
public:
    explicit metaNodeCompareKeySubstrC(const mzComStringC& text) : text_(text) {}
    bool match(metaTreePtrT node) override { return node.hasKey() && node.getKey().contains(text_); }

private:
    mzComStringC text_;
};

class metaNodeCompareStrC : public metaNodeCompareInterfaceC {
public:
    explicit metaNodeCompareStrC(const mzComStringC& text) : text_(text) {}
    bool match(metaTreePtrT node) override { return node.isString() && node.getString() == text_; }

private:
    mzComStringC text_;
};

class metaNodeCompareStrSubstrC : public metaNodeCompareInterfaceC {
public:
    explicit metaNodeCompareStrSubstrC(const mzComStringC& text) : text_(text) {}
    bool match(metaTreePtrT node) override { return node.isString() && node.getString().contains(text_); }

private:
    mzComStringC text_;
};

class metaNodeCompareNumC : public metaNodeCompareInterfaceC {
public:
    explicit metaNodeCompareNumC(double number) : number_(number) {}
    bool match(metaTreePtrT node) override { return node.isNumber() && node.getDouble() == number_; }

private:
    double number_;
};

// A field with the key whose value matches.
template<class CompareValue>
class metaNodeCompareFieldT : public metaNodeCompareKeyC {
public:
    metaNodeCompareFieldT(const mzComStringC& key, const auto& value) : metaNodeCompareKeyC(key), value_(value) {}
    bool match(metaTreePtrT node) override {
        return metaNodeCompareKeyC::match(node) && value_.match(node.firstChild());
    }

private:
    CompareValue value_;
};

using metaNodeCompareKeyStrC = metaNodeCompareFieldT<metaNodeCompareStrC>;
using metaNodeCompareKeyNumC = metaNodeCompareFieldT<metaNodeCompareNumC>;

// Depth 0 searches only the list that begins at `start`, d also d levels below it.
metaTreePtrT findNode(metaTreePtrT start, metaNodeCompareInterfaceC& predicate, uint32_t depth = 0);
int32_t countNodes(metaTreePtrT start, metaNodeCompareInterfaceC& predicate, uint32_t depth = 0);
// Among the siblings after the node, and among those before it, nearest first.
metaTreePtrT findNextNode(metaTreePtrT node, metaNodeCompareInterfaceC& predicate, uint32_t depth = 0);
metaTreePtrT findPreviousNode(metaTreePtrT node, metaNodeCompareInterfaceC& predicate, uint32_t depth = 0);

metaTreePtrT findNodeByKey(metaTreePtrT start, const mzComStringC& key, uint32_t depth = 0);
metaTreePtrT findNextNodeByKey(metaTreePtrT node, const mzComStringC& key, uint32_t depth = 0);
metaTreePtrT findPreviousNodeByKey(metaTreePtrT node, const mzComStringC& key, uint32_t depth = 0);
