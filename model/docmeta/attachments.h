// Files that a document carries within it, below any node. The host's format manager converts them on their way out.
// owner(ATTACH(NAME IDENT MIMETYPE ATTDATA) ...)
#pragma once

#include "model/core/lists.h"
#include "model/core/storage/binaryData.h"

class mAttachmentDataC : public metaObjBinDataC {
public:
    using metaObjBinDataC::metaObjBinDataC;
    static constexpr const char* classKey = "ATTDATA";
};

class mAttachmentC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
    static constexpr const char* classKey = "ATTACH";

    enum outcomeE : int32_t { failed = 0, copied = 1, converted = 2 };

    // The file's name, with its extension.
    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    mzComStringC getIdent(bool* found = nullptr) const { return getString<"IDENT">(found); }
    mzComStringC getMimeType(bool* found = nullptr) const { return getString<"MIMETYPE">(found); }
    mAttachmentDataC getData() { return child<mAttachmentDataC>(); }

    bool loadFile(const mzComStringC& path) { return getData().loadFile(path); }
    // Byte for byte to a target with the name's extension. For any other the formats are tried in their order, up to an
    // empty one; commas stand between them.
    outcomeE saveAs(const mzComStringC& target, mzComStringC formatList);
    outcomeE convertTo(const mzComStringC& target, const mzComStringC& format, const mzComStringC& options);
};

class mAttachmentsC : public metaObjKeyContainerTemplateC<mAttachmentC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;

    // The first with the identifier whose MIME type contains the filter.
    mAttachmentC find(const mzComStringC& ident, const mzComStringC& mimeFilter) const;
};
