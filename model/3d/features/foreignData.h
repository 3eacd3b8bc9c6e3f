// A file of another system that a feature carries along: FEATINFO(FMTNAME FMTVERSION FILENAME) tells what it is, and
// FEATDATA holds its bytes.
#pragma once

#include "model/3d/features/feature.h"
#include "model/core/storage/binaryData.h"

class m3dFeatForeignInfoC : public m3dBaseObjC {
public:
    using m3dBaseObjC::m3dBaseObjC;
    static constexpr const char* classKey = "FEATINFO";

    void setFormatName(const mzComStringC& name) { setString<"FMTNAME">(name); }
    void setFormatVersion(const mzComStringC& version) { setString<"FMTVERSION">(version); }
    void setFileName(const mzComStringC& name) { setString<"FILENAME">(name); }
};

class m3dFeatForeignDataC : public metaObjBinDataC, public m3dBaseObjC {
public:
    using metaObjBinDataC::metaObjBinDataC;
    static constexpr const char* classKey = "FEATDATA";
};

inline m3dFeatForeignInfoC getForeignInfo(m3dFeatGenC& feature) { return feature.child<m3dFeatForeignInfoC>(); }
inline m3dFeatForeignDataC getForeignData(m3dFeatGenC& feature) { return feature.child<m3dFeatForeignDataC>(); }

// 1 for success. A file that can't be read changes nothing.
int loadForeignData(m3dFeatGenC& feature, const mzComStringC& formatName, const mzComStringC& formatVersion,
                    const mzComStringC& path);
inline int saveForeignData(m3dFeatGenC& feature, const mzComStringC& path) {
    return getForeignData(feature).saveFile(path);
}
mzComStringC getForeignDataText(m3dFeatGenC& feature);
