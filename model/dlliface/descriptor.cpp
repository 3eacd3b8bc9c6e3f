/*
 * Fills in a module's description in the tree behind an mDllIfaceC view. Setting the info writes
 * to the child that getInfo gives, while the two format adders append a new element each time and
 * fill it through one shared helper.
 */
#include "model/dlliface/descriptor.h"

namespace {

// Takes the common base class, so one body serves output and input formats. Name and mode stay
// with the callers, as the mode's key differs between the two.
void describeFormat(mFormatItemC& format, const mzComStringC& group, const mzComStringC& fileExt,
                    const mzComStringC& toolbarBmp, const mzComStringC& description) {
    format.setGroup(group);
    format.setFileExt(fileExt);
    format.setToolbarBmp(toolbarBmp);
    format.setDesc(description);
}

} // namespace

mDllIfaceInfoC mDllIfaceC::setInfo(text name, text version, text description, text date) {
    mDllIfaceInfoC info = getInfo();
    info.setName(name);
    info.setVersion(version);
    info.setDesc(description);
    info.setDate(date);
    return info;
}

mOutFormatItemC mDllIfaceC::addOutFormat(int32_t mode, text name, text group, text fileExt, text toolbarBmp,
                                         text description) {
    mOutFormatItemC format = getOutFormats().add();
    format.setName(name);
    describeFormat(format, group, fileExt, toolbarBmp, description);
    format.setOutMode(mode);
    return format;
}

mIoPairC mDllIfaceC::addIoPair(int32_t mode, text name, text group, text fileExt, text toolbarBmp, text description) {
    mIoPairC pair = getIoPairs().add();
    // The texts and the mode go on the INFMT child, but the caller gets the pair.
    mInFormatItemC format = pair.getInFormat();
    format.setName(name);
    format.setInMode(mode);
    describeFormat(format, group, fileExt, toolbarBmp, description);
    return pair;
}
