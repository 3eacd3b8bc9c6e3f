// A reference from one node of a document to another. In memory it holds the target's identity; it is written as the
// target's position among the written nodes, so it survives only when its target is written with it.
#pragma once

#include "model/core/storage/binaryData.h"
#include "model/core/storage/customStorage.h"

// An identity of eight bytes or a position of four, the least significant first. 0 is no node.
class mRefTargetPtrC : public metaObjBinDataC {
public:
    using metaObjBinDataC::metaObjBinDataC;
    static constexpr const char* classKey = "REFTRGPTR";
};

class metaObjectRefC : public metaObjectCustomStorageC {
public:
    using metaObjectCustomStorageC::metaObjectCustomStorageC;
    static constexpr const char* classKey = "MOREF";

    void storeTargetPointer(metaTreePtrT target);
    // No node when the target is gone, in another tree, or more than 1000 levels above or below.
    metaTreePtrT getTargetNode(uint32_t reserved = 0) const;
    // Levels count from the reference, downwards; `lowest` is a level above it whatever its sign.
    metaTreePtrT getTargetNodeInRange(int32_t lowest, int32_t highest) const;

    int32_t writePrepare(uint32_t pass, metaTreePtrT root) override;
    metaTreePtrT writeReplace(uint32_t pass, metaTreePtrT root) override;
    int32_t readPrepare(uint32_t pass, metaTreePtrT root) override;
    int32_t readResolve(uint32_t pass, metaTreePtrT root) override;
};
