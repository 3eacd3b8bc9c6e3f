#include "libs/KoraCore/loader/proxy/scriptModule.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

class basicModuleC : public proxyClassT<basicModuleC, vbsProxyModuleC> {
public:
    static constexpr namesS names{"basicModuleC"};
    static const proxyMethodEntry members[];

    mzResult moduleOperation1(void* first, void* second) override { return first && !second ? 11 : 0; }
    mzResult moduleOperation2(void* argument) override { return argument ? 12 : 0; }
    mzResult moduleOperation3(void* first, void* second) override { return first && !second ? 13 : 0; }

    int32_t twice(int32_t number) { return 2 * number; }
    int32_t answer() { return 42; }
};

const proxyMethodEntry basicModuleC::members[] = {
    method<&basicModuleC::twice>("twice"),
    property<&basicModuleC::answer>("readable"),
    propertyWrite<&basicModuleC::twice>("writable"),
    {},
};

// The script runtime, all of its objects in one. It notes its steps, and can fail at one or leave out what it owes.
struct runtimeS : mzComObjectT<mzScriptCodeBagI, mzScriptRuntimeI, mzScriptRunI> {
    mzResult compile(mzComPtrC&, const mzComStringC& text, const mzComVariantArrayC& args, mzComPtrC& code,
                     mzComPtrT<mzIException>&) override {
        EXPECT_EQ(text, "6 * 7");
        result = args[0];
        return step("compile", &code, getControllingUnknown());
    }
    mzResult runtime(mzComPtrT<mzScriptRuntimeI>& out) override {
        return step("runtime", &out, static_cast<mzScriptRuntimeI*>(this));
    }
    mzResult createRun(uint32_t, mzComPtrT<mzScriptRunI>& out) override {
        return step("createRun", &out, static_cast<mzScriptRunI*>(this));
    }
    mzResult setSymbolTable(const mzComPtrT<mzScriptSymbolTableI>&) override { return step("setSymbolTable"); }
    mzResult setCode(const mzComPtrC& code) override { return step(code ? "setCode" : "no code"); }
    mzResult run(uint32_t flags, mzComPtrT<mzIException>&) override { return step(flags == 1 ? "run" : "other flags"); }
    mzResult getResult(mzComVariantC& out) override {
        out = result;
        return step("getResult");
    }

    mzResult step(const std::string& name, mzComPtrC* out = nullptr, mzIUnknown* object = nullptr) {
        steps.push_back(name);
        if (name == faultyStep) return faultStatus;
        if (out) *out = object;
        return mzOk;
    }

    std::string faultyStep;
    mzResult faultStatus = mzOk;
    std::vector<std::string> steps;
    mzComVariantC result;
};

struct codeModuleS : cppProxyModuleC {
    mzResult createScriptObject(mzComPtrC& out) override {
        ++created;
        out = scriptObject;
        return mzOk;
    }

    mzComPtrC scriptObject;
    int created = 0;
};

class scriptModule : public standInTestC {
protected:
    mzComPtrT<mzIDispatch> lookUp(const char* name) {
        mzComPtrT<mzIDispatch> target;
        const mzResult status = mzComPtrT<mzScriptSymbolTableI>(module)->lookupSymbol(0, name, nullptr, target);
        EXPECT_EQ(status, target ? mzOk : mzFailed);
        return target;
    }

    mzComPtrT<basicModuleC> module = make<basicModuleC>();
};

} // namespace

TEST_F(scriptModule, forwardsTheModuleInterfaceToItsOwner) {
    const mzComPtrT<mzScriptModulI> face = module;
    EXPECT_EQ(call(face, "twice", 4).value, 8);
    EXPECT_EQ(face->operation1(this, nullptr), 11u);
    EXPECT_EQ(face->operation2(this), 12u);
    EXPECT_EQ(face->operation3(this, nullptr), 13u);

    mzComPtrT<mzScriptSymbolTableI> table;
    EXPECT_EQ(face->symbolTable(table), mzOk);
    EXPECT_EQ(mzComPtrT<mzIUnknown>(table), module);
    EXPECT_EQ(face->operation5(table), mzFailed);
    EXPECT_FALSE(table);
    EXPECT_EQ(vbsProxyModuleC::classId().name(), "vbsProxyModuleC");
}

TEST_F(scriptModule, aMemberIsLookedUpAsAnObjectThatKeepsTheModuleAlive) {
    EXPECT_FALSE(lookUp("missing"));
    EXPECT_TRUE(lookUp("writable"));
    const mzComPtrT<mzIDispatch> twice = lookUp("TWICE"), readable = lookUp("readable");
    EXPECT_NE(lookUp("TWICE"), twice);

    module.reset();
    EXPECT_EQ(call(twice, "", 2).value, 4);
    EXPECT_EQ(call(twice, "readable", 3).value, 6);
    EXPECT_EQ(invoke(readable, "", callPropertyGet).value, 42);
    EXPECT_EQ(call(readable, "").status, mzNoMember);
}

TEST_F(scriptModule, runsCodeStepByStepAndStopsAtTheFirstFailure) {
    const auto code = make<codeModuleS>();
    mzComVariantC result;
    EXPECT_EQ(code->runCode("6 * 7", result), mzFailed);

    auto* runtime = new runtimeS;
    code->scriptObject = runtime->getControllingUnknown();
    EXPECT_EQ(code->runCode("6 * 7", result), mzOk);
    EXPECT_EQ(result, 42);
    EXPECT_THAT(runtime->steps,
                ElementsAre("compile", "runtime", "createRun", "setSymbolTable", "setCode", "run", "getResult"));

    const std::pair<const char*, mzResult> faults[] = {{"compile", 7},    {"compile", mzOk},   {"runtime", 7},
                                                       {"runtime", mzOk}, {"createRun", mzOk}, {"run", 7}};
    for (const auto& fault : faults) {
        std::tie(runtime->faultyStep, runtime->faultStatus) = fault;
        EXPECT_EQ(code->runCode("6 * 7", result), mzFailed);
        EXPECT_EQ(runtime->steps.back(), fault.first);
    }
    EXPECT_EQ(code->created, 2);
}
