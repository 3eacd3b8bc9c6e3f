// The characters of a text, with the operations of sharedArrayT. A long text is shared by its copies. A short one, as
// names and tags are, lies in the object: copying it is cheaper than counting its owners, and threads share no write.
#pragma once

#include "peers/KoraCore/services/sharedArray.h"

#include <cstdint>

class sharedTextC {
public:
    using itemSpan = std::span<const char16_t>;

    constexpr sharedTextC() = default;
    explicit sharedTextC(itemSpan text) : long_(text.size() > shortCapacity ? text : itemSpan()) {
        if (isShort()) appendShort(text);
    }
    // Of that many NULs.
    explicit sharedTextC(std::size_t count) : long_(count > shortCapacity ? count : 0) {
        if (isShort()) shortSize_ = uint16_t(count);
    }

    std::size_t size() const { return items().size(); }
    itemSpan items() const { return isShort() ? itemSpan(short_, shortSize_) : long_.items(); }
    std::span<char16_t> writable() { return isShort() ? std::span(short_, shortSize_) : long_.writable(); }

    void append(itemSpan added) {
        if (isShort() && shortSize_ + added.size() <= shortCapacity) return appendShort(added);
        if (isShort()) long_.append(items());
        long_.append(added);
    }

private:
    static constexpr std::size_t shortCapacity = 15;

    bool isShort() const { return long_.size() == 0; }

    void appendShort(itemSpan added) {
        for (const char16_t code : added) short_[shortSize_++] = code;
    }

    sharedArrayT<char16_t> long_;
    char16_t short_[shortCapacity]{};
    uint16_t shortSize_ = 0;
};
