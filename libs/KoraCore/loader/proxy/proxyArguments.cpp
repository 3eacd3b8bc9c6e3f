#include "libs/KoraCore/loader/proxy/proxyArguments.h"

void proxyThrowTypeCastException() { throw proxyAutoTypeCastExceptionC{}; }

void proxyThrowExecuteException(const mzComStringC& description, const mzComStringC& source, uint32_t code) {
    throw proxyExecuteExceptionC{{code}, source, description};
}

void proxyThrowExecuteComException(const mzComPtrT<mzIException>& error, uint32_t code) {
    throw proxyExecuteComExceptionC{{code}, error};
}

namespace {

// An object without a default value must not pass for "", 0 or the empty list. A variable that is not set may.
mzComVariantC defaultValueOf(const mzComVariantC& argument) {
    mzComVariantC value = argument.defaultValue();
    if (value.isEmpty() && !argument.dereferencedFully().isEmpty()) proxyThrowTypeCastException();
    return value;
}

// A value that is already of the wanted kind is its own default value, which spares nearly every call that copy.
template<auto Exact, auto Converting, class T>
T readArgument(const mzComVariantC& argument, bool converting, T out) {
    if ((argument.*Exact)(out) == mzOk) return out;
    const mzComVariantC value = defaultValueOf(argument);
    if ((value.*(converting ? Converting : Exact))(out) != mzOk) proxyThrowTypeCastException();
    return out;
}

using variant = mzComVariantC;

} // namespace

mzComStringC proxyAutoTypeCastC::toString(bool converting) const {
    return readArgument<&variant::getString, &variant::toString>(value_, converting, mzComStringC::adopt(nullptr));
}

int32_t proxyAutoTypeCastC::toInt(bool converting) const {
    int32_t number = 0;
    if (value_.getInt(number) == mzOk) return number;
    const mzComVariantC value = defaultValueOf(value_);
    if (!(converting || value.isInt()) || value.toInt(number) != mzOk) proxyThrowTypeCastException();
    return number;
}

bool proxyAutoTypeCastC::toBool(bool converting) const {
    bool flag = false;
    return value_.getBool(flag) == mzOk ? flag : toInt(converting) != 0;
}

double proxyAutoTypeCastC::toDouble(bool converting) const {
    return readArgument<&variant::getDouble, &variant::toDouble>(value_, converting, 0.0);
}

mzComVariantArrayC proxyAutoTypeCastC::toVariantArray(bool converting) const {
    return readArgument<&variant::getArray, &variant::toArray>(value_, converting, mzComVariantArrayC::adopt(nullptr));
}

mzComPtrT<mzIDispatch> proxyAutoTypeCastC::toDispatchPtr() const {
    mzComPtrT<mzIDispatch> object;
    if (value_.dereferenced().getDispatch(object) != mzOk) proxyThrowTypeCastException();
    return object;
}

void proxyAutoTypeCastC::bindReference(std::unique_ptr<proxy_helper::proxyAutoTypeCastRefHelperC> helper) {
    const mzComPtrT<mzScriptSymbolRefI> symbol = value_.getSymbol();
    if (!symbol || !helper->bind(symbol)) proxyThrowTypeCastException();
    reference_ = std::move(helper);
}

proxyAutoParaListC::proxyAutoParaListC(const mzComVariantArrayC& args) : count_(int32_t(args.count())) {
    if (size_t(count_) > std::size(few_))
        many_ = std::make_unique<proxyAutoTypeCastC[]>(size_t(count_));
    else
        std::uninitialized_default_construct_n(few_, count_);
    for (int32_t i = 0; i < count_; ++i) records()[i].value() = args[uint32_t(i)];
}

mzComVariantArrayC proxyAutoParaListC::toVariantArray(modeE mode) {
    mzComVariantArrayC list;
    for (int32_t i = 0; i < count_; ++i) {
        const mzComVariantC& value = records()[i].value();
        list << (mode == dereferenced ? value.dereferenced() : mode == defaultValues ? value.defaultValue() : value);
    }
    return list;
}

bool proxyAutoParaListC::finishReferences() {
    for (int32_t i = 0; i < count_; ++i) {
        if (records()[i].finishReference()) continue;
        lastIndex_ = i;
        return false;
    }
    return true;
}

void proxyAutoParaListC::dropReferences() {
    for (int32_t i = 0; i < count_; ++i) records()[i].dropReference();
}
