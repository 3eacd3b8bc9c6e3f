// Views whose node's children are the items of a list: all of them, those with one key, or plain values. A cache keeps
// a loop by index linear for as long as no tree changes; a loop that changes one is a `forEachChild`.
#pragma once

#include "libs/KoraCadSystem/locks.h"
#include "model/core/view.h"

// The children that have been walked so far. Several threads may use it; a copy starts empty.
class metaObjChildCacheC {
public:
    metaObjChildCacheC() = default;
    metaObjChildCacheC(const metaObjChildCacheC&) noexcept {}
    metaObjChildCacheC& operator=(const metaObjChildCacheC&);

    // Without a key, every child counts.
    metaTreePtrT at(metaTreePtrT parent, const mzComStringC* key, int32_t index);
    metaTreePtrT last(metaTreePtrT parent, const mzComStringC* key);
    int32_t count(metaTreePtrT parent, const mzComStringC* key);
    void copyTo(metaTreePtrT parent, const mzComStringC* key, metaNodeListC& out);

private:
    void fill(metaTreePtrT parent, const mzComStringC* key, std::size_t wanted);

    mzRecursiveMutexC lock_;
    metaBlockArrayT<metaTreePtrT, 32> children_;
    metaTreePtrT parent_;
    mzComStringC key_ = mzComStringC::adopt(nullptr);
    uint32_t stamp_ = 0;
    uint32_t thread_ = 0;
    bool complete_ = false;
};

// Every child, in order.
class metaObjListContainerC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    int32_t count() const { return cache_.count(getNode(), nullptr); }
    metaTreePtrT getAt(int32_t index) const { return getNodeAt(index); }
    metaTreePtrT getNodeAt(int32_t index, bool* found = nullptr) const;
    metaTreePtrT getFirst() const { return getNode().firstChild(); }
    metaTreePtrT getLast() const { return cache_.last(getNode(), nullptr); }
    // -1 when it is no child.
    int32_t indexOf(metaTreePtrT node) const;
    mzComStringC getKeyAt(int32_t index, bool* found = nullptr) const { return getNodeAt(index, found).getKey(); }
    void setKeyAt(int32_t index, const mzComStringC& key, bool* found = nullptr) {
        getNodeAt(index, found).setKey(key);
    }

    metaTreePtrT insert(metaTreePtrT before, metaTreePtrT after, metaTreePtrT node, bool copy = false) {
        return insertNode(before, after, node, copy);
    }
    metaTreePtrT append(metaTreePtrT node, bool copy = false) { return appendChild(node, copy); }
    metaTreePtrT move(int32_t from, int32_t to) { return moveChild(from, to); }
    bool removeAt(int32_t index) { return removeChildAt(index); }
    void clear() { removeAllChildren(); }

private:
    mutable metaObjChildCacheC cache_;
};

class metaObjListObjectContainerC : public metaObjListContainerC {
public:
    using metaObjListContainerC::metaObjListContainerC;

    metaTreePtrT addChild(const mzComStringC& key) { return createChild(key); }
};

// Every child, seen as an Item; past the end an unbound one.
template<class Item>
class metaObjListObjectCommonBaseTemplateC : public metaObjListObjectContainerC {
public:
    using metaObjListObjectContainerC::metaObjListObjectContainerC;

    Item getAt(int32_t index, bool* found = nullptr) const { return Item(getNodeAt(index, found)); }
    Item add(const mzComStringC& key) { return Item(addChild(key)); }
    template<class View>
    View add() {
        return createChild<View>();
    }
    void forEach(auto&& action) const { forEachChild<Item>(action); }
};

