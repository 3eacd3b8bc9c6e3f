#include "libs/KoraCore/loader/calls/exception.h"

namespace {

mzComPtrT<mzIException> innerOf(const mzComPtrT<mzIException>& error) {
    mzComPtrT<mzIException> inner;
    error->getInnerException(inner);
    return inner;
}

} // namespace

mzComExceptionC::mzComExceptionC(uint32_t code, mzComStringC source, mzComStringC description,
                                 mzComPtrT<mzIException> inner)
    : code_(code), description_(std::move(description)), source_(std::move(source)), inner_(std::move(inner)) {}

mzResult mzComExceptionC::getSource(mzComStringC& source) {
    source = source_;
    return mzOk;
}

mzResult mzComExceptionC::getDescription(mzComStringC& description) {
    description = description_;
    return mzOk;
}

mzResult mzComExceptionC::getInnerException(mzComPtrT<mzIException>& inner) {
    inner = inner_;
    return mzOk;
}

mzResult mzComExceptionC::appendInnerException(mzIUnknown* inner) {
    if (inner_) return inner_->appendInnerException(inner);
    // This is the end of the chain, so two chains that share any error share this one.
    const mzComPtrT<mzIException> added = queryAs<mzIException>(inner);
    for (mzComPtrT<mzIException> each = added; each; each = innerOf(each))
        if (each.get() == this) return mzFailed;
    inner_ = added;
    return mzOk;
}

mzResult mzComExceptionC::getCode(uint32_t& code) {
    code = code_;
    return mzOk;
}

mzComPtrT<mzIException> makeException(const mzComStringC& source, const mzComStringC& description,
                                      const mzComPtrT<mzIException>& inner) {
    return new mzComExceptionC(source, description, inner);
}

mzResult formatExceptionChain(const mzComPtrT<mzIException>& error, mzComStringC& out, const mzComStringC& separator) {
    if (!error) return mzFailed;
    mzComStringC text;
    for (mzComPtrT<mzIException> each = error; each; each = innerOf(each)) {
        mzComStringC source, description;
        each->getSource(source);
        each->getDescription(description);
        text += separator + source + separator + description;
    }
    out = std::move(text);
    return mzOk;
}

mzComStringC exceptionChainText(const mzComPtrT<mzIException>& error, const mzComStringC& separator) {
    mzComStringC text;
    formatExceptionChain(error, text, separator);
    return text;
}

bool exceptionText(const mzComPtrT<mzIException>& error, mzComStringC& out, const mzComStringC& separator) {
    out = exceptionChainText(error, separator);
    return !out.isEmpty();
}
