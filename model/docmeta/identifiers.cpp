#include "model/docmeta/identifiers.h"

#include "libs/platform/platform.h"
#include "model/core/storage/crc32.h"
#include "model/core/storage/digest.h"
#include "model/docmeta/document.h"

#include <atomic>

namespace {

constexpr int32_t defaultIdentifierLength = 16;
constexpr uint32_t shortestCleanedText = 10;
constexpr std::size_t checksumDigits = 10;

int64_t signedLength(const mzComStringC& text) { return text.length(); }

mzComStringC lettersAndDigitsOf(const mzComStringC& text) {
    std::u16string characters = text.toStdWString();
    std::erase_if(characters, [](mzComCharC each) { return !each.isLetter() && !each.isDigit(); });
    return mzComStringC(characters);
}

mzComStringC checksumIdentifier(const mzComStringC& text) {
    const std::string bytes = text.toStdStringC();
    const std::string digits = std::to_string(crc32(bytes.data(), uint32_t(bytes.size())));
    return ("TVX_" + std::string(checksumDigits - digits.size(), '0') + digits).c_str();
}

} // namespace

mzComStringC createUniqueId() {
    static constinit std::atomic<int32_t> counter = 0;
    return ("TVX_" + std::to_string(++counter) + "_" + std::to_string(platform::wallClockMilliseconds() / 1000))
        .c_str();
}

mzComStringC makeNodeHashIdent(metaTreePtrT node, int32_t maxLength) {
    const mzComStringC text = metaObjectC(node).toString();
    return text.isEmpty() ? text : textDigest(text, maxLength);
}

mzComStringC makeIdentifier(metaTreePtrT node, const mzComStringC& text, int32_t maxLength) {
    if (signedLength(text) < maxLength) return text;
    mzComStringC cleaned = lettersAndDigitsOf(text);
    if (cleaned.length() >= shortestCleanedText && signedLength(cleaned) < maxLength) return cleaned;
    const mzComStringC digest = makeNodeHashIdent(node, maxLength);
    return digest.isEmpty() ? checksumIdentifier(text) : digest;
}

mzComStringC mDocumentC::getShortIdentifier(int32_t maxLength) const {
    if (maxLength < 0) maxLength = defaultIdentifierLength;
    if (const mzComStringC name = getShortName(); !name.isEmpty()) return makeIdentifier(getNode(), name, maxLength);
    const mzComStringC digest = makeNodeHashIdent(getNode(), maxLength);
    return digest.isEmpty() ? createUniqueId() : digest;
}

mzComStringC mDocumentC::getIdentifierName(int32_t maxLength) const {
    const mzComStringC name = getName();
    const bool fits = maxLength == -1 || signedLength(name) <= maxLength;
    return fits && !name.isEmpty() ? name : getShortIdentifier(maxLength);
}
