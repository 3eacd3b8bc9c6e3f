// Every key is kept once and for good, as the vocabulary of tags is small; a node holds its number.
// Only `keyHandle` may be called without the service's lock.
#pragma once

#include "libs/KoraCore/loader/values/text.h"
#include "peers/KoraMetaApi/stableArray.h"

// 0 is no key, which is not the empty key.
using keyId = uint32_t;
inline constexpr int keyIdBits = 26;

keyId internKey(std::u16string_view text);
keyId internKey(const mzComStringC& text);
std::u16string_view keyText(keyId key);

extern constinit stableArrayT<mzStringHandle, (1u << keyIdBits) - 1> keyHandles;
inline mzStringHandle keyHandle(keyId key) { return key ? keyHandles[key - 1] : nullptr; }
