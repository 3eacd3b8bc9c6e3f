/*
 * Carries out what a view does to its bound node: handing on ownership, searching, changing
 * children, reading and writing fields, and the text and file form. Assignments and moves go
 * through `rebind`, which decides what happens to an owned tree before `attach` releases it. New
 * content for a child goes through `replaceChildren`, which links first and deletes afterwards.
 * Writing works on the copy that the storages prepare, if there is one, and reading can run their
 * pass over the new list before a view gets it.
 */
#include "model/core/view.h"

#include "model/core/enumeration.h"
#include "model/core/storage/customStorage.h"

namespace {

using baseC = metaObjectVirtualDataBaseC;

// The old children go last, because the new ones may lie among them or below.
metaTreePtrT replaceChildren(metaTreePtrT parent, metaTreePtrT content, bool copy) {
    if (!parent) return {};
    if (content && copy)
        content = metaNodeChainC(content.copyList()).appendTo(parent);
    else if (content && !content.appendTo(parent))
        return parent;

    // With children a, b and content x, y the parent now holds a, b, x, y. The loop goes back from
    // x and deletes b, then a. Without content there is no node to go back from, so all children
    // are deleted at once.
    if (!content) parent.deleteChildren();
    while (metaTreePtrT old = content.previousSibling()) old.destroy();
    return parent;
}

bool removeNode(metaTreePtrT node) {
    if (!node) return false;
    node.destroy();
    return true;
}

metaTreePtrT finishRead(metaTreePtrT list, bool afterRead) {
    // The chain owns the list while the pass runs, so an exception there deletes it. `release`
    // hands it to the caller.
    metaNodeChainC tree(list);
    if (afterRead) afterReadPass(list, false);
    return tree.release();
}

// Gives `write` the node, or the copy that its storages have prepared.
bool writePrepared(metaTreePtrT node, bool single, auto write) {
    if (!node.getIdentity()) return false;
    // An empty result means that the node itself can be written. The chain deletes the copy when
    // this function ends, so `write` must not keep the reference.
    const metaNodeChainC copy(beforeWritePass(node, single));
    return write((copy.first() ? copy.first() : node).reference());
}

} // namespace

baseC& baseC::operator=(const baseC& source) {
    // `nodeForCopy` clones an owned tree before `rebind` can release the old one. Without the
    // test, assigning a view to itself would replace its own tree by a clone, and references into
    // it would go bad.
    if (this != &source) rebind(source.nodeForCopy(), source.owner_);
    return *this;
}

void baseC::moveFrom(baseC& source) {
    // In the second assignment of a view with two bases the source no longer owns the node.
    // `rebind` then gets `false`, but finds the node in the tree that this view already owns and
    // keeps the ownership.
    if (this != &source) rebind(source.node_, std::exchange(source.owner_, false));
}

void baseC::deleteOwned() {
    if (getParent()) return node_.destroy();
    // The destructor of the chain deletes the node and the siblings after it.
    const metaNodeChainC list(node_);
}

// Below a parent only the node's subtree is owned. Without one the owned list starts at `node_`,
// so a node belongs to it when the way back from its top node comes to `node_`.
bool baseC::owns(metaTreePtrT node) const {
    if (!owner_) return false;
    if (getParent()) return isWithin(node, node_);
    metaTreePtrT top = node.getTopNode();
    while (top && top != node_) top = top.previousSibling();
    return top.isValid();
}

void baseC::rebind(metaTreePtrT node, bool owner) {
    // A node of the own tree would go with it: it is kept, and needs an owner.
    if (owns(node)) {
        // Detached, the node survives when `attach` releases the rest of the old tree. If it is
        // `node_` itself, `attach` releases nothing and the node can stay where it is.
        if (node != node_) node.detach();
        owner = true;
    }
    // An unbound view never becomes an owner here.
    attach(node, owner && node);
}

bool baseC::unlink(bool owner) {
    if (!node_) return false;
    node_.detach();
    // With `owner` false, the view leaves the detached node to the caller.
    owner_ = owner;
    return true;
}

bool baseC::setKey(const mzComStringC& key) {
    node_.setKey(key);
    return isValid();
}

