// The stand-in for the meta-tree service. The operations that carry the load, following links and reading keys and
// numbers, take no lock and write nothing that another thread sees. They may find a node that is being moved in neither
// place, or a subtree that is being deleted half gone, but never a neighbour or a value that a node has not had.
#include "libs/platform/export.h"
#include "libs/platform/platform.h"
#include "peers/KoraMetaApi/characters.h"
#include "peers/KoraMetaApi/textForm.h"

namespace {

// Counts changes to existing trees. Only change moves it, under the lock; making a detached node
// goes through ask and leaves it alone.
alignas(64) constinit publishedT<uint32_t> changes;

// Gives what `read` finds in the node. When the node ended meanwhile, that may have been its successor's.
template<class Answer>
mzResult peek(metaNodeRef reference, Answer* out, auto read) {
    // A stale reference gives slot 0, whose serial 0 differs from the reference's, so out gets
    // Answer() in the end. Reference 0 matches slot 0 and reads its zeros.
    const nodeC node = nodeC::find(reference);
    // Must be read before the serial is looked at again. giveBack clears the serial before it
    // touches the value, and take sets the new one last, so a read that met a successor's data
    // finds another serial afterwards.
    const auto answer = Answer(read(node));
    *out = node->serial == uint32_t(reference >> 32) ? answer : Answer();
    return mzOk;
}

mzResult holds(metaNodeRef reference, valueKindE kind, int32_t* out) {
    return peek(reference, out, [&](nodeC node) { return node.kind() == kind; });
}

// No exception crosses the interface.
mzResult guarded(auto body) try {
    body();
    return mzOk;
} catch (...) {
    return mzFailed;
}

mzResult locked(auto body) {
    // The lock lives inside the guarded body, so an exception leaves it before it becomes
    // mzFailed.
    return guarded([&] {
        const nodeLockC lock;
        body();
    });
}

// Gives what `body` makes of the node.
template<class Answer>
mzResult ask(metaNodeRef reference, Answer* out, auto body) {
    *out = {};
    return locked([&] {
        // A node is turned into its reference while the lock is still held, so it cannot end in
        // between.
        if constexpr (std::is_same_v<decltype(body(nodeC())), nodeC>)
            *out = body(nodeC::find(reference)).reference();
        else
            *out = body(nodeC::find(reference));
    });
}

template<publishedT<uint32_t> nodeS::*Link>
nodeC neighbourOf(nodeC node) {
    return nodeC(node.operator->()->*Link);
}

// The slow way of follow: under the lock no link can change, so one look is enough.
[[gnu::cold, gnu::noinline]] mzResult followLocked(metaNodeRef reference, metaNodeRef* out, nodeC (*neighbour)(nodeC)) {
    return ask(reference, out, neighbour);
}

// The neighbour's slot may go to another node at any time. The answer holds if that node was there both before and
// after a second look at the link.
template<publishedT<uint32_t> nodeS::*Link>
mzResult follow(metaNodeRef reference, metaNodeRef* out) {
    bool sure = true;
    peek(reference, out, [&](nodeC node) {
        const nodeC neighbour = neighbourOf<Link>(node);
        const metaNodeRef found = neighbour.reference();
        // Say the link is 7 and slot 7 has serial 5. If the link is still 7 and the serial still 5
        // afterwards, that node was the neighbour at the second look. A slot that was free gives
        // found 0 with a nonzero link, which is not sure; a link of 0 means no neighbour and needs
        // no second look.
        sure = found ? neighbourOf<Link>(node) == neighbour && neighbour->serial == found >> 32 : !neighbour;
        return found;
    });
    return sure ? mzOk : followLocked(reference, out, neighbourOf<Link>);
}

// The counter moves after the change: whoever saw the tree before it will look again.
mzResult change(metaNodeRef reference, auto body) {
    return locked([&] {
        const nodeC node = nodeC::find(reference);
        // A stale reference is no error: the body is skipped, the counter stays and the caller
        // gets mzOk.
        if (!node) return;
        body(node);
        // Reading and storing apart is enough, as the lock admits one writer at a time.
        changes = changes + 1;
    });
}

// A detached node that `fill` gives its key or value.
nodeC newNode(auto fill) {
    listBuilderC made;
    fill(made.add());
    return made.take();
}

mzResult make(metaNodeRef* out, auto fill) {
    // Reference 0 names no node; ask serves here for the lock, the cleared out and the conversion
    // to a reference.
    return ask(0, out, [&](nodeC) { return newNode(fill); });
}

mzResult place(metaNodeRef reference, placeE where, metaNodeRef anchorReference) {
    bool refused = false;
    const mzResult result = change(reference, [&](nodeC node) {
        // A child that goes before, after or to the front is linked alone. A node without a
        // parent, or one given to appendList, goes with extentE::list.
        const extentE extent = node->parent && where != placeE::lastChild ? extentE::node : extentE::list;
        const nodeC anchor = nodeC::find(anchorReference);
        refused = !anchor || !link(node, extent, where, anchor);
    });
    // When reference itself is stale the body has not run, so refused is still false and the
    // result is mzOk.
    return refused ? mzFailed : result;
}

nodeC nth(nodeC node, uint32_t index) {
    // Index 0 gives the node itself, 2 the one two steps on; past the end it gives no node.
    for (; node && index > 0; --index) node = node.next();
    return node;
}

mzResult fill(mzComStringC& out, mzStringHandle text) {
    return strings().assign(out.handle() ? out.handle() : out.ensureHandle(), text);
}

class metaTreeServiceC final : public IMetaTreeApi {
    using ref = metaNodeRef;

public:
    // Slot 0 must exist before the first call, since nodeC() and every stale reference point at
    // it.
    metaTreeServiceC() { nodePool.open(); }

private:
    mzResult changeCounter(uint32_t* out) override {
        *out = changes;
        return mzOk;
    }

