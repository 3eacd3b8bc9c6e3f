// The base log records the life cycle of singletons and module clean-ups in the UTF-16 file that the environment
// variable ENABLE_BASELOG names. It needs no engine, singleton or lock, so it works from the first static initialiser
// to the last destructor. A line that cannot be written is lost without a word.
#pragma once

#include <cstdint>
#include <string_view>

enum class singletonEventE : uint32_t { instantiated, destroying, destroyed };

bool baselog_enabled() noexcept;
void baselog_message(std::u16string_view text) noexcept;
// `address` is any address in the singleton's module.
void baselog_singleton_changed(const char* typeName, const void* address, int32_t priority,
                               singletonEventE event) noexcept;
void baselog_global_cleanup(std::u16string_view moduleFileName) noexcept;
