// The base of every class of the document model. A view holds no data: it is bound to one node, whose children are its
// fields. An unbound view answers no node, false, 0 or the empty text, and ignores changes.
#pragma once

#include "libs/KoraCore/loader/values/keyText.h"
#include "model/core/blockArray.h"
#include "model/core/search.h"
#include "model/core/values.h"

class metaObjEnumC;
class metaObjectC;

// The tag of a view class, its `static constexpr const char* classKey`, as a text that is made once.
template<class View>
const mzComStringC& classKeyOf() {
    static const mzComStringC& text = *new mzComStringC(View::classKey);
    return text;
}

// The one base that all parts of a view share, however many paths lead to it.
class metaObjectVirtualDataBaseC {
public:
    virtual ~metaObjectVirtualDataBaseC() { release(); }

    // Binding. An owner deletes its node with the subtree when it ends or is bound to another. A node without a parent
    // takes its following siblings along, such as the other top nodes of a text.

    bool isValid() const { return node_.isValid(); }
    metaTreePtrT getNode() const { return node_; }
    bool isOwner() const { return owner_; }
    void setOwner(bool owner) { owner_ = owner; }
    void attach(metaTreePtrT node, bool owner = false) {
        if (node != node_) release();
        node_ = node;
        owner_ = owner;
    }
    // Takes the node out of its parent.
    bool unlink(bool owner = true);

    // The node itself.

    bool isKeyed() const { return node_.hasKey(); }
    mzComStringC getKey() const { return node_.getKey(); }
    bool hasKey(const mzComStringC& key) const { return carriesKey(node_, key); }
    bool setKey(const mzComStringC& key);
    // A detached copy; unless `single`, with copies of the following siblings.
    metaTreePtrT cloneNode(bool single = true) const { return single ? node_.copyNode() : node_.copyList(); }
    // Takes over copies of the source's children and, unless `keepOwnData`, its key and value.
    void copyFrom(metaTreePtrT source, bool keepOwnData = false);
    // Whether the node holds all that the pattern does: no equality.
    bool compareTree(const metaObjectVirtualDataBaseC& pattern, int32_t mode = 1) const {
        return node_.compareTrees(pattern.node_, mode);
    }

    // Upwards. The empty key stands for any ancestor, and a root is not its own root.

    metaTreePtrT getParent() const { return node_.getParent(); }
    metaTreePtrT getRoot() const { return getParent().getTopNode(); }
    metaTreePtrT findParent(const mzComStringC& key) const;
    metaTreePtrT findTopmostParent(const mzComStringC& key) const;

    // Children. Positions count from 0.

    metaTreePtrT findChild(const mzComStringC& key) const { return findNodeByKey(node_.firstChild(), key); }
    bool hasChild(const mzComStringC& key) const { return findChild(key).isValid(); }
    metaTreePtrT getChildAt(int32_t index) const { return node_.firstChild().nthOfList(uint32_t(index)); }
    metaTreePtrT getChildByKeyNr(int32_t n, const mzComStringC& key) const;
    int32_t getChildCount() const { return int32_t(node_.firstChild().listLength()); }
    // The first that matches the pattern as `compareTree` does, so it may hold more.
    metaTreePtrT findEqualChild(metaTreePtrT pattern) const;
    int32_t countChildrenByKey(const mzComStringC& key) const;
    metaObjEnumC getChildEnum() const;

    metaTreePtrT getOrCreateChild(const mzComStringC& key);
    // A new last child. It holds the list that begins at `content`, or a copy of that.
    metaTreePtrT createChild(const mzComStringC& key, metaTreePtrT content = {}, bool copy = false);
    // These two take one node, or a copy of it, without its siblings, and answer with what they have linked.
    metaTreePtrT appendChild(metaTreePtrT node, bool copy = false) { return insertNode({}, {}, node, copy); }
    metaTreePtrT insertNode(metaTreePtrT before, metaTreePtrT after, metaTreePtrT node, bool copy = false);
    // In front of the child that is now at `to`; with -1 to the end.
    metaTreePtrT moveChild(int32_t from, int32_t to);

    // The list that begins at `content`, or a copy, replaces what the child holds. A missing key is created.
    metaTreePtrT setChildContent(const mzComStringC& key, metaTreePtrT content, bool copy);
    metaTreePtrT setChildContentByKeyNr(int32_t n, const mzComStringC& key, metaTreePtrT content, bool copy);
    metaTreePtrT setChildContentAt(int32_t index, metaTreePtrT content, bool copy);

    bool removeChild(const mzComStringC& key);
    bool removeChildAt(int32_t index);
    bool removeChildByKeyNr(int32_t n, const mzComStringC& key);
    void removeAllChildren() { node_.deleteChildren(); }

    // Fields. Reading creates nothing, and gives 0 or the empty text unless the field holds that kind of value.

