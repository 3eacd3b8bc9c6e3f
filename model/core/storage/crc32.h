// The standard CRC-32 of ISO 3309 and IEEE 802.3, which guards stored subtrees and identifies documents.
#pragma once

#include <cstdint>

uint32_t crc32(const void* bytes, uint32_t length);