    // Files are UTF-8.
    mzResult readTreeFile(const mzComStringC& fileName, ref* out) override {
        *out = 0;
        // The file is read and converted before the lock is taken, so slow storage holds up no
        // other thread. A read that yields nothing counts as empty text: out stays 0 and the
        // result is mzOk.
        return guarded([&] {
            const std::u16string text = platform::fromUtf8(platform::readFile(fileName.toStdWString()).value_or(""));
            const nodeLockC lock;
            *out = readText(text).reference();
        });
    }
    mzResult parseTree(const mzComStringC& text, ref* out) override {
        return ask(0, out, [&](nodeC) {
            nodeC list;
            // The parsing happens inside the call, because the characters last no longer.
            // Malformed text leaves list without a node, so out is 0 with mzOk.
            withCharacters(text.handle(), [&](std::u16string_view characters) { list = readText(characters); });
            return list;
        });
    }
    mzResult writeTreeFile(ref node, const mzComStringC& fileName, int32_t single, int32_t options,
                           int32_t* written) override {
        *written = false;
        return guarded([&] {
            mzComStringC text;
            // Takes and leaves the lock itself, so the file is written without it. Its result is
            // not needed: a failure leaves text empty, and then written stays 0 and the file is
            // not touched.
            treeText(node, single, options, text);
            *written = !text.isEmpty() &&
                       platform::replaceFile(fileName.toStdWString(), platform::toUtf8(text.toStdWString()));
        });
    }
    mzResult treeText(ref node, int32_t single, int32_t, mzComStringC& out) override {
        out.clear();
        return locked([&] { out = writeText(nodeC::find(node), single ? extentE::node : extentE::list); });
    }
    mzResult writeTreeText(ref node, mzComStringC& out, int32_t single, int32_t options) override {
        return treeText(node, single, options, out);
    }
    mzResult nodeCrcText(ref reference, mzComStringC& text) override {
        return locked([&] {
            const nodeC node = nodeC::find(reference);
            // For the key NAME and the text "bolt" this adds NAMEbolt to whatever text holds
            // already. Numbers and script values add nothing, as text() is null for them.
            for (const mzStringHandle part : {keyHandle(node.key()), node.text()})
                if (part) strings().append(text.ensureHandle(), part);
        });
    }

