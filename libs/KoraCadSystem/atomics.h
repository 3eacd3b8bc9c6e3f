// Atomic read-modify-write operations on plain 32-bit and 64-bit words.
// Each of them is a full barrier.
#pragma once

#include <atomic>
#include <cstdint>
#include <type_traits>

template<class T, int Bits>
concept wordOfBits = sizeof(T) * 8 == Bits;

// The two additions give the new value.
template<wordOfBits<32> T>
T atomicAdd32(T* word, int32_t delta) {
    return std::atomic_ref<T>(*word) += static_cast<T>(delta);
}

template<wordOfBits<64> T>
T atomicAdd64(T* word, int64_t delta) {
    return std::atomic_ref<T>(*word) += static_cast<T>(delta);
}

// True when the word held `expected` and now holds `desired`.
template<wordOfBits<32> T>
bool atomicCompareExchange32(T* word, std::type_identity_t<T> expected, std::type_identity_t<T> desired) {
    return std::atomic_ref<T>(*word).compare_exchange_strong(expected, desired);
}

template<wordOfBits<64> T>
bool atomicCompareExchange64(T* word, std::type_identity_t<T> expected, std::type_identity_t<T> desired) {
    return std::atomic_ref<T>(*word).compare_exchange_strong(expected, desired);
}
