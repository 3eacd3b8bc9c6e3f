#include "model/core/lists.h"

namespace {

constexpr std::size_t everyChild = SIZE_MAX;

metaTreePtrT nextItem(metaTreePtrT start, const mzComStringC* key) { return key ? findNodeByKey(start, *key) : start; }

int32_t positionOf(metaTreePtrT parent, const mzComStringC* key, auto isWanted) {
    int32_t index = 0;
    for (metaTreePtrT item = nextItem(parent.firstChild(), key); item; item = nextItem(item.nextSibling(), key)) {
        if (isWanted(item)) return index;
        ++index;
    }
    return -1;
}

} // namespace

metaObjChildCacheC& metaObjChildCacheC::operator=(const metaObjChildCacheC&) {
    const mzMutexLockGuardC guard(lock_);
    parent_ = {};
    children_.clear();
    return *this;
}

void metaObjChildCacheC::fill(metaTreePtrT parent, const mzComStringC* key, std::size_t wanted) {
    const uint32_t stamp = metaTreeChangeCounter(), thread = platform::threadId();
    if (parent != parent_ || stamp != stamp_ || thread != thread_ || (key && *key != key_)) {
        children_.clear();
        complete_ = false;
        parent_ = parent;
        stamp_ = stamp;
        thread_ = thread;
        if (key) key_ = *key;
    }
    while (!complete_ && children_.size() < wanted) {
        if (const auto next = nextItem(children_.empty() ? parent.firstChild() : children_.back().nextSibling(), key))
            children_.pushBack(next);
        else
            complete_ = true;
    }
}

metaTreePtrT metaObjChildCacheC::at(metaTreePtrT parent, const mzComStringC* key, int32_t index) {
    if (index < 0) return {};
    const auto position = std::size_t(index);
    const mzMutexLockGuardC guard(lock_);
    fill(parent, key, position + 1);
    return position < children_.size() ? children_[position] : metaTreePtrT();
}

metaTreePtrT metaObjChildCacheC::last(metaTreePtrT parent, const mzComStringC* key) {
    const mzMutexLockGuardC guard(lock_);
    fill(parent, key, everyChild);
    return children_.empty() ? metaTreePtrT() : children_.back();
}

int32_t metaObjChildCacheC::count(metaTreePtrT parent, const mzComStringC* key) {
    const mzMutexLockGuardC guard(lock_);
    fill(parent, key, everyChild);
    return children_.count();
}

void metaObjChildCacheC::copyTo(metaTreePtrT parent, const mzComStringC* key, metaNodeListC& out) {
    const mzMutexLockGuardC guard(lock_);
    fill(parent, key, everyChild);
    out.clear();
    for (const metaTreePtrT child : children_) out.pushBack(child);
}

metaTreePtrT metaObjListContainerC::getNodeAt(int32_t index, bool* found) const {
    const metaTreePtrT node = cache_.at(getNode(), nullptr, index);
    if (found) *found = node.isValid();
    return node;
}

int32_t metaObjListContainerC::indexOf(metaTreePtrT node) const {
    return positionOf(getNode(), nullptr, [&](metaTreePtrT item) { return item == node; });
}

int32_t metaObjKeyContainerC::getAllByKey(const mzComStringC& key, metaNodeListC& out) const {
    cache_.copyTo(getNode(), &key, out);
    return out.count();
}

int32_t metaObjKeyContainerC::indexOfByKey(const mzComStringC& key, metaTreePtrT node) const {
    return positionOf(getNode(), &key, [&](metaTreePtrT item) { return item == node; });
}

void metaObjKeyContainerC::ensureCountByKey(const mzComStringC& key, int32_t count) {
    if (!isValid()) return;
    metaNodeChainC missing;
    for (int32_t have = countByKey(key); have < count; ++have) missing.add(createKeyNode(key));
    missing.appendTo(getNode());
}

metaTreePtrT metaObjKeyContainerC::getOrCreateAtByKey(int32_t index, const mzComStringC& key) {
    if (const metaTreePtrT existing = getAtByKey(index, key)) return existing;
    if (index < INT32_MAX) ensureCountByKey(key, index + 1);
    return getAtByKey(index, key);
}

int32_t metaObjKeyContainerC::removeAllByKey(const mzComStringC& key) {
    int32_t removed = 0;
    for (metaTreePtrT item = findChild(key); item; ++removed)
        std::exchange(item, findNextNodeByKey(item, key)).destroy();
    return removed;
}

metaBlockArrayT<mzComStringC> metaObjListStrContainerC::getAll() const {
    metaBlockArrayT<mzComStringC> values;
    for (metaTreePtrT item = getFirst(); item; item = item.nextSibling()) values.pushBackSlot() = item.getString();
    return values;
}

void metaObjListStrContainerC::setAll(const metaBlockArrayT<mzComStringC>& values) {
    clear();
    for (const mzComStringC& value : values) append(value);
}

void metaObjListStrContainerC::ensureCount(int32_t wanted, const mzComStringC& value) {
    for (int32_t have = getChildCount(); have < wanted; ++have) append(value);
}

int32_t metaObjListStrContainerC::indexOf(const mzComStringC& value) const {
    return positionOf(getNode(), nullptr, [&](metaTreePtrT item) { return item.getString() == value; });
}

template<class Number>
mNumberArrayT<Number> metaObjListValContainerT<Number>::getValues() const {
    mNumberArrayT<Number> values;
    for (metaTreePtrT item = this->getFirst(); item; item = item.nextSibling())
        values.push_back(metaValueT<Number>::read(item));
    return values;
}

template<class Number>
bool metaObjListValContainerT<Number>::readValues(Number* values, std::size_t count) const {
    metaTreePtrT item = this->getFirst();
    for (std::size_t i = 0; i < count; ++i, item = item.nextSibling()) {
        if (!item.isNumber()) return false;
        values[i] = metaValueT<Number>::read(item);
    }
    return !item;
}

template<class Number>
void metaObjListValContainerT<Number>::setValues(const Number* values, std::size_t count) {
    if (std::size_t(this->getChildCount()) != count) {
        this->clear();
        return this->appendValues(values, count);
    }
    metaTreePtrT item = this->getFirst();
    for (std::size_t i = 0; i < count; ++i, item = item.nextSibling()) metaValueT<Number>::write(item, values[i]);
}

template<class Number>
void metaObjListValContainerT<Number>::scaleValues(double factor) {
    for (metaTreePtrT item = this->getFirst(); item; item = item.nextSibling())
        writeValue<double>(item, item.getDouble() * factor);
}

template class metaObjListValContainerT<double>;
template class metaObjListValContainerT<int32_t>;
