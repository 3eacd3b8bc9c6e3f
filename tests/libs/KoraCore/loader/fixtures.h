// What the tests of the framework share: calls whose outcome is easy to compare, the log as lines, and small objects.
#pragma once

#include "libs/KoraCore/loader/calls/exception.h"
#include "libs/KoraCore/loader/proxy/proxyObject.h"
#include "libs/KoraCore/loader/values/log.h"
#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/libs/platform/fixtures.h"
#include "tests/standIn.h"

#include <future>

using namespace std::literals;
using testing::_, testing::ElementsAre, testing::EndsWith, testing::HasSubstr, testing::IsEmpty, testing::StartsWith;

template<class T, class... Args>
mzComPtrT<T> make(Args&&... args) {
    return new T(std::forward<Args>(args)...);
}

inline uint32_t referencesOf(const mzComPtrC& object) {
    object->addRef();
    return object->release();
}

// "|source|description" for each error of the chain.
inline std::string chainOf(const mzComPtrT<mzIException>& error) {
    return exceptionChainText(error, "|").toStdString();
}

struct outcomeS {
    mzResult status = mzOk;
    mzComVariantC value = "left over";
    std::string error;
};

outcomeS invoke(const auto& object, const mzComStringC& name, uint32_t flags, const auto&... args) {
    outcomeS outcome;
    mzComPtrT<mzIException> error;
    outcome.status = object->invokeByName(name, flags, mzComVariantArrayC::of(args...), outcome.value, error);
    outcome.error = chainOf(error);
    return outcome;
}

outcomeS call(const auto& object, const mzComStringC& name, const auto&... args) {
    return ::invoke(object, name, callMethod, args...);
}

inline void logFrom(int32_t level) { standIn().setLogLevel(level, true); }

// "LEVEL TEXT" for each entry since the last reading.
inline std::vector<std::string> logged() {
    std::vector<std::string> lines = takeJournal("log ");
    for (std::string& line : lines) line.erase(0, 4);
    return lines;
}

// This thread serves marshalled calls meanwhile.
auto onAnotherThread(auto work) {
    auto done = std::async(std::launch::async, work);
    while (done.wait_for(0s) != std::future_status::ready) engineProcessEvents(1);
    return done.get();
}

// Its default method gives what it holds.
class holderC : public proxyClassT<holderC> {
public:
    static constexpr namesS names{"holderC"};
    static const proxyMethodEntry members[];

    explicit holderC(mzComVariantC held) : held(std::move(held)) {}
    mzComVariantC get() { return held; }

    mzComVariantC held;
};

inline const proxyMethodEntry holderC::members[] = {method<&holderC::get>(""), property<&holderC::get>("held"), {}};

// Unlike the engine's own, this script variable need not be a reference, nor writable.
struct variableS : defMZCOMWrapperNewT<variableS, mzScriptSymbolRefI> {
    explicit variableS(mzComVariantC held, uint32_t kind = isReference) : held(std::move(held)), kind(kind) {}

    mzResult queryInterface(const mzIIDS& wanted, mzComPtrC& out) override {
        return answerAs<mzIDispatch>(this, wanted, out) ? mzOk : defMZCOMWrapperNewT::queryInterface(wanted, out);
    }
    mzResult invokeByName(const mzComStringC&, uint32_t callFlags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>&) override {
        if (callFlags != callPropertySet) return value(result);
        if (writable) held = args[0];
        return writable ? mzOk : mzFailed;
    }
    mzResult value(mzComVariantC& out) override {
        out = held;
        return mzOk;
    }
    mzResult flags(uint32_t* out) override {
        *out = kind;
        return mzOk;
    }

    mzComVariantC held;
    uint32_t kind;
    bool writable = true;
};

// Takes a class factory's listing.
struct sinkS : defMZCOMWrapperNewT<sinkS, mzIClassSink> {
    mzResult addClass(mzIClassFactory* from, const mzIIDS* classId, const mzComStringC& moduleFile) override {
        EXPECT_EQ(moduleFile.toStdWString(), platform::hostExecutable());
        factory = from;
        names.emplace_back(classId->name());
        return mzFailed;
    }

    mzIClassFactory* factory = nullptr;
    std::vector<std::string> names;
};

// The exit code is -42, of which some systems keep the low byte.
inline bool endedFatally(int status) {
    return testing::ExitedWithCode(-42)(status) || testing::ExitedWithCode(uint8_t(-42))(status);
}

// What a process prints to its standard output before it ends fatally with KORA_BUILD set.
inline std::string lastWordsOf(void (*run)()) {
    useFreshProcess();
    // The new process comes through here as well, and finds the name that this one has chosen.
    const auto fresh = std::filesystem::temp_directory_path() / ("kora-out-" + std::to_string(platform::processId()));
    const std::filesystem::path file = platform::environmentVariable(u"TEST_STDOUT").value_or(fresh.u16string());
    const scopedVariableC output(u"TEST_STDOUT", file.u16string()), build(u"KORA_BUILD", u"0");
    EXPECT_EXIT(std::freopen(file.string().c_str(), "w", stdout) ? run() : void(), endedFatally, "");

    std::string line;
    std::getline(std::ifstream(file), line);
    std::filesystem::remove(file);
    return line;
}
