// The arguments and the result of one script call as a member's adapter sees them, and the exceptions by which a
// member fails.
#pragma once

#include "libs/KoraCore/loader/calls/dispatch.h"

#include <memory>

// With the code 0 the script gets the error as it is; with any other, the call is named in an inner error.
struct proxyExceptionBaseC {
    uint32_t code = 1;
};

// An argument does not fit: the call goes on with the next overload.
struct proxyAutoTypeCastExceptionC : proxyExceptionBaseC {};

struct proxyExecuteExceptionC : proxyExceptionBaseC {
    mzComStringC source;
    mzComStringC description;
};

struct proxyExecuteComExceptionC : proxyExceptionBaseC {
    mzComPtrT<mzIException> error;
};

[[noreturn]] void proxyThrowTypeCastException();
[[noreturn]] void proxyThrowExecuteException(const mzComStringC& description, const mzComStringC& source,
                                             uint32_t code = 1);
[[noreturn]] void proxyThrowExecuteComException(const mzComPtrT<mzIException>& error, uint32_t code = 1);

namespace proxy_helper {

// Stands in for a script variable while a member has it by reference.
class proxyAutoTypeCastRefHelperC {
public:
    virtual ~proxyAutoTypeCastRefHelperC() = default;
    virtual bool bind(const mzComPtrT<mzScriptSymbolRefI>& symbol) = 0;
    virtual bool writeBack() = 0;
};

} // namespace proxy_helper

// One argument, or the result. A read that fails throws proxyAutoTypeCastExceptionC.
class proxyAutoTypeCastC {
public:
    mzComVariantC& value() { return value_; }
    bool isObject() const { return value_.isObject(); }

    // An object is read as its default value. Unless `converting`, the value must already be of the wanted kind.
    mzComStringC toString(bool converting) const;
    int32_t toInt(bool converting) const;
    bool toBool(bool converting) const;
    double toDouble(bool converting) const;
    mzComVariantArrayC toVariantArray(bool converting) const;
    mzComPtrT<mzIDispatch> toDispatchPtr() const;

    void setInt(int32_t result) { value_.setInt(result); }
    void setBool(bool result) { value_.setBool(result); }
    void setString(const mzComStringC& result) { value_.setString(result); }
    void setVariant(const mzComVariantC& result) { value_ = result; }
    void setVariantArray(const mzComVariantArrayC& result) { value_.setArray(result); }
    void setDispatchPtr(const mzComPtrT<mzIDispatch>& result) { value_.setObject(result); }

    // The argument must be a script variable.
    void bindReference(std::unique_ptr<proxy_helper::proxyAutoTypeCastRefHelperC> helper);
    // Writes a bound variable back; false when it refuses the value.
    bool finishReference() { return !reference_ || std::exchange(reference_, nullptr)->writeBack(); }
    void dropReference() { reference_.reset(); }

private:
    mzComVariantC value_ = mzComVariantC::adopt(nullptr);
    std::unique_ptr<proxy_helper::proxyAutoTypeCastRefHelperC> reference_;
};

class proxyAutoParaListC {
public:
    enum modeE { copied, dereferenced, defaultValues };

    proxyAutoParaListC() {}
    explicit proxyAutoParaListC(const mzComVariantArrayC& args);
    ~proxyAutoParaListC() {
        if (!many_) std::destroy_n(few_, count_);
    }

    int32_t count() const { return count_; }
    // The argument that was asked for last, which is the one to blame when no overload fits; -1 before the first.
    int32_t lastIndex() const { return lastIndex_; }
    proxyAutoTypeCastC& operator[](int32_t index) {
        lastIndex_ = index;
        if (index < 0 || index >= count_) proxyThrowTypeCastException();
        return records()[index];
    }
    mzComVariantArrayC toVariantArray(modeE mode = copied);

    // Writes the arguments by reference back in their order. The first that fails ends it and becomes the last index.
    bool finishReferences();
    // An overload that was turned down must leave the script's variables alone.
    void dropReferences();

private:
    proxyAutoTypeCastC* records() { return many_ ? many_.get() : few_; }

    int32_t count_ = 0;
    int32_t lastIndex_ = -1;
    // So that a call allocates nothing for its list, and builds no more records than it has arguments.
    union {
        proxyAutoTypeCastC few_[8];
    };
    std::unique_ptr<proxyAutoTypeCastC[]> many_;
};
