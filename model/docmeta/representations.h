// A document's geometry in other forms than its own: as a file of another format, or as a mesh (model/mesh).
// GEOMREPS(ALTFMTREP(ALTFMTREPCONTENT(the file's bytes, FMTNAME FMTVERSION FMTOPTIONS FILENAME)) ...)
#pragma once

#include "model/core/geometry/matrix.h"
#include "model/core/lists.h"
#include "model/core/storage/binaryData.h"

class mGeomRepresentationC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    // False when this kind of representation cannot follow.
    virtual bool scale(double factor);
    virtual bool transform(const mMatrixT<4>& matrix);
    virtual void setUnitBase(double unitBase, bool withDocuments);
    // Unbound when there is none.
    virtual metaObjectC getContent() const;

    mzComStringC getContentKey() const { return getContent().getKey(); }
};

class mGeomRepAltFormatContentC : public metaObjBinDataC {
public:
    using metaObjBinDataC::metaObjBinDataC;
    static constexpr const char* classKey = "ALTFMTREPCONTENT";

    mzComStringC getFormatName(bool* found = nullptr) const { return getString<"FMTNAME">(found); }
    void setFormatName(const mzComStringC& name) { setString<"FMTNAME">(name); }
    void setFormatVersion(const mzComStringC& version) { setString<"FMTVERSION">(version); }
    void setFormatOptions(const mzComStringC& options) { setString<"FMTOPTIONS">(options); }
    void setFileName(const mzComStringC& name) { setString<"FILENAME">(name); }
};

// Its file stays as it is when the document is scaled, moved or given another unit.
class mGeomRepAltFormatC : public mGeomRepresentationC {
public:
    using mGeomRepresentationC::mGeomRepresentationC;
    static constexpr const char* classKey = "ALTFMTREP";

    metaObjectC getContent() const override { return findChild<mGeomRepAltFormatContentC>(); }
    // Replaces the content. False, with nothing changed, when the file cannot be read.
    bool setContent(const mzComStringC& path, const mzComStringC& fileName, const mzComStringC& formatName,
                    const mzComStringC& formatVersion, const mzComStringC& formatOptions);
};

class mGeomRepresentationsC : public metaObjListObjectCommonBaseTemplateC<mGeomRepresentationC> {
public:
    using metaObjListObjectCommonBaseTemplateC::metaObjListObjectCommonBaseTemplateC;
    static constexpr const char* classKey = "GEOMREPS";

    // True even when some cannot follow.
    bool scaleAll(double factor);
    bool transformAll(const mMatrixT<4>& matrix);
    void setUnitBaseAll(double unitBase, bool withDocuments);

    mGeomRepresentationC findByContentKey(const mzComStringC& key) const;
    // In any letter case.
    mGeomRepAltFormatC findAltFormat(const mzComStringC& formatName) const;
};
