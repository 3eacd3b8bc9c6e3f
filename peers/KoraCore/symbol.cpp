// "MZSCR.Symbol": a script variable, which carries an argument by reference.
#include "peers/KoraCore/components.h"

#include <mutex>

namespace {

class symbolC : public componentT<symbolC>, public mzScriptSymbolRefI {
public:
    static constexpr namesS names{"symbolC", "MZSCR.Symbol"};
    static const proxyMethodEntry members[];

    // Calls by any other name pass on to the object held, which must not run under this one's call lock.
    symbolC() { setFreeThreaded(); }

    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        return answerAs<mzScriptSymbolRefI>(this, wanted, out) ? mzOk : componentC::queryInterface(wanted, out);
    }
    uint32_t addRef() override { return componentC::addRef(); }
    uint32_t release() override { return componentC::release(); }
    mzResult invokeByName(const mzComStringC& name, uint32_t callFlags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override {
        return componentC::invokeByName(name, callFlags, args, result, error);
    }

    mzResult value(mzComVariantC& out) override {
        out = read();
        return mzOk;
    }
    mzResult flags(uint32_t* out) override {
        *out = isReference;
        return mzOk;
    }

private:
    mzComVariantC read() {
        const std::lock_guard guard(lock_);
        return value_;
    }
    void write(mzComVariantC value) {
        const std::lock_guard guard(lock_);
        std::swap(value_, value);
    }

    std::mutex lock_;
    mzComVariantC value_;
};

const proxyMethodEntry symbolC::members[] = {
    member<&symbolC::read>("", callMethod | callPropertyGet),
    propertyWrite<&symbolC::write>(""),
    {},
};

const bool added = addComponent<symbolC>();

} // namespace
