// The model's list in memory. It grows in blocks of N elements that never move, so a reference to an element holds for
// as long as the array lives. The slots beyond the size keep their objects, and shrinking gives back no memory.
#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

template<class T, std::size_t N = 8>
class metaBlockArrayT {
    template<class Array, class Element>
    struct iteratorT {
        using iterator_category = std::forward_iterator_tag;
        using difference_type = std::ptrdiff_t;
        using value_type = T;
        using pointer = Element*;
        using reference = Element&;

        Element& operator*() const { return array->at(index); }
        iteratorT& operator++() {
            ++index;
            return *this;
        }
        iteratorT operator++(int) { return {array, index++}; }
        bool operator==(const iteratorT&) const = default;

        Array* array;
        std::size_t index;
    };

public:
    using value_type = T;
    using iterator = iteratorT<metaBlockArrayT, T>;
    using const_iterator = iteratorT<const metaBlockArrayT, const T>;

    metaBlockArrayT() = default;
    metaBlockArrayT(std::initializer_list<T> values) {
        for (const T& value : values) pushBack(value);
    }
    metaBlockArrayT(const metaBlockArrayT& other) { appendAll(other); }
    metaBlockArrayT(metaBlockArrayT&& other) noexcept { *this = std::move(other); }

    metaBlockArrayT& operator=(const metaBlockArrayT& other) {
        resize(other.size_);
        for (std::size_t i = 0; i < size_; ++i) at(i) = other.at(i);
        return *this;
    }
    metaBlockArrayT& operator=(metaBlockArrayT&& other) noexcept {
        blocks_ = std::exchange(other.blocks_, {});
        size_ = std::exchange(other.size_, 0);
        return *this;
    }

    std::size_t size() const { return size_; }
    int32_t count() const { return int32_t(size_); }
    bool empty() const { return size_ == 0; }
    std::size_t blockCount() const { return blocks_.size(); }

    // The index is not checked.
    T& at(std::size_t index) { return blocks_[index / N][index % N]; }
    const T& at(std::size_t index) const { return blocks_[index / N][index % N]; }
    T& operator[](std::size_t index) { return at(index); }
    const T& operator[](std::size_t index) const { return at(index); }
    T& back() { return at(size_ - 1); }
    const T& back() const { return at(size_ - 1); }
    T* blockAt(std::size_t block) { return blocks_[block].get(); }

    iterator begin() { return {this, 0}; }
    iterator end() { return {this, size_}; }
    const_iterator begin() const { return {this, 0}; }
    const_iterator end() const { return {this, size_}; }

    // -1 when there is none.
    int32_t indexOf(const T& value) const {
        for (std::size_t i = 0; i < size_; ++i)
            if (at(i) == value) return int32_t(i);
        return -1;
    }

    // The new last element, as its slot was left.
    T& pushBackSlot() {
        provideSlot(size_);
        return at(size_++);
    }
    void pushBack(const T& value) { pushBackSlot() = value; }
    void pushBack(T&& value) { pushBackSlot() = std::move(value); }
    void appendAll(const metaBlockArrayT& other) {
        for (const T& value : other) pushBack(value);
    }
    void insert(std::size_t index, T value) {
        pushBackSlot();
        for (std::size_t i = size_ - 1; i > index; --i) at(i) = std::move(at(i - 1));
        at(index) = std::move(value);
    }

    // Resets no element.
    void resize(std::size_t size) {
        if (size > 0) provideSlot(size);
        size_ = size;
    }
    void clear() { size_ = 0; }
    void removeLast(std::size_t count = 1) { size_ -= count < size_ ? count : size_; }
    void erase(std::size_t index) {
        if (index >= size_) return;
        for (; index + 1 < size_; ++index) at(index) = std::move(at(index + 1));
        --size_;
    }

private:
    void provideSlot(std::size_t index) {
        while (blocks_.size() <= index / N) blocks_.push_back(std::make_unique<T[]>(N));
    }

    std::vector<std::unique_ptr<T[]>> blocks_;
    std::size_t size_ = 0;
};

class metaTreePtrT;
using metaNodeListC = metaBlockArrayT<metaTreePtrT>;
