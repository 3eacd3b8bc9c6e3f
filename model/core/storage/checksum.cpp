/*
 * Computes a CRC-32 over the text that a walk collects from a subtree, stores it before a write
 * and compares it on request. Registration lets the write pass reach writePrepare, which picks the
 * subtree by the same rule as checkCRC.
 */
#include "model/core/storage/checksum.h"

#include "model/core/registry.h"
#include "model/core/storage/crc32.h"
#include "model/core/storage/reference.h"

#include <cmath>

namespace {

const bool registered = registerClass<metaObjectCRCC, metaObjectCustomStorageC>();

// The stored number may have a sign or not; `toInteger` would clamp the upper half.
uint32_t low32Bits(double number) { return std::abs(number) < 0x1p63 ? uint32_t(int64_t(number)) : 0; }

} // namespace

uint32_t subtreeCrc(metaTreePtrT node) {
    metaNodeCompareStorageC isStorage;
    mzComStringC text;
    walkTree(node, true, [&](metaTreePtrT each, std::size_t) {
        // Without a reference the checksum node lies inside the subtree it guards; if it counted,
        // storing the value would alter the checksum.
        if (isStorage.match(each)) return walkE::skip;
        if (each.isNumber())
            text += keyText<"VAL">();
        else
            each.appendCrcText(text);
        return walkE::descend;
    });
    const std::string bytes = text.toStdStringC();
    return crc32(bytes.data(), uint32_t(bytes.size()));
}

bool metaObjectCRCC::checkCRC() const {
    const metaTreePtrT guarded = guardedNode();
    return guarded && subtreeCrc(guarded) == low32Bits(getNumber<"CRCVALUE">());
}

int32_t metaObjectCRCC::writePrepare(uint32_t, metaTreePtrT) {
    const metaTreePtrT guarded = guardedNode();
    if (!guarded) return 0;
    const uint32_t checksum = subtreeCrc(guarded);
    setInt<"CRCTYPE">(0);
    // 0xFFFFFFFF is stored as -1, which low32Bits turns back for checkCRC.
    setInt<"CRCVALUE">(int32_t(checksum));
    return 1;
}

metaTreePtrT metaObjectCRCC::guardedNode() const {
    // A reference whose target is not found also falls back to the parent.
    const metaTreePtrT target = findChild<metaObjectRefC>().getTargetNode();
    return target ? target : getParent();
}
