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
    // Here and below, positions and counts are clamped to the array.
    itemSpan items(std::size_t start, std::size_t count = std::dynamic_extent) const {
        start = std::min(start, size());
        return items().subspan(start, std::min(count, size() - start));
    }

    std::span<Item> writable() {
        if (!block_) return {};
        if (isShared()) *this = sharedArrayT(items());
        return {block_->items(), block_->size};
    }

    // Here and below, `added` may lie in this array.
    void append(itemSpan added) {
        if (block_ && !isShared() && added.size() <= block_->capacity - block_->size)
            place(added);
        else if (!added.empty())
            *this = sharedArrayT(std::max(2 * size(), leastGrowth) + added.size(), {items(), added});
    }

    void replace(std::size_t start, std::size_t count, itemSpan added) {
        const itemSpan head = items(0, start);
        const itemSpan tail = items(head.size() + items(start, count).size());
        *this = sharedArrayT(head.size() + added.size() + tail.size(), {head, added, tail});
    }

private:
    static constexpr std::size_t leastGrowth = 4;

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
