// The error objects that travel between module, engine and scripts: a source, a description, a code and a chain of
// inner errors, to which each level adds its context.
#pragma once

#include "libs/KoraCore/loader/engine/refCounted.h"
#include "libs/KoraCore/loader/values/text.h"

class mzComExceptionC : public defMZCOMWrapperNewT<mzComExceptionC, mzIException> {
public:
    mzComExceptionC(mzComStringC source, mzComStringC description, mzComPtrT<mzIException> inner = {})
        : mzComExceptionC(1, std::move(source), std::move(description), std::move(inner)) {}
    mzComExceptionC(uint32_t code, mzComStringC source, mzComStringC description, mzComPtrT<mzIException> inner = {});

    mzResult getSource(mzComStringC& source) override;
    mzResult getDescription(mzComStringC& description) override;
    mzResult getInnerException(mzComPtrT<mzIException>& inner) override;
    // Appends at the end of the chain. An error that would close a ring is refused.
    mzResult appendInnerException(mzIUnknown* inner) override;
    mzResult getCode(uint32_t& code) override;

private:
    uint32_t code_;
    mzComStringC description_;
    mzComStringC source_;
    mzComPtrT<mzIException> inner_;
};

mzComPtrT<mzIException> makeException(const mzComStringC& source, const mzComStringC& description,
                                      const mzComPtrT<mzIException>& inner = {});

// Source and description of each error of the chain, with the separator before each of them.
mzResult formatExceptionChain(const mzComPtrT<mzIException>& error, mzComStringC& out, const mzComStringC& separator);
mzComStringC exceptionChainText(const mzComPtrT<mzIException>& error, const mzComStringC& separator);
// True when there is a text.
bool exceptionText(const mzComPtrT<mzIException>& error, mzComStringC& out, const mzComStringC& separator);
