/*
 * Attaches the bytes of an outside file to a feature, beside a record of its format, version and
 * bare name, and reads them back as text.
 */
#include "model/3d/features/foreignData.h"

namespace {

mzComStringC foreignFileName(const mzComStringC& path) {
    const int32_t slash = path.findLast("/");
    // The backslash counts only where there is no slash: C:\dir\x.stp has its last one at 6, so
    // the name starts at 7.
    return path.mid(uint32_t((slash >= 0 ? slash : path.findLast("\\")) + 1));
}

} // namespace

int loadForeignData(m3dFeatGenC& feature, const mzComStringC& formatName, const mzComStringC& formatVersion,
                    const mzComStringC& path) {
    auto data = metaObjectC::createNew<m3dFeatForeignDataC>();
    if (!feature.isValid() || !data.loadFile(path)) return 0;

    m3dFeatForeignInfoC info = getForeignInfo(feature);
    info.setFormatName(formatName);
    info.setFormatVersion(formatVersion);
    info.setFileName(foreignFileName(path));
    // Earlier data goes first, so that the feature doesn't gather several.
    feature.removeChild<m3dFeatForeignDataC>();
    data.setOwner(false);
    feature.appendChild(data.getNode());
    return 1;
}

mzComStringC getForeignDataText(m3dFeatGenC& feature) {
    mzComStringC text;
    getForeignData(feature).readAsString(text);
    return text;
}
