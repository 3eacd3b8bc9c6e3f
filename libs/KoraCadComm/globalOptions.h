// The product's global options, which the host's configuration service keeps. Two texts name an option; what they
// mean is up to the host. A failure is shown and reads as an option that is not set.
#pragma once

#include "libs/KoraCadComm/apiPtr.h"

namespace KoraCadComm {

class globalOptionsC {
public:
    globalOptionsC(const mzIDispatchC& config = {}) : config_(config) {}

    mzComVariantC getOption(const mzComStringC& first, const mzComStringC& second,
                            const mzComVariantC& defaultValue) const;
    mzComVariantArrayC getOptionArray(const mzComStringC& first, const mzComStringC& second) const;
    mzComVariantArrayC getOptionKeys(const mzComStringC& first, const mzComStringC& second) const;

private:
    mzComVariantArrayC readList(const char* member, const mzComStringC& first, const mzComStringC& second) const;

    mzComApiPtrT<mzIDispatchC> config_;
};

// As that application sees them; with the empty name, those of the product itself.
globalOptionsC getGlobalOptions(const mzComStringC& appName);

} // namespace KoraCadComm