    mzResult copyNodeShallow(ref node, ref* out) override { return ask(node, out, copyShallow); }
    mzResult newKeyNode(const mzComStringC& key, ref* out) override {
        return make(out, [&](nodeC node) { node.setKey(internKey(key)); });
    }
    // The bits are taken as signed: 0xFFFFFFFF becomes -1.
    mzResult newIntNode(uint32_t value, ref* out) override { return newNumberNode(int32_t(value), out); }
    mzResult newNumberNode(double value, ref* out) override {
        return make(out, [&](nodeC node) { node.setNumber(value); });
    }
    mzResult newStringNode(const mzComStringC& value, ref* out) override {
        return make(out, [&](nodeC node) { node.setText(value.handle()); });
    }
    mzResult newEmptyNode(ref* out) override {
        return make(out, [](nodeC) {});
    }
    mzResult deleteTree(ref node) override { return change(node, ::deleteTree); }

    mzResult hasKey(ref reference, int32_t* out) override {
        // The empty key has a number of its own, so a node with it gives 1.
        return peek(reference, out, [](nodeC node) { return node.key() != 0; });
    }
    mzResult isString(ref node, int32_t* out) override { return holds(node, valueKindE::text, out); }
    mzResult isNumber(ref node, int32_t* out) override { return holds(node, valueKindE::number, out); }
    // No lock is needed: a key's text and handle stay for good, even if the node ends right after
    // the look. The number is stored in the node after its handle was filled in, so a reader that
    // sees the number finds the handle.
    mzResult getKey(ref reference, mzComStringC& out) override {
        keyId key = 0;
        peek(reference, &key, [](nodeC node) { return node.key(); });
        return fill(out, keyHandle(key));
    }
    mzResult getString(ref node, mzComStringC& out) override {
        // Needs the lock, since setText may write into the same handle, or releaseValue release
        // it, meanwhile.
        return locked([&] { fill(out, nodeC::find(node).text()); });
    }
    mzResult getNumber(ref reference, double* out) override {
        return peek(reference, out, [](nodeC node) { return node.number(); });
    }
    mzResult nodeKind(ref reference, int32_t* out) override {
        // Gives the location, which the text reader sets to the line of the node; a node fresh
        // from the pool has 0.
        return peek(reference, out, [](nodeC node) -> int32_t { return node->location; });
    }

    mzResult setKey(ref reference, const mzComStringC& key) override {
        return change(reference, [&](nodeC node) { node.setKey(internKey(key)); });
    }
    mzResult setInt(ref node, uint32_t value) override { return setNumber(node, int32_t(value)); }
    mzResult setNumber(ref reference, double value) override {
        return change(reference, [&](nodeC node) { node.setNumber(value); });
    }
    mzResult setString(ref reference, const mzComStringC& value) override {
        return change(reference, [&](nodeC node) { node.setText(value.handle()); });
    }
    mzResult copyOwnData(ref target, ref source) override {
        return change(target, [&](nodeC node) {
            // A stale source changes nothing. A node is not copied onto itself, which would assign
            // its text handle to itself.
            if (const nodeC from = nodeC::find(source); from && from != node) node.copyOwnData(from);
        });
    }
    mzResult copyInto(ref target, ref source, int32_t, ref* out) override {
        *out = 0;
        return change(target, [&](nodeC node) {
            // The copy is finished before it is linked, so a node can be copied into its own
            // subtree without the copy growing into itself.
            const nodeC copy = copyDeep(nodeC::find(source), extentE::node);
            if (copy) link(copy, extentE::node, placeE::lastChild, node);
            *out = copy.reference();
        });
    }
    mzResult compareValues(ref reference, ref other, int32_t, int32_t* out) override {
        return ask(reference, out, [&](nodeC node) {
            const nodeC second = nodeC::find(other);
            // Compares kinds only: the numbers 1 and 2 give 1, a number and a text 0.
            return node && second && node.kind() == second.kind();
        });
    }
    mzResult nodeIdentity(ref reference, uint64_t* out) override {
        return peek(reference, out, [](nodeC node) { return node.reference(); });
    }
    mzResult copyList(ref reference, ref* out) override {
        return ask(reference, out, [](nodeC node) { return copyDeep(node, extentE::list); });
    }
    mzResult copyNode(ref reference, ref* out) override {
        return ask(reference, out, [](nodeC node) { return copyDeep(node, extentE::node); });
    }

