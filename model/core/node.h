// The handle of one node of the meta tree. It is copied freely and owns nothing; each operation is one call of the
// service, and on no node, or a deleted one, answers no node, false, 0 or the empty text.
#pragma once

#include "libs/KoraCore/loader/values/variant.h"
#include "model/core/treeService.h"

class metaTreePtrT {
    using api = IMetaTreeApi;

public:
    constexpr metaTreePtrT() = default;
    constexpr explicit metaTreePtrT(metaNodeRef reference) : reference_(reference) {}

    // The node that an operation of the service answers with.
    template<auto Operation>
    static metaTreePtrT from(const auto&... args) {
        return metaTreePtrT(askMetaTree<Operation, metaNodeRef>(args...));
    }

    metaNodeRef reference() const { return reference_; }
    bool isValid() const { return reference_ != 0; }
    explicit operator bool() const { return isValid(); }
    bool operator==(const metaTreePtrT&) const = default;

    bool hasKey() const { return ask<&api::hasKey, int32_t>(); }
    bool isString() const { return ask<&api::isString, int32_t>(); }
    bool isNumber() const { return ask<&api::isNumber, int32_t>(); }
    bool isVariant() const { return ask<&api::isVariant, int32_t>(); }
    mzComStringC getKey() const { return fill<&api::getKey, mzComStringC>(); }
    // For loops, which use one text for all their nodes.
    void readKey(mzComStringC& out) const { call<&api::getKey>(out); }
    mzComStringC getString() const { return fill<&api::getString, mzComStringC>(); }
    double getDouble() const { return ask<&api::getNumber, double>(); }
    mzComVariantC getVariant() const { return fill<&api::getVariant, mzComVariantC>(); }

    void setKey(const mzComStringC& key) const { call<&api::setKey>(key); }
    void setString(const mzComStringC& value) const { call<&api::setString>(value); }
    void setDouble(double value) const { call<&api::setNumber>(value); }
    void setInt(int32_t value) const { call<&api::setInt>(uint32_t(value)); }
    void setVariant(const mzComVariantC& value) const { call<&api::setVariant>(value); }
    void copyOwnData(metaTreePtrT source) const { call<&api::copyOwnData>(source.reference_); }

    uint64_t getIdentity() const { return ask<&api::nodeIdentity, uint64_t>(); }
    uint32_t getSerial() const { return ask<&api::nodeSerial, uint32_t>(); }
    int32_t getLocation() const { return ask<&api::nodeKind, int32_t>(); }
    void appendCrcText(mzComStringC& text) const { call<&api::nodeCrcText>(text); }
    // As it is, without the storages' passes.
    mzComStringC treeText(bool single = true, int32_t options = 0) const {
        return fill<&api::treeText, mzComStringC>(single, options);
    }

    metaTreePtrT getParent() const { return from<&api::parent>(reference_); }
    metaTreePtrT getTopNode() const { return from<&api::topNode>(reference_); }
    metaTreePtrT firstChild() const { return from<&api::firstChild>(reference_); }
    metaTreePtrT nextSibling() const { return from<&api::nextSibling>(reference_); }
    metaTreePtrT previousSibling() const { return from<&api::previousSibling>(reference_); }
    metaTreePtrT getFirstSibling() const { return from<&api::firstOfList>(reference_); }
    metaTreePtrT nthOfList(uint32_t index) const { return from<&api::nthOfList>(reference_, index); }
    uint32_t listLength() const { return ask<&api::listLength, uint32_t>(); }

    bool compareValues(metaTreePtrT other, int32_t mode = 1) const {
        return ask<&api::compareValues, int32_t>(other.reference_, mode);
    }
    bool compareTrees(metaTreePtrT pattern, int32_t mode = 1) const {
        return ask<&api::compareTrees, int32_t>(pattern.reference_, mode);
    }

    metaTreePtrT copyNodeShallow() const { return from<&api::copyNodeShallow>(reference_); }
    metaTreePtrT copyNode() const { return from<&api::copyNode>(reference_); }
    metaTreePtrT copyList() const { return from<&api::copyList>(reference_); }
    metaTreePtrT copyInto(metaTreePtrT source, int32_t flag = 1) const {
        return from<&api::copyInto>(reference_, source.reference_, flag);
    }
    metaTreePtrT createChild(const mzComStringC& key, int32_t position = -1) const {
        return from<&api::createChild>(reference_, key, position);
    }

    // A detached node brings its following siblings along, and with `appendTo` any node does. False when refused.
    bool appendTo(metaTreePtrT parent) const { return call<&api::appendList>(parent.reference_); }
    bool insertBefore(metaTreePtrT other) const { return call<&api::insertBefore>(other.reference_); }
    bool insertAfter(metaTreePtrT other) const { return call<&api::insertAfter>(other.reference_); }
    bool linkAfter(metaTreePtrT other) const { return call<&api::linkAfter>(other.reference_); }
    // Makes `value` the first child.
    bool attachValue(metaTreePtrT value) const { return value.call<&api::attachValue>(reference_); }

    metaTreePtrT detach() const { return from<&api::unlink>(reference_); }
    void deleteChildren() const { call<&api::deleteChildren>(); }
    void destroy() { std::exchange(*this, {}).call<&api::deleteTree>(); }

private:
    template<auto Operation>
    bool call(auto&&... args) const {
        return callMetaTree<Operation>(reference_, args...);
    }

    template<auto Operation, class Answer>
    Answer ask(auto... args) const {
        return askMetaTree<Operation, Answer>(reference_, args...);
    }

    template<auto Operation, class Answer>
    Answer fill(auto... args) const {
        Answer answer = Answer::adopt(nullptr);
        call<Operation>(args..., answer);
        return answer;
    }

    metaNodeRef reference_ = 0;
};

template<>
struct std::hash<metaTreePtrT> {
    std::size_t operator()(metaTreePtrT node) const noexcept { return node.reference(); }
};

// New nodes are detached, and the caller's until they are linked into a tree.
metaTreePtrT createKeyNode(const mzComStringC& key);
metaTreePtrT createKeyedNode(const mzComStringC& key);
metaTreePtrT createIntNode(int32_t value);
metaTreePtrT createNumberNode(double value);
metaTreePtrT createStringNode(const mzComStringC& value);
metaTreePtrT createVariantNode(const mzComVariantC& value);
metaTreePtrT createEmptyNode();
// As it stands in the text, without the storages' pass.
metaTreePtrT parseTree(const mzComStringC& text);

inline uint32_t metaTreeChangeCounter() { return askMetaTree<&IMetaTreeApi::changeCounter, uint32_t>(); }

// Whether the node is `top` or lies below it.
bool isWithin(metaTreePtrT node, metaTreePtrT top);

// Owns a detached list, which it deletes unless it is handed on.
class metaNodeChainC {
public:
    metaNodeChainC() = default;
    explicit metaNodeChainC(metaTreePtrT list) : first_(list) {}
    metaNodeChainC(metaNodeChainC&& other) noexcept : first_(other.release()), last_(other.last_) {}
    ~metaNodeChainC();

    metaTreePtrT first() const { return first_; }
    // For a chain that began empty: adds one detached node, and tells the one added last.
    void add(metaTreePtrT node);
    metaTreePtrT last() const { return last_; }
    // The first node, or none when the parent does not take the list.
    metaTreePtrT appendTo(metaTreePtrT parent);
    metaTreePtrT release() { return std::exchange(first_, {}); }

private:
    metaTreePtrT first_;
    metaTreePtrT last_;
};
