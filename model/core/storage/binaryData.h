// Bytes in the tree, be it a whole file or a number: "CODE", their count as "SIZE", and as "DATA" a text of six bits a
// character.
#pragma once

#include "model/core/view.h"

#include <string>

class metaObjBinDataC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    int32_t getSize() const { return getInt<"SIZE">(); }
    // Replaces all children of the node.
    void writeBinaryAsText(const void* bytes, uint32_t count, uint32_t code = 0);
    // The number of bytes; -1, with the buffer untouched, when there are none or they do not fit.
    int32_t readBinaryFromText(void* buffer, uint32_t capacity) const;
    // These two answer with the number of bytes, 0 when there are none or more than "SIZE" says.
    int32_t readAsStdString(std::string& out) const;
    int32_t readAsString(mzComStringC& out) const;

    // One that fails leaves the node as it was.
    bool loadFile(const mzComStringC& path);
    // One that fails leaves the file as it was. Data that is empty, or not of the length "SIZE", is not saved.
    bool saveFile(const mzComStringC& path) const;

    // Of the text form, by the engine's helper; empty when that fails.
    mzComStringC getMD5(uint32_t reserved = 0) const;
};