void baseC::copyFrom(metaTreePtrT source, bool keepOwnData) {
    // A deleted source has no top node, and must not pass for an empty one.
    if (!node_ || source == node_ || !source.getTopNode()) return;
    // The children and the own data are copied before the old children are deleted, because the
    // source may be one of them or lie below them.
    metaNodeChainC children(source.firstChild().copyList());
    if (!keepOwnData) node_.copyOwnData(source);
    node_.deleteChildren();
    children.appendTo(node_);
}

metaTreePtrT baseC::findParent(const mzComStringC& key) const {
    metaTreePtrT parent = getParent();
    if (key.isEmpty()) return parent;
    while (parent && !carriesKey(parent, key)) parent = parent.getParent();
    return parent;
}

metaTreePtrT baseC::findTopmostParent(const mzComStringC& key) const {
    if (key.isEmpty()) return getRoot();
    metaTreePtrT topmost;
    // The walk goes on to the root, so the last match, which is the highest, wins.
    for (metaTreePtrT parent = getParent(); parent; parent = parent.getParent())
        if (carriesKey(parent, key)) topmost = parent;
    return topmost;
}

metaTreePtrT baseC::getChildByKeyNr(int32_t n, const mzComStringC& key) const {
    metaNodeCompareKeyNrC predicate(key, uint32_t(n));
    return findNode(node_.firstChild(), predicate);
}

metaTreePtrT baseC::findEqualChild(metaTreePtrT pattern) const {
    metaTreePtrT child = node_.firstChild();
    while (child && !child.compareTrees(pattern)) child = child.nextSibling();
    return child;
}

int32_t baseC::countChildrenByKey(const mzComStringC& key) const {
    metaNodeCompareKeyC predicate(key);
    return countNodes(node_.firstChild(), predicate);
}

metaObjEnumC baseC::getChildEnum() const { return metaObjEnumC(node_.firstChild()); }

metaTreePtrT baseC::getOrCreateChild(const mzComStringC& key) {
    const metaTreePtrT found = findChild(key);
    return found ? found : node_.createChild(key);
}

metaTreePtrT baseC::createChild(const mzComStringC& key, metaTreePtrT content, bool copy) {
    const metaTreePtrT created = node_.createChild(key);
    return content ? replaceChildren(created, content, copy) : created;
}

// `before` goes ahead of `after`, and with neither the node becomes the last child. A copy may be
// put below its own original, so only a move is tested for a place inside the node.
metaTreePtrT baseC::insertNode(metaTreePtrT before, metaTreePtrT after, metaTreePtrT node, bool copy) {
    // The service would refuse a deleted place, or one in the node itself, only when the node has left its old one.
    const metaTreePtrT place = before ? before : after ? after : node_;
    if (!node_ || !place.getIdentity() || (!copy && isWithin(place, node))) return {};

    node = copy ? node.copyNode() : node.detach();
    const bool linked = before ? node.insertBefore(before) : after ? node.insertAfter(after) : node.appendTo(node_);
    return linked ? node : metaTreePtrT();
}

metaTreePtrT baseC::moveChild(int32_t from, int32_t to) {
    const metaTreePtrT moved = getChildAt(from);
    if (!moved || to == from) return moved;
    if (to == -1) return appendChild(moved);
    // Both positions are counted before the move. With a, b, c, d, moving from 0 to 2 puts a in
    // front of c and gives b, a, c, d, so a ends at 1. A position past the end changes nothing.
    const metaTreePtrT before = getChildAt(to);
    return before ? insertNode(before, {}, moved) : metaTreePtrT();
}

metaTreePtrT baseC::setChildContent(const mzComStringC& key, metaTreePtrT content, bool copy) {
    return replaceChildren(getOrCreateChild(key), content, copy);
}

metaTreePtrT baseC::setChildContentByKeyNr(int32_t n, const mzComStringC& key, metaTreePtrT content, bool copy) {
    const metaTreePtrT found = getChildByKeyNr(n, key);
    // A missing n-th child leads to one new child, not to as many as `n` asks for.
    return replaceChildren(found ? found : node_.createChild(key), content, copy);
}

