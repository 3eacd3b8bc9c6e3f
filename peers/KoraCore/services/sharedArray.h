// The storage of texts and lists: a run of items in one block, which copies share until one of them is changed.
// Copies may be used on different threads. Old items are destroyed only after a change is complete, because an item's
// destructor may come back to the same array.
#pragma once

#include <algorithm>
#include <atomic>
#include <cstddef>
#include <memory>
#include <span>
#include <utility>

template<class Item>
class sharedArrayT {
public:
    using itemSpan = std::span<const Item>;

    constexpr sharedArrayT() = default;
    explicit sharedArrayT(itemSpan items) : sharedArrayT(items.size(), {items}) {}
    // Of that many empty items.
    explicit sharedArrayT(std::size_t count) : sharedArrayT(count, {}) {
        if (block_) std::uninitialized_value_construct_n(block_->items(), block_->size = count);
    }
    sharedArrayT(const sharedArrayT& other) : block_(other.block_) {
        if (block_) block_->owners.fetch_add(1, std::memory_order_relaxed);
    }
    sharedArrayT(sharedArrayT&& other) noexcept : block_(std::exchange(other.block_, nullptr)) {}
    ~sharedArrayT() {
        if (!block_ || (isShared() && block_->owners.fetch_sub(1, std::memory_order_acq_rel) > 1)) return;
        std::destroy_n(block_->items(), block_->size);
        ::operator delete(block_);
    }

    sharedArrayT& operator=(sharedArrayT other) noexcept {
        std::swap(block_, other.block_);
        return *this;
    }

    std::size_t size() const { return block_ ? block_->size : 0; }
    itemSpan items() const { return block_ ? itemSpan(block_->items(), block_->size) : itemSpan(); }

    std::span<Item> writable() {
        if (!block_) return {};
        if (isShared()) *this = sharedArrayT(items());
        return {block_->items(), block_->size};
    }

    // `added` may lie in this array.
    void append(itemSpan added) {
        if (block_ && !isShared() && added.size() <= block_->capacity - block_->size)
            place(added);
        else if (!added.empty())
            *this = sharedArrayT(std::max(2 * (size() + added.size()), leastCapacity), {items(), added});
    }

private:
    static constexpr std::size_t leastCapacity = 4;

    struct blockS {
        Item* items() { return reinterpret_cast<Item*>(this + 1); }

        std::atomic<std::size_t> owners;
        std::size_t size;
        std::size_t capacity;
    };

    sharedArrayT(std::size_t capacity, std::initializer_list<itemSpan> pieces) {
        static_assert(alignof(Item) <= alignof(blockS));
        if (capacity == 0) return;
        block_ = new (::operator new(sizeof(blockS) + capacity * sizeof(Item))) blockS{1, 0, capacity};
        for (const itemSpan piece : pieces) place(piece);
    }

    bool isShared() const { return block_->owners.load(std::memory_order_acquire) > 1; }

    void place(itemSpan added) {
        std::uninitialized_copy_n(added.data(), added.size(), block_->items() + block_->size);
        block_->size += added.size();
    }

    blockS* block_ = nullptr;
};

// Start and count are clamped to the items.
template<class Item>
std::span<const Item> partOf(std::span<const Item> items, std::size_t start, std::size_t count = std::dynamic_extent) {
    start = std::min(start, items.size());
    return items.subspan(start, std::min(count, items.size() - start));
}
