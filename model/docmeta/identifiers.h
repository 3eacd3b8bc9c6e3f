// Identifiers of limited length, for systems that cannot take a document's name as it is.
#pragma once

#include "model/core/node.h"

// "TVX_", a number that this process has not given before, "_" and the seconds since 1970.
mzComStringC createUniqueId();

// A digest of the subtree as it would be written; empty when there is no node, or the engine's helper fails.
mzComStringC makeNodeHashIdent(metaTreePtrT node, int32_t maxLength);

// The text if it is shorter than the limit; or its letters and digits if they are, and are ten at least; or the node's
// digest; or else "TVX_" and the text's checksum, which makes 14 characters whatever the limit.
mzComStringC makeIdentifier(metaTreePtrT node, const mzComStringC& text, int32_t maxLength);
inline mzComStringC makeIdentifier(const mzComStringC& text, int32_t maxLength) {
    return makeIdentifier({}, text, maxLength);
}