metaTreePtrT baseC::setChildContentAt(int32_t index, metaTreePtrT content, bool copy) {
    // Unlike the variants with a key, this creates nothing: without a child at `index` the content
    // is left alone and the answer is no node.
    return replaceChildren(getChildAt(index), content, copy);
}

bool baseC::removeChild(const mzComStringC& key) { return removeNode(findChild(key)); }
bool baseC::removeChildAt(int32_t index) { return removeNode(getChildAt(index)); }
bool baseC::removeChildByKeyNr(int32_t n, const mzComStringC& key) { return removeNode(getChildByKeyNr(n, key)); }

// The bodies of this and `setField` are not in the header, so a new kind of `metaValueT` needs its
// two instantiations below, or its callers will not link.
template<class Kind>
metaValueOfT<Kind> baseC::getField(const mzComStringC& key, bool* found) const {
    return readField<Kind>(findChild(key), found);
}

template<class Kind>
void baseC::setField(const mzComStringC& key, const metaValueOfT<Kind>& value) {
    writeField<Kind>(getOrCreateChild(key), value);
}

// Here, so that an accessor of a view class compiles to one call.
template double baseC::getField<double>(const mzComStringC&, bool*) const;
template int32_t baseC::getField<int32_t>(const mzComStringC&, bool*) const;
template mzComStringC baseC::getField<mzComStringC>(const mzComStringC&, bool*) const;
template mzComStringC baseC::getField<metaKeyValueS>(const mzComStringC&, bool*) const;
template mzComVariantC baseC::getField<mzComVariantC>(const mzComStringC&, bool*) const;
template void baseC::setField<double>(const mzComStringC&, const double&);
template void baseC::setField<int32_t>(const mzComStringC&, const int32_t&);
template void baseC::setField<mzComStringC>(const mzComStringC&, const mzComStringC&);
template void baseC::setField<metaKeyValueS>(const mzComStringC&, const mzComStringC&);
template void baseC::setField<mzComVariantC>(const mzComStringC&, const mzComVariantC&);

bool baseC::writeToString(mzComStringC& text, bool single, int32_t options) const {
    // Cleared first, so that an unbound or deleted node leaves no earlier text behind.
    text.clear();
    return writePrepared(node_, single, [&](metaNodeRef written) {
        return callMetaTree<&IMetaTreeApi::writeTreeText>(written, text, single, options);
    });
}

mzComStringC baseC::toString(bool single, int32_t options) const {
    mzComStringC text;
    // The result is dropped, so a caller who must tell a failure from an empty text needs
    // `writeToString`.
    writeToString(text, single, options);
    return text;
}

bool baseC::writeToFile(const mzComStringC& fileName, bool single, int32_t options) const {
    return writePrepared(node_, single, [&](metaNodeRef written) {
        // Without a service the answer keeps its initial 0, which counts as failure here.
        return askMetaTree<&IMetaTreeApi::writeTreeFile, int32_t>(written, fileName, single, options) != 0;
    });
}

metaTreePtrT baseC::readText(const mzComStringC& text, bool afterRead) {
    return finishRead(parseTree(text), afterRead);
}

metaTreePtrT baseC::readFile(const mzComStringC& fileName, bool afterRead) {
    return finishRead(metaTreePtrT::from<&IMetaTreeApi::readTreeFile>(fileName), afterRead);
}

metaTreePtrT copyFirstChildInto(const baseC& from, baseC& to) {
    const metaTreePtrT first = from.getNode().firstChild();
    return first ? to.getNode().copyInto(first) : first;
}

int32_t copyChildrenInto(const baseC& from, baseC& to, metaNodeListC& out) {
    out.clear();
    // Counted first, because both may be the same node.
    metaTreePtrT child = from.getNode().firstChild();
    for (uint32_t left = child.listLength(); left > 0; --left, child = child.nextSibling()) {
        const metaTreePtrT copy = to.getNode().copyInto(child);
        // Copies made before a refusal stay in the tree and are in the list and the count.
        if (!copy) break;
        out.pushBack(copy);
    }
    return out.count();
}
