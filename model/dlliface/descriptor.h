// How an interface module describes itself, on a node of the caller's: what it is, the formats it writes and reads, and
// its option pages. root(INFO OUTFMTS(OUTFMT ...) IOPAIRS(IOPAIR(INFMT) ...) OPTIONS(TRANSFEROPTPAGES(OPTPAGE ...)))
#pragma once

#include "model/dlliface/pageList.h"

// Common base of the info, format, pair and options views below. It adds nothing to metaObjectC
// but a type of its own; the two lists and mDllIfaceC don't derive from it.
class mBaseDllC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class mDllIfaceInfoC : public mBaseDllC {
public:
    using mBaseDllC::mBaseDllC;
    static constexpr const char* classKey = "INFO";

    void setName(const mzComStringC& name) { setString<"NAME">(name); }
    void setVersion(const mzComStringC& version) { setString<"VERSION">(version); }
    void setDesc(const mzComStringC& description) { setString<"DESC">(description); }
    // Stored as the text that is given; nothing here parses it or checks its form.
    void setDate(const mzComStringC& date) { setString<"DATE">(date); }
};

// What input and output formats share. It has no classKey: the tag and the key of the mode come
// from the two classes derived from it.
class mFormatItemC : public mBaseDllC {
public:
    using mBaseDllC::mBaseDllC;

    void setName(const mzComStringC& name) { setString<"NAME">(name); }
    void setGroup(const mzComStringC& group) { setString<"GROUP">(group); }
    void setFileExt(const mzComStringC& extension) { setString<"FILEEXT">(extension); }
    void setToolbarBmp(const mzComStringC& bitmap) { setString<"TOOLBARBMP">(bitmap); }
    void setDesc(const mzComStringC& description) { setString<"DESC">(description); }
};

class mInFormatItemC : public mFormatItemC {
public:
    using mFormatItemC::mFormatItemC;
    static constexpr const char* classKey = "INFMT";

    // Input and output formats keep their mode under different keys, so whoever reads a mode must
    // know which kind of format it holds.
    void setInMode(int32_t mode) { setInt<"INMODE">(mode); }
};

class mOutFormatItemC : public mFormatItemC {
public:
    using mFormatItemC::mFormatItemC;
    static constexpr const char* classKey = "OUTFMT";

    void setOutMode(int32_t mode) { setInt<"OUTMODE">(mode); }
};

class mOutFormatItemsC : public metaObjKeyContainerTemplateC<mOutFormatItemC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "OUTFMTS";
};

// The setters for name, mode and the rest are those of the INFMT child, not of the pair, so a
// reader of an IOPAIR has to go one level down.
class mIoPairC : public mBaseDllC {
public:
    using mBaseDllC::mBaseDllC;
    static constexpr const char* classKey = "IOPAIR";

    mInFormatItemC getInFormat() { return child<mInFormatItemC>(); }
};

class mIoPairsC : public metaObjKeyContainerTemplateC<mIoPairC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "IOPAIRS";
};

class mDllIfaceOptionsC : public mBaseDllC {
public:
    using mBaseDllC::mBaseDllC;
    static constexpr const char* classKey = "OPTIONS";

    // The pages in this list follow the rules of mDllIfaceOptionPageListBaseC: they are found by
    // identifier, and addPage refuses a second one with the same identifier.
    mDllIfaceLocalOptionPagesC getLocalOptionPages() { return child<mDllIfaceLocalOptionPagesC>(); }
};

// The view on the root node, from which a module describes itself. The getters hand out views of
// its children, so what is set through them lands in the same tree.
class mDllIfaceC : public metaObjectC {
    using text = const mzComStringC&;

public:
    using metaObjectC::metaObjectC;

    mDllIfaceInfoC getInfo() { return child<mDllIfaceInfoC>(); }
    mOutFormatItemsC getOutFormats() { return child<mOutFormatItemsC>(); }
    mIoPairsC getIoPairs() { return child<mIoPairsC>(); }
    mDllIfaceOptionsC getOptions() { return child<mDllIfaceOptionsC>(); }

    mDllIfaceInfoC setInfo(text name, text version, text description, text date);

    // Each adds one more, whatever is there. They take a format's name, group, file extension, toolbar bitmap and
    // description; what a mode means is the host's business.
    mOutFormatItemC addOutFormatMode0(const auto&... format) { return addOutFormat(0, format...); }
    // The method's name fixes the mode, here OUTMODE(1). The pack must hold five arguments that
    // convert to mzComStringC. A wrong count doesn't compile, but two swapped texts do, since all
    // five have the same type.
    mOutFormatItemC addOutFormatMode1(const auto&... format) { return addOutFormat(1, format...); }
    mOutFormatItemC addOutFormatMode2(const auto&... format) { return addOutFormat(2, format...); }
    mOutFormatItemC addOutFormatMode3(const auto&... format) { return addOutFormat(3, format...); }
    mIoPairC addIoPairMode0(const auto&... format) { return addIoPair(0, format...); }
    // Pairs have no method for mode 1; the modes offered here are 0, 2 and 3.
    mIoPairC addIoPairMode2(const auto&... format) { return addIoPair(2, format...); }
    mIoPairC addIoPairMode3(const auto&... format) { return addIoPair(3, format...); }
    void addBatchExportPage();

private:
    // The mode comes first so that the public templates can pass their whole pack on behind it.
    mOutFormatItemC addOutFormat(int32_t mode, text name, text group, text fileExt, text toolbarBmp, text description);
    mIoPairC addIoPair(int32_t mode, text name, text group, text fileExt, text toolbarBmp, text description);
};
