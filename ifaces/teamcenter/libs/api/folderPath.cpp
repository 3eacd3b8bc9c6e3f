#include "ifaces/teamcenter/libs/api/folderPath.h"

mzComStringC splitFolderPath(const mzComStringC& path, mzComStringC& element) {
    const std::u16string whole = path.toStdWString();
    std::u16string_view rest = whole;
    while (rest.starts_with(u'/')) rest.remove_prefix(1);

    std::u16string name;
    while (!rest.empty() && rest != u"\\") {
        const bool escaped = rest[0] == u'\\';
        const char16_t character = rest[escaped ? 1 : 0];
        rest.remove_prefix(escaped ? 2 : 1);
        if (character == u'/' && !escaped) break;
        name += character;
    }
    element = mzComStringC(name);
    return mzComStringC(rest);
}

mzComStringC escapeFolderPathElement(mzComStringC name) { return name.replace("\\", "\\\\").replace("/", "\\/"); }