    template<keyS Key>
    double getNumber(bool* found = nullptr) const {
        return getField<double>(keyText<Key>(), found);
    }
    template<keyS Key>
    int32_t getInt(bool* found = nullptr) const {
        return getField<int32_t>(keyText<Key>(), found);
    }
    template<keyS Key>
    mzComStringC getString(bool* found = nullptr) const {
        return getField<mzComStringC>(keyText<Key>(), found);
    }
    template<keyS Key>
    mzComStringC getKeyValue(bool* found = nullptr) const {
        return getField<metaKeyValueS>(keyText<Key>(), found);
    }
    // With a default of its own, whose type says the kind.
    template<keyS Key, class Value>
    Value getOr(const Value& fallback, bool* found = nullptr) const {
        bool held = false;
        Value value = getField<Value>(keyText<Key>(), &held);
        if (found) *found = held;
        return held ? value : fallback;
    }

    template<keyS Key>
    void setNumber(double value) {
        setField<double>(keyText<Key>(), value);
    }
    template<keyS Key>
    void setInt(int32_t value) {
        setField<int32_t>(keyText<Key>(), value);
    }
    template<keyS Key>
    void setString(const mzComStringC& value) {
        setField<mzComStringC>(keyText<Key>(), value);
    }
    template<keyS Key>
    void setKeyValue(const mzComStringC& value) {
        setField<metaKeyValueS>(keyText<Key>(), value);
    }

    // For every kind of `metaValueT`, and for a key that is only known at run time.
    template<class Kind>
    metaValueOfT<Kind> getField(const mzComStringC& key, bool* found = nullptr) const;
    template<class Kind>
    void setField(const mzComStringC& key, const metaValueOfT<Kind>& value);

    // Nodes seen as a view class, found by its tag or by the given one.

    template<class View>
    bool hasKey() const {
        return hasKey(classKeyOf<View>());
    }
    template<class View>
    bool hasChild() const {
        return hasChild(classKeyOf<View>());
    }
    template<keyS Key>
    bool hasChild() const {
        return hasChild(keyText<Key>());
    }
    // Created when it is missing.
    template<class View>
    View child() {
        return View(getOrCreateChild(classKeyOf<View>()));
    }
    template<class View, keyS Key>
    View child() {
        return View(getOrCreateChild(keyText<Key>()));
    }
    // Unbound when it is missing.
    template<class View>
    View findChild() const {
        return View(findChild(classKeyOf<View>()));
    }
    template<class View, keyS Key>
    View findChild() const {
        return View(findChild(keyText<Key>()));
    }
    template<class View>
    View findParent() const {
        return View(findParent(classKeyOf<View>()));
    }
    template<class View>
    View createChild() {
        return View(createChild(classKeyOf<View>()));
    }
    template<class View>
    bool removeChild() {
        return removeChild(classKeyOf<View>());
    }

    // Every child, whatever its key, that was there at the start and still is. Unlike a loop by index it stays linear
    // when the action changes the tree.
    template<class View>
    void forEachChild(auto&& action) const {
        metaChildSnapshotC children(node_);
        while (const metaTreePtrT child = children.next()) {
            View each(child);
            action(each);
        }
    }
    // The same for the children with the view's tag.
    template<class View>
    void forEachChildByKey(auto&& action) const {
        forEachChild<View>([&](View& each) {
            if (each.template hasKey<View>()) action(each);
        });
    }
    // The first child, whatever its key, that passes the test; else an unbound view.
    template<class View>
    View findChildIf(auto&& test) const {
        for (metaTreePtrT node = node_.firstChild(); node; node = node.nextSibling())
            if (View each(node); test(each)) return each;
        return View();
    }
    // The same among the children with the view's tag.
    template<class View>
    View findChildByKeyIf(auto&& test) const {
        return findChildIf<View>([&](View& each) { return each.template hasKey<View>() && test(each); });
    }
    // The first child whose field reads as the text, whatever its key, or with the view's tag.
    template<class View, keyS Field>
    View findChildWith(const mzComStringC& text) const {
        return findChildIf<View>([&](const View& each) { return each.template getString<Field>() == text; });
    }
    template<class View, keyS Field>
    View findChildByKeyWith(const mzComStringC& text) const {
        return findChildByKeyIf<View>([&](const View& each) { return each.template getString<Field>() == text; });
    }

    // Text and file form, with the custom storages run around it. Unless `single`, the following siblings are written
    // too; of such a list the reader's view is bound to the first node. Unreadable text gives an unbound view.

