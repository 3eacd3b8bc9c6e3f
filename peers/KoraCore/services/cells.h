// What the handles of texts, values and lists point to, and the steps that all services take with a handle.
// A cell has one owner; what it holds is cheap to copy.
#pragma once

#include "libs/KoraCore/loader/values/variant.h"
#include "peers/KoraCore/services/cellMemory.h"
#include "peers/KoraCore/services/sharedText.h"

#include <variant>

struct valueS;
using sharedList = sharedArrayT<valueS>;

struct valueS {
    std::variant<std::monostate, bool, int32_t, double, sharedTextC, sharedList, mzComPtrC> held;
};

template<class Content>
struct cellT {
    static void* operator new(size_t) {
        static_assert(sizeof(Content) <= cellSize);
        return takeCellMemory();
    }
    static void operator delete(void* cell) { giveBackCellMemory(cell); }

    Content content;
};

struct mzStringCellS : cellT<sharedTextC> {};
struct mzVariantCellS : cellT<valueS> {};
struct mzArrayCellS : cellT<sharedList> {};

template<class Cell>
using contentOfT = decltype(Cell::content);

// What the null handle holds. It is never destroyed: handles are in use until the process is gone.
template<class Content>
union emptyContentT {
    constexpr emptyContentT() : content() {}
    ~emptyContentT() {}

    Content content;
};

template<class Content>
inline constinit const emptyContentT<Content> emptyContent;

template<class Cell>
const contentOfT<Cell>& contentOf(const Cell* cell) {
    return cell ? cell->content : emptyContent<contentOfT<Cell>>.content;
}

template<class Cell, class Content = contentOfT<Cell>>
mzResult issue(Cell** out, Content&& content) {
    *out = new Cell{std::forward<Content>(content)};
    return mzOk;
}

// What the cell held ends last, as that may release an object that comes back to the cell.
template<class Cell>
mzResult store(Cell* cell, contentOfT<Cell> content) {
    if (!cell) return mzFailed;
    const auto old = std::exchange(cell->content, std::move(content));
    return mzOk;
}

template<class Cell>
mzResult extend(Cell* cell, typename contentOfT<Cell>::itemSpan added) {
    if (!cell) return mzFailed;
    cell->content.append(added);
    return mzOk;
}

// Puts `added` in the place of `count` items from `start` on.
template<class Cell>
mzResult splice(Cell* cell, size_t start, size_t count, typename contentOfT<Cell>::itemSpan added) {
    const auto items = contentOf(cell).items();
    const auto head = partOf(items, 0, start), removed = partOf(items, start, count);
    contentOfT<Cell> content(head);
    content.append(added);
    content.append(items.subspan(head.size() + removed.size()));
    return store(cell, std::move(content));
}

template<class Cell>
mzResult discard(Cell** cell) {
    delete std::exchange(*cell, nullptr);
    return mzOk;
}

// Into the caller's text or list, which need not have a handle yet.
template<class Wrapper, class Content>
mzResult deliver(Wrapper& out, Content&& content) {
    auto cell = out.handle();
    if (cell) return store(cell, std::forward<Content>(content));
    issue(&cell, std::forward<Content>(content));
    out = Wrapper::adopt(cell);
    return mzOk;
}

template<class T>
mzResult answer(T* out, std::type_identity_t<T> value) {
    *out = value;
    return mzOk;
}

inline std::u16string_view viewOf(std::span<const char16_t> text) { return {text.data(), text.size()}; }
inline std::u16string_view viewOf(mzStringHandle text) { return viewOf(contentOf(text).items()); }
