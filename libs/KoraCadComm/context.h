// Contexts of the host's context service. A call that the host answers for one application runs while a fresh local
// context is active, whose variable "UserApp" says which. Every failure is shown and passed over.
#pragma once

#include "libs/KoraCadComm/apiPtr.h"
#include "libs/KoraCore/loader/values/trace.h"

namespace KoraCadComm {

class contextC {
public:
    contextC(const mzIDispatchC& context = {}) : context_(context) {}

    void activate() const;
    void deactivate() const;
    void addVariable(const mzComStringC& name, const mzComVariantC& value) const;

private:
    mzComApiPtrT<mzIDispatchC> context_;
};

// A new one with every call.
contextC getLocalContext();

// A local context that is active for as long as this object lives.
class activeContextC : public contextC {
public:
    activeContextC() : contextC(getLocalContext()) { activate(); }
    activeContextC(const activeContextC&) = delete;
    activeContextC& operator=(const activeContextC&) = delete;
    ~activeContextC() { deactivate(); }
};

// How an operation of the layer opens its context: it leaves a mark in the trace.
[[nodiscard]] activeContextC enterLocalContext(const codeLocationS& where = callerLocation());

} // namespace KoraCadComm
