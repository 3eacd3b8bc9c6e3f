// The road of every script call: invokeByName beside the same call made the plain way and beside the direct call.
// Each figure comes with the number of allocations that one call makes, those of the engine included.

#include "bench/allocations.h"
#include "libs/KoraCore/loader/proxy/proxyObject.h"

#include <benchmark/benchmark.h>

#include <any>
#include <functional>
#include <map>
#include <mutex>

namespace {

// Names like those of a service proxy, beside the two that are called.
const std::vector<std::string>& otherNames() {
    static const std::vector<std::string> names = [] {
        std::vector<std::string> made;
        for (int i = 0; i < 1000; ++i) made.push_back("getProperty" + std::to_string(i));
        return made;
    }();
    return names;
}

class itemC : public proxyClassT<itemC> {
public:
    static constexpr namesS names{"itemC"};
    static const proxyMethodEntry members[];

    [[gnu::noinline]] int32_t getCount() { return ++count_; }
    [[gnu::noinline]] int32_t setQuantity(const mzComStringC&, int32_t quantity) { return count_ += quantity; }
    // The same for the plain way's kind of text.
    [[gnu::noinline]] int32_t setPlainQuantity(const std::u16string&, int32_t quantity) { return count_ += quantity; }

private:
    int32_t count_ = 0;
};

const proxyMethodEntry itemC::members[] = {
    method<&itemC::getCount>("getCount"),
    method<&itemC::setQuantity>("setQuantity"),
    {},
};

// An item with that many members in all.
class wideItemC : public itemC {
public:
    explicit wideItemC(size_t memberCount) {
        // For good, as the member maps know a record by its address.
        static std::map<size_t, classS> classes;
        static std::mutex lock;
        const std::lock_guard guard(lock);
        record_ = &classes.try_emplace(memberCount, memberCount).first->second.record;
    }

    const proxyClassDescriptor& getClassInfo() const override { return *record_; }

private:
    struct classS {
        explicit classS(size_t memberCount) : table(members, members + 2) {
            for (size_t i = 0; table.size() < memberCount; ++i)
                table.push_back(method<&itemC::getCount>(otherNames()[i].c_str()));
            table.push_back({});
            record.methods = table.data();
        }

        std::vector<proxyMethodEntry> table;
        proxyClassDescriptor record = staticClassInfo();
    };

    const proxyClassDescriptor* record_;
};

void lateBound(benchmark::State& state, const char* member, auto... values) {
    const mzComPtrT<mzIDispatch> object = new wideItemC(size_t(state.range()));
    const mzComStringC name = member;
    const mzComVariantArrayC args = mzComVariantArrayC::of(values...);
    mzComVariantC result;
    mzComPtrT<mzIException> error;
    repeat(state, [&] { return object->invokeByName(name, callMethod, args, result, error); });
    if (error) state.SkipWithError("the call failed");
}

void plain(benchmark::State& state, std::u16string name, auto... values) {
    using arguments = std::vector<std::any>;
    const auto folded = [](const auto& text) {
        std::u16string copy(text.begin(), text.end());
        for (char16_t& each : copy) each = foldAscii(each);
        return copy;
    };
    itemC item;
    std::map<std::u16string, std::function<std::any(const arguments&)>> members;
    members[u"getcount"] = [&](const arguments&) { return item.getCount(); };
    members[u"setquantity"] = [&](const arguments& args) {
        return item.setPlainQuantity(std::any_cast<const std::u16string&>(args[0]), std::any_cast<int32_t>(args[1]));
    };
    for (size_t i = 0; members.size() < size_t(state.range()); ++i)
        members[folded(otherNames()[i])] = members[u"getcount"];

    const arguments args{values...};
    std::any result;
    repeat(state, [&] { return &(result = members.at(folded(name))(args)); });
}

void directNoArguments(benchmark::State& state) {
    itemC item;
    repeat(state, [&] { return item.getCount(); });
}

void directTwoArguments(benchmark::State& state) {
    itemC item;
    const mzComStringC unit = "millimetres";
    repeat(state, [&] { return item.setQuantity(unit, 0); });
}

// The floor of a late-bound call: the engine's services alone, reading the two arguments and making the result.
void servicesTwoArguments(benchmark::State& state) {
    itemC item;
    const mzComVariantArrayC args = mzComVariantArrayC::of("millimetres", 0);
    mzComVariantC result;
    repeat(state, [&] {
        mzComStringC unit = mzComStringC::adopt(nullptr);
        args[0].getString(unit);
        return &(result = item.setQuantity(unit, variantToInt(args[1])));
    });
}

void byMemberCount(benchmark::internal::Benchmark* run) { run->ArgName("members")->Arg(4)->Arg(32)->Arg(1000); }

// Each thread calls an object of its own; the CPU time of a call should not grow with their number.
void byThreadCount(benchmark::internal::Benchmark* run) { run->ArgName("members")->Arg(32)->Threads(1)->Threads(16); }

BENCHMARK(directNoArguments);
BENCHMARK_CAPTURE(lateBound, noArguments, "getCount")->Apply(byMemberCount);
BENCHMARK_CAPTURE(plain, noArguments, u"getCount")->Apply(byMemberCount);

BENCHMARK(directTwoArguments);
BENCHMARK(servicesTwoArguments);
BENCHMARK_CAPTURE(lateBound, twoArguments, "setQuantity", "millimetres", 0)->Apply(byMemberCount);
BENCHMARK_CAPTURE(plain, twoArguments, u"setQuantity", std::u16string(u"millimetres"), 0)->Apply(byMemberCount);

BENCHMARK_CAPTURE(lateBound, ownObjects, "setQuantity", "millimetres", 0)->Apply(byThreadCount);
BENCHMARK_CAPTURE(plain, ownObjects, u"setQuantity", std::u16string(u"millimetres"), 0)->Apply(byThreadCount);

} // namespace
