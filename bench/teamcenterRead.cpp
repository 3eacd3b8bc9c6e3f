// Loading objects by UID and reading a property of each, as a script does it, beside the same requests made on the
// client directly. Both use one connection to the stand-in server, which answers without a network in between.

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "ifaces/teamcenter/libs/api/startUp.h"
#include "peers/teamcenter/control.h"

#include <benchmark/benchmark.h>

namespace {

using Teamcenter::control;
using Teamcenter::Services::Core::DatamanagementService;

// Times fetching objects by UID, with or without reading each one's name, through typed client
// calls and through calls by name. `site` fills the server and logs in on first use; both roads
// then take their UIDs from it and pass their work to `repeat`, which checks the result once
// before timing. The largest run asks for this many objects, so the site makes as many.
constexpr int64_t mostObjects = 10'000;

struct siteS {
    siteS() {
        initCore();
        for (int64_t i = 0; i < mostObjects; ++i) {
            const std::string number = std::to_string(500'000 + i);
            // The server's answer to `addItem` is the new object's UID, kept in the order of
            // making.
            uids.push_back(control("addItem", {{"id", number}, {"name", "Hexagon bolt " + number}}).text());
        }
        api = new prx_TcAPI;
        api->connect("alice", "wonderland", "", "", "", "http://teamcenter.example/tc");
    }

    std::vector<std::string> uids;
    mzComPtrT<prx_TcAPI> api;
};

const siteS& site() {
    // Made on the first call and never deleted, so no logout or release runs while the process is
    // ending.
    static const siteS& theSite = *new siteS;
    return theSite;
}

// `work` gives the number of objects that it got.
void repeat(benchmark::State& state, int64_t expected, auto work) {
    // This first run is not timed. It proves that the work gets its objects, and it takes whatever
    // is only done once out of both the time and the request count.
    if (int64_t(work()) != expected) return state.SkipWithError("objects are missing");
    const int64_t before = control("count").integer();
    for (auto _ : state) benchmark::DoNotOptimize(work());
    state.counters["requests"] = {double(control("count").integer() - before), benchmark::Counter::kAvgIterations};
    // Counts the objects asked for, not those that came back: with one UID repeated 10'000 times,
    // that is 10'000 a round although `expected` is 1.
    state.SetItemsProcessed(state.iterations() * state.range());
}

// `count` must not exceed `mostObjects`, or the range would run past the end.
std::vector<std::string> firstUids(int64_t count) { return {site().uids.begin(), site().uids.begin() + count}; }

void client(benchmark::State& state, bool reading) {
    const std::vector<std::string> uids = firstUids(state.range());
    DatamanagementService& service = *DatamanagementService::getService(site().api->getConnection());
    const std::string name = "object_name";
    repeat(state, state.range(), [&] {
        const ServiceData loaded = service.load(uids);
        if (!reading) return loaded.getPlainObjs().size();
        // Counting the names that are not empty makes a failed read show as a missing object.
        size_t named = 0;
        for (const modelObjectC& object : loaded.getPlainObjs())
            named +=
                !service.getProperties({object}, {name}).getPlainObjs()[0]->getProperty(name)->getStringValue().empty();
        return named;
    });
}

void callAsScript(benchmark::State& state, const std::vector<std::string>& uids, int64_t distinct, bool reading) {
    const mzIDispatchC service = site().api->getStubContainer()->getDatamanagementService();
    // Names and arguments are converted before the rounds, so the timing covers the calls and not
    // the making of their arguments.
    const mzComStringC load = "getObjectsByUID", read = "getProperty";
    const mzComVariantArrayC loadArguments = mzComVariantArrayC::of(scriptTextsOf(uids));
    const mzComVariantArrayC readArguments = mzComVariantArrayC::of("object_name");
    repeat(state, distinct, [&] {
        // A new array per round, so the proxies of the last round are released before the next
        // load.
        mzComVariantArrayC proxies;
        service.invoke(load, loadArguments).getArray(proxies);
        if (!reading) return proxies.count();
        uint32_t named = 0;
        for (uint32_t i = 0, count = proxies.count(); i < count; ++i)
            named += !variantToString(proxies[i].toIDispatchC().invoke(read, readArguments)).isEmpty();
        return named;
    });
}

void script(benchmark::State& state, bool reading) {
    callAsScript(state, firstUids(state.range()), state.range(), reading);
}

void scriptWithOneUidRepeated(benchmark::State& state) {
    // The list holds copies of one UID, and the load has to answer with a single proxy; otherwise
    // the benchmark is skipped with an error.
    callAsScript(state, std::vector(size_t(state.range()), site().uids[0]), 1, true);
}

void byObjectCount(benchmark::internal::Benchmark* run) {
    run->ArgName("objects")->Arg(1)->Arg(100)->Arg(mostObjects)->Unit(benchmark::kMicrosecond);
}

BENCHMARK_CAPTURE(client, load, false)->Apply(byObjectCount);
BENCHMARK_CAPTURE(script, load, false)->Apply(byObjectCount);
BENCHMARK_CAPTURE(client, loadAndRead, true)->Apply(byObjectCount);
BENCHMARK_CAPTURE(script, loadAndRead, true)->Apply(byObjectCount);
BENCHMARK(scriptWithOneUidRepeated)->Apply(byObjectCount);

} // namespace
