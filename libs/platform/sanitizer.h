// What the compiler's sanitizers need from code that manages memory itself.
// GCC and Clang announce them in different ways.
#pragma once

namespace platform {

// The address sanitizer sees leaks and stale pointers only in blocks that go back to the heap at once.
#if defined(__SANITIZE_ADDRESS__)
inline constexpr bool heapIsWatched = true;
#elif defined(__has_feature)
inline constexpr bool heapIsWatched = __has_feature(address_sanitizer);
#else
inline constexpr bool heapIsWatched = false;
#endif

} // namespace platform
