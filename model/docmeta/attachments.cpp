#include "model/docmeta/attachments.h"

#include "libs/KoraCore/loader/calls/typedCalls.h"
#include "libs/KoraCore/loader/values/path.h"

#include <algorithm>

namespace {

// Of the last piece of the path, with its dot; empty when that has none.
mzComStringC extensionOf(const mzComStringC& path) {
    const int32_t dot = path.findLast(".");
    return dot > std::max(path.findLast("/"), path.findLast("\\")) ? path.mid(uint32_t(dot)) : mzComStringC();
}

// Holds a path in one of the host's objects; empty when the host fails at any piece.
mzIDispatchC hostPathOf(const auto&... pieces) {
    const mzIDispatchC path("tvxtools.pathname");
    mzComVariantC unused;
    const bool whole = (... && (callByNameT(path, "append", callMethod, unused, pieces) == mzOk));
    return whole ? path : mzIDispatchC();
}

// The format manager reads files only, so for as long as this lives the attachment lies in a file beside the target.
class attachmentConverterC {
public:
    attachmentConverterC(mAttachmentC& attachment, const mzComStringC& target) : target_(target) {
        mAttachmentDataC data = attachment.getData();
        if (chooseSource(extensionOf(attachment.getName())) && data.saveFile(source_))
            manager_ = mzIDispatchC("tvxtools.geoformatmgr");
    }
    attachmentConverterC(const attachmentConverterC&) = delete;
    ~attachmentConverterC() {
        if (sourcePath_) sourcePath_.invoke("unlink");
    }

    bool convert(const mzComStringC& format, const mzComStringC& options) const {
        int32_t answer = 0;
        return manager_ &&
               callByNameT(manager_, "convertFile", callMethod, answer, source_, target_, format, options) == mzOk &&
               answer != 0;
    }

private:
    // The file is deleted in the end, so it must not be one that is there already.
    bool chooseSource(const mzComStringC& extension) {
        const mzIDispatchC folderObject = hostPathOf(target_).getPropertyObject("Path");
        mzComStringC folder;
        if (callByNameT(folderObject, {}, callMethod, folder) != mzOk) return false;
        const mzIDispatchC path = hostPathOf(folder, randomFileName("tvx") + extension);
        if (callByNameT(path, "native", callMethod, source_) != mzOk || mzComPathC(source_).exists()) return false;
        sourcePath_ = path;
        return true;
    }

    mzComStringC target_;
    mzComStringC source_;
    mzIDispatchC sourcePath_;
    mzIDispatchC manager_;
};

} // namespace

mAttachmentC::outcomeE mAttachmentC::saveAs(const mzComStringC& target, mzComStringC formatList) {
    if (extensionOf(getName()).compare(extensionOf(target), ignoreCase) == 0)
        return getData().saveFile(target) ? copied : failed;

    const attachmentConverterC converter(*this, target);
    for (mzComStringC format = formatList.takeToken(","); !format.isEmpty(); format = formatList.takeToken(","))
        if (converter.convert(format, {})) return converted;
    return failed;
}

mAttachmentC::outcomeE mAttachmentC::convertTo(const mzComStringC& target, const mzComStringC& format,
                                               const mzComStringC& options) {
    return attachmentConverterC(*this, target).convert(format, options) ? converted : failed;
}

mAttachmentC mAttachmentsC::find(const mzComStringC& ident, const mzComStringC& mimeFilter) const {
    return findChildByKeyIf<mAttachmentC>([&](const mAttachmentC& each) {
        return each.getIdent() == ident && (mimeFilter.isEmpty() || each.getMimeType().contains(mimeFilter));
    });
}
