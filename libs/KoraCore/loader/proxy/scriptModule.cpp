#include "libs/KoraCore/loader/proxy/scriptModule.h"

#include "libs/KoraCore/loader/proxy/proxyFactory.h"
#include "libs/KoraCore/loader/proxy/tearOff.h"

namespace {

const proxyAutoRegisterT<vbsProxyModuleC> vbsRegistration;
const proxyAutoRegisterT<cppProxyModuleC> cppRegistration;

struct moduleTargetC : mzComTearOffIfaceT<mzScriptModulI, vbsProxyModuleC> {
    using mzComTearOffIfaceT::mzComTearOffIfaceT;

    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override {
        return owner_.invokeByName(name, flags, args, result, error);
    }
    mzResult operation1(void* first, void* second) override { return owner_.moduleOperation1(first, second); }
    mzResult operation2(void* argument) override { return owner_.moduleOperation2(argument); }
    mzResult operation3(void* first, void* second) override { return owner_.moduleOperation3(first, second); }
    mzResult symbolTable(mzComPtrC& out) override {
        out = queryAs<mzScriptSymbolTableI>(&owner_);
        return mzOk;
    }
    mzResult operation5(mzComPtrC& out) override {
        out.reset();
        return mzFailed;
    }
};

struct tableTargetC : mzComTearOffIfaceT<mzScriptSymbolTableI, vbsProxyModuleC> {
    using mzComTearOffIfaceT::mzComTearOffIfaceT;

    // One member of the module: whatever name it is called by, the call goes to that member.
    struct proxyTargetS : mzComDispatchBaseC {
        proxyTargetS(mzComStringC member, mzComPtrT<mzIDispatch> target)
            : member(std::move(member)), target(std::move(target)) {}

        mzResult invokeByName(const mzComStringC&, uint32_t flags, const mzComVariantArrayC& args,
                              mzComVariantC& result, mzComPtrT<mzIException>& error) override {
            return target->invokeByName(member, flags, args, result, error);
        }

        const mzComStringC member;
        const mzComPtrT<mzIDispatch> target;
    };

    mzResult lookupSymbol(uint32_t, const mzComStringC& name, void*, mzComPtrT<mzIDispatch>& out) override {
        const auto has = [&](uint32_t kind) { return owner_.hasMember(name, kind); };
        if (!has(callMethod) && !has(callPropertySet) && !has(callPropertyGet)) return mzFailed;
        const mzComPtrT<mzIDispatch> target = queryAs<mzIDispatch>(owner_.getDispatchObject());
        out = target ? new proxyTargetS(name, target) : nullptr;
        return out ? mzOk : mzFailed;
    }
};

} // namespace

mzResult vbsProxyModuleC::queryInterface(const mzIIDS& wanted, mzComPtrC& out) {
    if (answerWithTearOff<moduleTargetC, tableTargetC>(*this, wanted, out)) return out ? mzOk : mzFailed;
    return proxyObjectC::queryInterface(wanted, out);
}

void cppProxyModuleC::ensureScriptObject() {
    if (!scriptObject_) createScriptObject(scriptObject_);
}

mzResult cppProxyModuleC::runCode(const char* text, mzComVariantC& result) {
    ensureScriptObject();
    const mzComPtrT<mzScriptCodeBagI> bag = queryAs<mzScriptCodeBagI>(scriptObject_.get());
    mzComPtrC unit, code;
    mzComPtrT<mzIException> error;
    if (!bag || bag->compile(unit, text, mzComVariantArrayC::of(42), code, error) != mzOk || !code) return mzFailed;
    unit.reset();

    mzComPtrT<mzScriptRuntimeI> runtime;
    if (bag->runtime(runtime) != mzOk || !runtime) return mzFailed;
    mzComPtrT<mzScriptRunI> run;
    runtime->createRun(0, run);
    if (!run) return mzFailed;
    run->setSymbolTable(queryAs<mzScriptSymbolTableI>(getDispatchObject()));
    run->setCode(code);
    if (run->run(1, error) != mzOk) return mzFailed;
    run->getResult(result);
    return mzOk;
}