    bool writeToString(mzComStringC& text, bool single = true, int32_t options = 0) const;
    mzComStringC toString(bool single = true, int32_t options = 0) const;
    bool writeToFile(const mzComStringC& fileName, bool single = true, int32_t options = 0) const;
    template<class View = metaObjectC>
    static View readFromString(const mzComStringC& text, bool owner = true, bool afterRead = true) {
        return View(readText(text, afterRead), owner);
    }
    template<class View = metaObjectC>
    static View readFromFile(const mzComStringC& fileName, bool owner = true, bool afterRead = true) {
        return View(readFile(fileName, afterRead), owner);
    }

protected:
    // A copy shares the node, or, when the source owns it, owns a copy of all that it owns. A move hands the ownership
    // on, so that references into the tree stay good, and leaves the source a plain view.
    metaObjectVirtualDataBaseC() = default;
    metaObjectVirtualDataBaseC(const metaObjectVirtualDataBaseC& source)
        : node_(source.nodeForCopy()), owner_(source.owner_ && node_) {}
    metaObjectVirtualDataBaseC(metaObjectVirtualDataBaseC&& source) noexcept
        : node_(source.node_), owner_(std::exchange(source.owner_, false)) {}
    metaObjectVirtualDataBaseC& operator=(const metaObjectVirtualDataBaseC& source);
    void moveFrom(metaObjectVirtualDataBaseC& source);

private:
    static metaTreePtrT readText(const mzComStringC& text, bool afterRead);
    static metaTreePtrT readFile(const mzComStringC& fileName, bool afterRead);

    void release() {
        if (owner_) deleteOwned();
    }
    void deleteOwned();
    bool owns(metaTreePtrT node) const;
    metaTreePtrT nodeForCopy() const { return owner_ ? cloneNode(getParent().isValid()) : node_; }
    void rebind(metaTreePtrT node, bool owner);

    metaTreePtrT node_;
    bool owner_ = false;
};

// A view class inherits the constructors of its first base, and declares no others, nor a destructor or an assignment.
class metaObjectC : public virtual metaObjectVirtualDataBaseC {
public:
    metaObjectC() = default;
    explicit metaObjectC(metaTreePtrT node, bool owner = false) {
        if (node && !isValid()) attach(node, owner);
    }
    metaObjectC(const metaObjectC&) = default;
    metaObjectC(metaObjectC&&) = default;
    metaObjectC& operator=(const metaObjectC&) = default;
    // A view with two bases is assigned twice; the second time finds nothing left to do.
    metaObjectC& operator=(metaObjectC&& source) noexcept {
        moveFrom(source);
        return *this;
    }

    // On a new detached node.
    static metaObjectC createNew(const mzComStringC& key, bool owner = true) {
        return metaObjectC(createKeyedNode(key), owner);
    }
    template<class View>
    static View createNew(bool owner = true) {
        return View(createKeyedNode(classKeyOf<View>()), owner);
    }
};

// A view class that only adds its tag.
template<class Base, keyS Key>
class metaObjTaggedT : public Base {
public:
    using Base::Base;
    static constexpr const char* classKey = Key.text;
};

// The same node as another class. It stays with its owner, unless that is a temporary.
template<class View>
View viewAs(const metaObjectVirtualDataBaseC& view) {
    return View(view.getNode());
}

template<class View>
View viewAs(metaObjectVirtualDataBaseC&& view) {
    View result(view.getNode(), view.isOwner());
    view.setOwner(false);
    return result;
}

metaTreePtrT copyFirstChildInto(const metaObjectVirtualDataBaseC& from, metaObjectVirtualDataBaseC& to);
// Answers with the number of copies, which it lists in `out`.
int32_t copyChildrenInto(const metaObjectVirtualDataBaseC& from, metaObjectVirtualDataBaseC& to, metaNodeListC& out);

// A view on a field, for one whose key is not known in advance or that is a class of its own.
template<class Kind>
class metaObjValueT : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    metaValueOfT<Kind> getValue(bool* found = nullptr) const { return readField<Kind>(getNode(), found); }
    void setValue(const metaValueOfT<Kind>& value) { writeField<Kind>(getNode(), value); }
    operator metaValueOfT<Kind>() const { return getValue(); }
    metaObjValueT& operator=(const metaValueOfT<Kind>& value) {
        setValue(value);
        return *this;
    }
};

// A view on the value's own node.
template<class Kind>
class metaObjValueNodeT : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    Kind getValue(bool* found = nullptr) const { return readValue<Kind>(getNode(), found); }
    void setValue(const Kind& value) { writeValue<Kind>(getNode(), value); }
    operator Kind() const { return getValue(); }
    metaObjValueNodeT& operator=(const Kind& value) {
        setValue(value);
        return *this;
    }
};

using metaObjDoubleC = metaObjValueT<double>;
using metaObjIntC = metaObjValueT<int32_t>;
using metaObjStrC = metaObjValueT<mzComStringC>;
using metaObjKeyC = metaObjValueT<metaKeyValueS>;
using metaObjDoubleNodeC = metaObjValueNodeT<double>;
using metaObjIntNodeC = metaObjValueNodeT<int32_t>;
using metaObjStrNodeC = metaObjValueNodeT<mzComStringC>;
