#include "libs/KoraCore/interfaces/environmentServices.h"

#include "libs/KoraCadSystem/expansion.h"
#include "libs/platform/export.h"
#include "peers/KoraCore/permanent.h"
#include "peers/KoraCore/services/cells.h"

#include <optional>

struct mzEnvCellS : cellT<sharedTextC> {};

namespace {

class envServiceC final : public permanentObjectT<mzIEnvService> {
    using handle = mzEnvHandle;

    // A reference that no source knows stays as written.
    static std::optional<std::u16string> valueOf(handle variable, uint32_t sources) {
        const std::u16string name(viewOf(contentOf(variable).items()));
        if (name.find(u'%') != name.npos) return std::nullopt;
        const std::u16string reference = u'%' + name + u'%';
        const std::u16string value = expandLocked(reference, sources);
        return value != reference ? std::optional(value) : std::nullopt;
    }

    mzResult create(const mzComStringC& name, handle* out) override { return issue(out, contentOf(name.handle())); }
    mzResult releaseHandle(handle variable) override { return discard(&variable); }

    mzResult value(handle variable, uint32_t sources, mzComStringC& out) override {
        const auto text = valueOf(variable, sources);
        return text ? deliver(out, sharedTextC(*text)) : mzFailed;
    }
    mzResult isSet(handle variable, bool mayBeEmpty, uint32_t sources, bool* out) override {
        const auto text = valueOf(variable, sources);
        return answer(out, text && (mayBeEmpty || !text->empty()));
    }
};

class resolverServiceC final : public permanentObjectT<mzIResolverService> {
    mzResult resolve(const mzComStringC& text, mzComStringC& out, uint32_t sources) override {
        return deliver(out, sharedTextC(expandLocked(viewOf(text.handle()), sources)));
    }
};

} // namespace

KORA_EXPORT void getEnvService(void** slot) { handOutService(permanent<envServiceC>(), slot); }
KORA_EXPORT void getResolverService(void** slot) { handOutService(permanent<resolverServiceC>(), slot); }