    mzResult parent(ref node, ref* out) override { return follow<&nodeS::parent>(node, out); }
    mzResult topNode(ref reference, ref* out) override {
        // Climbs under the lock, so that no move can mix two states of the tree into one path. The
        // node found may still have siblings in front of it.
        return ask(reference, out, [](nodeC node) {
            while (node->parent) node = node.parent();
            return node;
        });
    }
    mzResult nextSibling(ref node, ref* out) override { return follow<&nodeS::next>(node, out); }
    mzResult previousSibling(ref node, ref* out) override { return follow<&nodeS::previous>(node, out); }
    mzResult firstChild(ref node, ref* out) override { return follow<&nodeS::firstChild>(node, out); }
    mzResult firstOfList(ref reference, ref* out) override {
        return ask(reference, out, [](nodeC node) {
            // The parent knows its first child; only a list at the top has to be walked back.
            if (node->parent) return node.parent().firstChild();
            while (node->previous) node = node.previous();
            return node;
        });
    }
    mzResult compareTrees(ref reference, ref pattern, int32_t, int32_t* out) override {
        return ask(reference, out, [&](nodeC node) {
            const nodeC second = nodeC::find(pattern);
            return second && matches(node, second);
        });
    }
    mzResult unlink(ref reference, ref* out) override {
        *out = 0;
        return change(reference, [&](nodeC node) {
            ::unlink(node);
            *out = reference;
        });
    }
    mzResult listLength(ref reference, uint32_t* out) override {
        return ask(reference, out, [](nodeC node) {
            uint32_t length = 0;
            // Counts from this node on: the second of three gives 2, no node gives 0.
            for (; node; node = node.next()) ++length;
            return length;
        });
    }
    mzResult deleteChildren(ref reference) override {
        return change(reference, [](nodeC node) { deleteList(node.firstChild()); });
    }

    mzResult attachValue(ref value, ref node) override { return place(value, placeE::firstChild, node); }
    mzResult linkAfter(ref node, ref reference) override { return place(node, placeE::after, reference); }
    mzResult insertAfter(ref node, ref reference) override { return place(node, placeE::after, reference); }
    mzResult insertBefore(ref node, ref reference) override { return place(node, placeE::before, reference); }
    mzResult appendList(ref node, ref parent) override { return place(node, placeE::lastChild, parent); }

    mzResult newKeyedNode(const mzComStringC& key, ref* out) override { return newKeyNode(key, out); }
    mzResult nthOfList(ref reference, uint32_t index, ref* out) override {
        return ask(reference, out, [&](nodeC node) { return nth(node, index); });
    }
    mzResult createChild(ref parent, const mzComStringC& key, int32_t position, ref* out) override {
        *out = 0;
        return change(parent, [&](nodeC node) {
            const nodeC child = newNode([&](nodeC made) { made.setKey(internKey(key)); });
            // With three children, position 1 goes before the second, while 3 or more finds no
            // node and, like a negative one, appends.
            const nodeC following = position < 0 ? nodeC() : nth(node.firstChild(), uint32_t(position));
            link(child, extentE::node, following ? placeE::before : placeE::lastChild, following ? following : node);
            *out = child.reference();
        });
    }

    mzResult isVariant(ref node, int32_t* out) override { return holds(node, valueKindE::scriptValue, out); }
    mzResult getVariant(ref node, mzComVariantC& out) override {
        // What `out` held must end without the lock.
        const mzComVariantC before = std::exchange(out, mzComVariantC::adopt(nullptr));
        // The value is copied under the lock, as a writer could drop it meanwhile. out was emptied
        // above, so this assignment ends no object.
        return locked([&] { out = nodeC::find(node).scriptValue(); });
    }
    mzResult setVariant(ref reference, const mzComVariantC& value) override {
        return change(reference, [&](nodeC node) { node.setScriptValue(value); });
    }
    mzResult nodeSerial(ref reference, uint32_t* out) override {
        return peek(reference, out, [](nodeC node) -> uint32_t { return node->serial; });
    }
};

} // namespace

KORA_EXPORT void getIMetaTreeApi(void** slot) {
    guarded([&] {
        // Made once, even when threads come together, and not deleted. If that throws, slot is not
        // written and the next call tries again.
        static IMetaTreeApi* const service = new metaTreeServiceC;
        *slot = service;
    });
}
