#include "peers/KoraMetaApi/trees.h"

#include <vector>

namespace {

// Makes the two neighbours; no node is the end of the parent's children.
void join(nodeC parent, nodeC left, nodeC right) {
    if (left)
        left->next = right.index();
    else if (parent)
        parent->firstChild = right.index();
    if (right)
        right->previous = left.index();
    else if (parent)
        parent->lastChild = left.index();
}

// Siblings from `head` to `tail`.
struct runS {
    bool any(auto test) const {
        nodeC node = head;
        while (!test(node)) {
            if (node == tail) return false;
            node = node.next();
        }
        return true;
    }

    bool covers(nodeC anchor) const {
        // Leaves need no climb, which keeps building a deep tree from its top linear.
        if (any([](nodeC node) { return node->firstChild != 0; }))
            while (anchor && anchor->parent != head->parent) anchor = anchor.parent();
        return any([&](nodeC node) { return node == anchor; });
    }

    void cut() const { join(head.parent(), head.previous(), tail.next()); }

    void insert(nodeC parent, nodeC left, nodeC right) const {
        for (nodeC node = head; node != tail; node = node.next()) node->parent = parent.index();
        tail->parent = parent.index();
        // Both ends are right before a reader can reach either.
        head->previous = left.index();
        join(parent, tail, right);
        join(parent, left, head);
    }

    nodeC head, tail;
};

} // namespace

bool link(nodeC node, extentE extent, placeE place, nodeC anchor) {
    runS run{node, node};
    while (extent == extentE::list && run.tail->next) run.tail = run.tail.next();
    if (run.covers(anchor)) return false;

    run.cut();
    switch (place) {
    case placeE::before: run.insert(anchor.parent(), anchor.previous(), anchor); break;
    case placeE::after: run.insert(anchor.parent(), anchor, anchor.next()); break;
    case placeE::firstChild: run.insert(anchor, nodeC(), anchor.firstChild()); break;
    case placeE::lastChild: run.insert(anchor, anchor.lastChild(), nodeC()); break;
    }
    return true;
}

void unlink(nodeC node) {
    runS{node, node}.cut();
    node->parent = node->previous = node->next = 0;
}

void deleteTree(nodeC node) {
    unlink(node);
    deleteList(node);
}

void deleteList(nodeC head) {
    if (!head) return;
    const nodeC top = head.parent();
    join(top, head.previous(), nodeC());
    // Children first. A node gives them up on the way down, and so is a leaf on the way back.
    for (nodeC node = head; node != top;) {
        if (const nodeC child = node.firstChild())
            std::exchange(node, child)->firstChild = 0;
        else
            std::exchange(node, node->next ? node.next() : node.parent()).free();
    }
}

nodeC copyShallow(nodeC node) {
    listBuilderC copy;
    if (node) copy.addCopy(node);
    return copy.take();
}

nodeC copyDeep(nodeC node, extentE extent) {
    listBuilderC copy;
    walk(
        node, extent, [&](nodeC source) { copy.addCopy(source); }, [&] { copy.descend(); }, [&] { copy.ascend(); });
    return copy.take();
}

bool matches(nodeC node, nodeC pattern) {
    // The search for a match goes round the children, from behind the last match: equal trees take one pass.
    struct searchS {
        nodeC wanted, candidate, firstTried;
    };
    const auto after = [](nodeC child) { return child->next ? child.next() : child.parent().firstChild(); };
    std::vector<searchS> searches;
    for (;;) {
        bool matched = node && node.hasSameOwnData(pattern);
        if (matched && pattern->firstChild) {
            searches.push_back({pattern.firstChild(), node.firstChild(), node.firstChild()});
        } else {
            for (;; searches.pop_back()) {
                if (searches.empty()) return matched;
                searchS& search = searches.back();
                search.candidate = after(search.candidate);
                if (matched) search = {search.wanted.next(), search.candidate, search.candidate};
                if (matched ? bool(search.wanted) : search.candidate != search.firstTried) break;
            }
        }
        node = searches.back().candidate;
        pattern = searches.back().wanted;
    }
}
