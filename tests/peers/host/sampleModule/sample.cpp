// A module built like the real one, with a member for each thing that a script call can meet.
#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/loader/calls/exception.h"
#include "libs/KoraCore/loader/engine/engine.h"
#include "libs/KoraCore/loader/proxy/proxyFactory.h"

#include <cstdio>
#include <stdexcept>

namespace {

class namedC : public proxyClassT<namedC> {
public:
    static constexpr namesS names{"namedC"};
    static const proxyMethodEntry members[];

    namedC() { ++living_; }
    ~namedC() override {
        --living_;
        if (announcesEnd_) std::printf("%s ends\n", name_.toStdString().c_str());
    }

    mzComStringC name() const { return name_; }
    void setName(const mzComStringC& name) { name_ = name; }
    mzComStringC kindOfList(const mzComVariantArrayC&) const { return "list"; }
    int32_t living() const { return living_; }
    void announceEnd() { announcesEnd_ = true; }

private:
    static inline std::atomic<int32_t> living_{0};
    mzComStringC name_ = "unnamed";
    bool announcesEnd_ = false;
};

const proxyMethodEntry namedC::members[] = {
    property<&namedC::name>("Name"),
    propertyWrite<&namedC::setName>("Name"),
    property<&namedC::name>(""),
    method<&namedC::kindOfList>("kindOf"),
    property<&namedC::living>("Living"),
    method<&namedC::announceEnd>("announceEnd"),
    {},
};

class sampleC : public proxyClassT<sampleC, namedC> {
public:
    static constexpr namesS names{"sampleC", "test.sample"};
    static const proxyMethodEntry members[];

    mzComVariantC echo(const mzComVariantC& value) const { return value; }
    mzComStringC typeOf(const mzComVariantC& value) const { return value.typeName(); }
    int32_t unitsOf(const mzComStringC& text) const { return int32_t(text.length()); }
    int32_t countArguments(proxyAutoParaListC& args) const { return args.count(); }
    int32_t add(int32_t a, int32_t b) const { return a + b; }
    int32_t addThree(int32_t a, int32_t b, int32_t c) const { return a + b + c; }
    mzComStringC kindOfInt(int32_t) const { return "int"; }
    mzComStringC kindOfText(const mzComStringC&) const { return "string"; }
    mzComStringC greet(const mzComStringC& whom) const { return name() + " greets " + whom; }
    void raise(int32_t& counter, int32_t step) const { counter += step; }

    mzComPtrT<mzIDispatch> child() const { return child_; }
    void setChild(const mzComPtrT<mzIDispatch>& child) { child_ = child; }
    mzComPtrT<mzIDispatch> spawn() const { return new namedC; }
    mzComPtrT<mzIException> withoutMembers() const { return makeException("", ""); }

    void fail(int32_t code) const { proxyThrowExecuteException("out of paper", "sampleC::fail", uint32_t(code)); }
    void failWithChain() const {
        proxyThrowExecuteComException(new mzComExceptionC(77, "printer", "jammed", makeException("tray", "open")), 0);
    }
    void failInCpp() const { throw std::runtime_error("not for scripts"); }
    int32_t broken() const { proxyThrowExecuteException("no reading", "sampleC::Broken", 0); }

    int32_t thread() const { return int32_t(getCurrentThreadId()); }
    // A call that comes back from this object's thread to the child's.
    mzComVariantC childThread() const { return mzIDispatchC(child_).invoke("thread"); }

private:
    mzComPtrT<mzIDispatch> child_;
};

const proxyMethodEntry sampleC::members[] = {
    method<&sampleC::echo>("echo"),
    method<&sampleC::typeOf>("typeOf"),
    method<&sampleC::unitsOf>("unitsOf"),
    method<&sampleC::countArguments>("countArguments"),
    method<&sampleC::add>("add"),
    method<&sampleC::addThree>("add"),
    method<&sampleC::kindOfInt>("kindOf"),
    method<&sampleC::kindOfText>("kindOf"),
    method<&sampleC::greet>(""),
    method<&sampleC::raise>("raise"),
    property<&sampleC::child>("Child"),
    propertyWrite<&sampleC::setChild>("Child"),
    method<&sampleC::spawn>("spawn"),
    method<&sampleC::withoutMembers>("withoutMembers"),
    method<&sampleC::fail>("fail"),
    method<&sampleC::failWithChain>("failWithChain"),
    method<&sampleC::failInCpp>("failInCpp"),
    property<&sampleC::broken>("Broken"),
    method<&sampleC::thread>("thread"),
    member<&sampleC::thread>("callingThread", callMethod | memberAnyThread),
    method<&sampleC::childThread>("childThread"),
    {},
};

const proxyAutoRegisterT<sampleC> registration;

const struct moduleStartS {
    moduleStartS() {
        mzComPtrT<mzIComEngine> engine;
        getEngine(engine);
    }
} moduleStart;

} // namespace
