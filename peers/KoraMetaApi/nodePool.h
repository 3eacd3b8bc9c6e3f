// The memory of all nodes. A node is 40 bytes in a slot that is never given back, and its reference is the slot's index
// with the node's serial: a reader needs no lock to follow a reference, and sees when its node is gone.
#pragma once

#include "libs/KoraMetaApi/metaTreeApi.h"
#include "peers/KoraMetaApi/stableArray.h"

// Written under the service's lock, read with or without it. On x86 both are plain moves.
template<class T>
class publishedT {
public:
    operator T() const { return value_.load(std::memory_order_acquire); }
    T operator=(T value) {
        value_.store(value, std::memory_order_release);
        return value;
    }
    T operator=(const publishedT& other) { return *this = T(other); }

private:
    std::atomic<T> value_{};
};

// The links are indexes of slots.
struct nodeS {
    publishedT<uint32_t> serial; // 0 while the slot is free
    publishedT<uint32_t> keyAndKind;
    publishedT<uint32_t> next, firstChild, previous, lastChild, parent;
    publishedT<int32_t> location;
    publishedT<uint64_t> value;
};

class nodePoolC {
public:
    // Adds slot 0, which stands for no node and stays all zeros.
    void open(uint32_t lastSerial = 0) {
        slots_.grow();
        lastSerial_ = lastSerial;
    }

    nodeS& operator[](uint32_t index) const { return slots_[index]; }

    // 0 for a reference that is stale or was never issued.
    uint32_t indexOf(metaNodeRef reference) const {
        const auto index = uint32_t(reference), serial = uint32_t(reference >> 32);
        return serial != 0 && index < slots_.size() && slots_[index].serial == serial ? index : 0;
    }

    metaNodeRef referenceTo(uint32_t index) const {
        const uint32_t serial = slots_[index].serial;
        return serial != 0 ? metaNodeRef{serial} << 32 | index : 0;
    }

    // A node without key, value or links.
    uint32_t take() {
        if (++lastSerial_ == 0) ++lastSerial_;
        // The serials of one slot only rise, so no reference comes twice. When the count has wrapped, that retires it.
        while (firstFree_ && slots_[firstFree_].value >= lastSerial_) firstFree_ = slots_[firstFree_].lastChild;
        const uint32_t index = firstFree_ ? firstFree_ : slots_.grow();
        nodeS& node = slots_[index];
        firstFree_ = node.lastChild;
        node.keyAndKind = node.next = node.firstChild = node.previous = node.lastChild = node.parent = 0;
        node.location = 0;
        node.value = 0;
        node.serial = lastSerial_;
        return index;
    }

    // A free slot keeps its last serial as its value, and the next free slot as its last child.
    void giveBack(uint32_t index) {
        nodeS& node = slots_[index];
        const uint32_t serial = node.serial;
        node.serial = 0;
        node.value = serial;
        node.lastChild = firstFree_;
        firstFree_ = index;
    }

private:
    stableArrayT<nodeS, 1u << 31> slots_;
    // Apart from what readers look at.
    alignas(64) uint32_t firstFree_ = 0;
    uint32_t lastSerial_ = 0;
};
