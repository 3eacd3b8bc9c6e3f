// A node that guards a subtree, that of its reference or else its parent's, with a checksum that every write renews.
// The checksum covers shape, keys and texts; of a number only that it is there, and nothing of a custom storage.
#pragma once

#include "model/core/storage/customStorage.h"

uint32_t subtreeCrc(metaTreePtrT node);

class metaObjectCRCC : public metaObjectCustomStorageC {
public:
    using metaObjectCustomStorageC::metaObjectCustomStorageC;
    static constexpr const char* classKey = "MOCRC";

    // Whether the guarded subtree still has the stored checksum.
    bool checkCRC() const;

    int32_t writePrepare(uint32_t pass, metaTreePtrT root) override;

private:
    metaTreePtrT guardedNode() const;
};
