// The factory of character-set converters. It knows the platform's encodings, whose texts carry one byte in each
// character, and "UTF-16", whose texts are what they say.
#include "libs/KoraCore/interfaces/application.h"
#include "libs/platform/platform.h"
#include "peers/KoraCore/components.h"
#include "peers/KoraCore/permanent.h"

namespace {

using maybeText = std::optional<std::u16string>;

bool isPlain(const mzComStringC& charset) { return charset.compare("UTF-16", ignoreCase) == 0; }

maybeText decoded(const mzComStringC& charset, const std::u16string& text) {
    if (isPlain(charset)) return text;
    if (std::any_of(text.begin(), text.end(), [](char16_t each) { return each > 0xFF; })) return std::nullopt;
    return platform::decode(charset.toStdWString(), std::string(text.begin(), text.end()));
}

maybeText encoded(const mzComStringC& charset, const std::u16string& text) {
    if (isPlain(charset)) return text;
    const std::optional<std::string> bytes = platform::encode(charset.toStdWString(), text);
    if (!bytes) return std::nullopt;
    std::u16string carried;
    for (const char byte : *bytes) carried += uint8_t(byte);
    return carried;
}

class converterC final : public defMZCOMWrapperNewT<converterC, mzICharsetConverter> {
public:
    converterC(mzComStringC from, mzComStringC to) : from_(std::move(from)), to_(std::move(to)) {}

    mzResult convert(const mzComStringC& text, mzComStringC& out) override {
        const maybeText plain = decoded(from_, text.toStdWString());
        const maybeText converted = plain ? encoded(to_, *plain) : std::nullopt;
        if (converted) out = mzComStringC(*converted);
        return converted ? mzOk : mzFailed;
    }

private:
    const mzComStringC from_;
    const mzComStringC to_;
};

struct charsetFactoryS final : permanentObjectT<mzICharsetFactory> {
    mzResult converter(const mzComStringC& from, const mzComStringC& to, mzComPtrT<mzICharsetConverter>& out) override {
        const bool known = encoded(from, u"a") && encoded(to, u"a");
        out = known ? new converterC(from, to) : nullptr;
        return out ? mzOk : mzFailed;
    }
};

const bool added = addEngineClass(mzICharsetFactory::iid, [] { return mzComPtrC(&permanent<charsetFactoryS>()); });

} // namespace
