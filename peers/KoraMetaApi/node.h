// One node: its key, its value and its neighbours. Whoever changes a node, or looks at a text or script value, holds a
// `nodeLockC`; all else can be read at any time.
#pragma once

#include "libs/KoraCore/loader/values/variant.h"
#include "peers/KoraMetaApi/keys.h"
#include "peers/KoraMetaApi/nodePool.h"

#include <bit>

extern constinit nodePoolC nodePool;

// One lock for all trees. Script values that were dropped under it end after it is left: their objects may come back
// to the service as they go.
class nodeLockC {
public:
    nodeLockC();
    nodeLockC(const nodeLockC&) = delete;
    ~nodeLockC();
};

enum class valueKindE : uint32_t { none, number, text, scriptValue };

// No node has no key, value or neighbours, and must not be changed.
class nodeC {
public:
    explicit nodeC(uint32_t index = 0) : slot_(&nodePool[index]), index_(index) {}
    static nodeC find(metaNodeRef reference) { return nodeC(nodePool.indexOf(reference)); }
    static nodeC make() { return nodeC(nodePool.take()); }
    // Leaves its neighbours as they are.
    void free() const {
        dropValue();
        nodePool.giveBack(index_);
    }

    explicit operator bool() const { return index_ != 0; }
    bool operator==(const nodeC& other) const { return index_ == other.index_; }
    uint32_t index() const { return index_; }
    metaNodeRef reference() const { return nodePool.referenceTo(index_); }
    nodeS* operator->() const { return slot_; }

    nodeC next() const { return nodeC(slot_->next); }
    nodeC previous() const { return nodeC(slot_->previous); }
    nodeC firstChild() const { return nodeC(slot_->firstChild); }
    nodeC lastChild() const { return nodeC(slot_->lastChild); }
    nodeC parent() const { return nodeC(slot_->parent); }

    keyId key() const { return slot_->keyAndKind & keyMask; }
    void setKey(keyId key) const { slot_->keyAndKind = (slot_->keyAndKind & ~keyMask) | key; }

    valueKindE kind() const { return valueKindE(slot_->keyAndKind >> keyIdBits); }
    // For a value of another kind: 0, the null handle and an empty value.
    double number() const {
        for (;;) {
            const uint32_t before = numbersReplaced_;
            if (kind() != valueKindE::number) return 0;
            const auto number = valueAs<double>();
            if (numbersReplaced_ == before) return number;
        }
    }
    mzStringHandle text() const { return kind() == valueKindE::text ? valueAs<mzStringHandle>() : nullptr; }
    mzComVariantC scriptValue() const;

    void setNumber(double number) const { setValue(valueKindE::number, std::bit_cast<uint64_t>(number)); }
    void setText(mzStringHandle text) const;
    void setText(std::u16string_view text) const;
    void setScriptValue(const mzComVariantC& value) const;

    // Own data are key and value.
    void copyOwnData(nodeC source) const;
    bool hasSameOwnData(nodeC other) const;

private:
    static constexpr uint32_t keyMask = (1u << keyIdBits) - 1;

    template<class T>
    T valueAs() const {
        return std::bit_cast<T>(uint64_t(slot_->value));
    }

    void setKind(valueKindE kind) const { slot_->keyAndKind = key() | uint32_t(kind) << keyIdBits; }
    void setValue(valueKindE newKind, uint64_t bits) const {
        dropValue();
        if (kind() == valueKindE::number && newKind != valueKindE::number) {
            setKind(newKind);
            numbersReplaced_ = numbersReplaced_ + 1;
        }
        slot_->value = bits;
        setKind(newKind);
    }
    void dropValue() const {
        if (kind() > valueKindE::number) releaseValue();
    }
    void releaseValue() const;

    // Tells a reader that the bits it took for a number may be a handle, even if the node holds a number again.
    alignas(64) static inline constinit publishedT<uint32_t> numbersReplaced_;

    nodeS* slot_;
    uint32_t index_;
};
