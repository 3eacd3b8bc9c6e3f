#include "model/core/enumeration.h"

#include "model/core/search.h"

metaObjEnumC& metaObjEnumC::operator=(const metaObjEnumC& source) {
    if (this == &source) return *this;
    frozen_ = source.frozen_;
    reset(source.getCurrent());
    return *this;
}

metaTreePtrT metaObjEnumC::getCurrent() const {
    if (treeHasChanged() && current_.getParent() != parent_) refresh();
    return current_;
}

bool metaObjEnumC::currentHasKey(const mzComStringC& key) const { return carriesKey(getCurrent(), key); }

bool metaObjEnumC::next() {
    if (treeHasChanged())
        refresh();
    else if (const metaTreePtrT following = current_.nextSibling())
        seek(following);
    else
        return false;
    return current_.isValid();
}

void metaObjEnumC::rewind() { reset(parent_ ? parent_.firstChild() : current_.getFirstSibling()); }

void metaObjEnumC::reset(metaTreePtrT node) {
    visitedSerials_.clear();
    parent_ = node.getParent();
    stamp_ = metaTreeChangeCounter();
    seek(node);
}

bool metaObjEnumC::treeHasChanged() const { return !frozen_ && parent_ && stamp_ != metaTreeChangeCounter(); }

void metaObjEnumC::refresh() const {
    stamp_ = metaTreeChangeCounter();
    seek(parent_.firstChild());
}

void metaObjEnumC::seek(metaTreePtrT node) const {
    while (!frozen_ && node && !visitedSerials_.insert(node.getSerial()).second) node = node.nextSibling();
    current_ = node;
}
