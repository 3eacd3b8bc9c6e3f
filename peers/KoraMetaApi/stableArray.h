// An array that only grows and whose items never move or end, so that they can be read without a lock while one
// thread at a time adds more.
#pragma once

#include <atomic>
#include <cstdint>
#include <new>

template<class Item, uint32_t Limit>
class stableArrayT {
public:
    uint32_t size() const { return size_.load(std::memory_order_acquire); }
    Item& operator[](uint32_t index) const { return blocks_[index / blockSize][index % blockSize]; }

    // Gives the index of a new item that is all zeros.
    uint32_t grow() {
        const uint32_t index = size();
        if (index == Limit) throw std::bad_alloc();
        if (index % blockSize == 0) blocks_[index / blockSize] = new Item[blockSize]{};
        size_.store(index + 1, std::memory_order_release);
        return index;
    }

private:
    static constexpr uint32_t blockSize = 1 << 13;

    Item* blocks_[Limit / blockSize + 1]{};
    std::atomic<uint32_t> size_{0};
};