// The children that carry a key.
class metaObjKeyContainerC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    int32_t countByKey(const mzComStringC& key) const { return cache_.count(getNode(), &key); }
    metaTreePtrT getAtByKey(int32_t index, const mzComStringC& key) const { return cache_.at(getNode(), &key, index); }
    metaTreePtrT getFirstByKey(const mzComStringC& key) const { return findChild(key); }
    metaTreePtrT getLastByKey(const mzComStringC& key) const { return cache_.last(getNode(), &key); }
    int32_t getAllByKey(const mzComStringC& key, metaNodeListC& out) const;
    // -1 when it is not one of them.
    int32_t indexOfByKey(const mzComStringC& key, metaTreePtrT node) const;

    metaTreePtrT addByKey(const mzComStringC& key) { return createChild(key); }
    // Missing ones are added behind all other children; none is removed.
    void ensureCountByKey(const mzComStringC& key, int32_t count);
    metaTreePtrT getOrCreateAtByKey(int32_t index, const mzComStringC& key);
    bool removeAtByKey(int32_t index, const mzComStringC& key) { return removeChildByKeyNr(index, key); }
    // Answers how many there were.
    int32_t removeAllByKey(const mzComStringC& key);

private:
    mutable metaObjChildCacheC cache_;
};

// The children that carry Item's tag; past the end an unbound one.
template<class Item>
class metaObjKeyContainerTemplateC : public metaObjKeyContainerC {
public:
    using metaObjKeyContainerC::metaObjKeyContainerC;

    int32_t getCount() const { return countByKey(classKeyOf<Item>()); }
    Item getAt(int32_t index) const { return Item(getAtByKey(index, classKeyOf<Item>())); }
    Item getOrCreateAt(int32_t index) { return Item(getOrCreateAtByKey(index, classKeyOf<Item>())); }
    Item getLast() const { return Item(getLastByKey(classKeyOf<Item>())); }
    Item add() { return createChild<Item>(); }
    bool removeAt(int32_t index) { return removeAtByKey(index, classKeyOf<Item>()); }
    int32_t removeAll() { return removeAllByKey(classKeyOf<Item>()); }
    void forEach(auto&& action) const { forEachChildByKey<Item>(action); }
};

// Plain values, one node each. `found` tells whether there is such a child.
template<class Value>
class metaObjValueListT : public metaObjListContainerC {
public:
    using metaObjListContainerC::metaObjListContainerC;

    Value getAt(int32_t index, bool* found = nullptr) const { return metaValueT<Value>::read(getNodeAt(index, found)); }
    void setAt(int32_t index, const Value& value, bool* found = nullptr) {
        metaValueT<Value>::write(getNodeAt(index, found), value);
    }
    void append(const Value& value) { appendValues(&value, 1); }
    void appendValues(const Value* values, std::size_t count) {
        metaNodeChainC chain;
        for (std::size_t i = 0; i < count; ++i) chain.add(metaValueT<Value>::create(values[i]));
        chain.appendTo(getNode());
    }
};

class metaObjListStrContainerC : public metaObjValueListT<mzComStringC> {
public:
    using metaObjValueListT::metaObjValueListT;

    metaBlockArrayT<mzComStringC> getAll() const;
    void setAll(const metaBlockArrayT<mzComStringC>& values);
    // Fills up with the value; none is removed.
    void ensureCount(int32_t wanted, const mzComStringC& value);
    // -1 when there is none.
    int32_t indexOf(const mzComStringC& value) const;
};

template<class Number>
class mNumberArrayT : public std::vector<Number> {
public:
    using std::vector<Number>::vector;

    int32_t count() const { return int32_t(this->size()); }
};

using mDoubleArrayC = mNumberArrayT<double>;

// Of double or int32_t.
template<class Number>
class metaObjListValContainerT : public metaObjValueListT<Number> {
public:
    using metaObjValueListT<Number>::metaObjValueListT;

    mNumberArrayT<Number> getValues() const;
    // False, with `values` in any state, unless the list is exactly that many numbers.
    bool readValues(Number* values, std::size_t count) const;
    // A list of the same length keeps its nodes.
    void setValues(const Number* values, std::size_t count);
    void scaleValues(double factor);
};

extern template class metaObjListValContainerT<double>;
extern template class metaObjListValContainerT<int32_t>;
