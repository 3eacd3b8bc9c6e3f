// The MD5 digest of a text in small letters and digits, as the engine's helper computes it.
#pragma once

#include "libs/KoraCore/loader/calls/dispatch.h"

// Empty when the helper fails.
inline mzComStringC textDigest(const mzComStringC& text, int32_t maxLength) {
    const auto args = mzComVariantArrayC::of(text, "abcdefghijklmnopqrstuvwxyz0123456789", maxLength);
    mzComVariantC digest;
    const bool calculated = mzIDispatchC("tvxtools.helpfu").invokeByNameCode("MD5Calculate", args, digest) == mzOk;
    return calculated ? variantToString(digest) : mzComStringC();
}
