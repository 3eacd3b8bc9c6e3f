// Filing parts and reading a structure, called by name as a script does, each beside the same requests sent on the
// client directly. The figures are per part or line, so they stay level where the cost is linear.
//
// The stand-in server lives in this process, and the client keeps every object that it has seen: what the module keeps
// is the difference between the two roads' `keptBytes`. That files are streamed shows in the `peakGrowth` of the whole
// process while a large one goes up and down.

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/localFiles.h"
#include "ifaces/teamcenter/libs/api/startUp.h"
#include "libs/KoraCore/loader/calls/typedCalls.h"
#include "peers/teamcenter/client/fccProxy.h"
#include "peers/teamcenter/client/savedqueryService.h"
#include "peers/teamcenter/client/structuremanagementService.h"
#include "peers/teamcenter/control.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <malloc.h>
#include <random>

namespace {

using namespace Teamcenter::Services;
using Teamcenter::control;

// A fresh server, a login and a local file.
struct siteS {
    siteS() {
        [[maybe_unused]] static const bool started = (initCore(), true);
        control("reset");
        api = new prx_TcAPI;
        api->connect("alice", "wonderland", "", "", "", "http://teamcenter.example/tc");
        std::ofstream(filePath) << std::string(1024, 'x');
    }
    ~siteS() {
        api->logout();
        std::filesystem::remove(filePath);
    }

    mzIDispatchC stub(const char* name) const {
        return mzIDispatchC(api).getPropertyObject("Stubs").getPropertyObject(name);
    }
    template<class Service>
    Service& service() const {
        return *Service::getService(api->getConnection());
    }

    mzComPtrT<prx_TcAPI> api;
    const std::string filePath =
        (std::filesystem::temp_directory_path() / ("part" + std::to_string(std::random_device()()))).string();
};

int64_t heapInUse() {
    const auto heap = mallinfo2();
    return int64_t(heap.uordblks + heap.hblkhd);
}

// `work` answers how many of the parts or lines it has really done.
void measure(benchmark::State& state, auto work) {
    const int64_t count = state.range(0), requests = control("count").integer(), bytes = heapInUse();
    for (auto _ : state)
        if (work() != count) state.SkipWithError("The work was not done.");
    const auto each = [count](int64_t total) { return double(total) / double(count); };
    state.counters["keptBytes"] = each(heapInUse() - bytes);
    state.counters["requests"] = each(control("count").integer() - requests);
    state.counters["each"] = {double(count), benchmark::Counter::kIsRate | benchmark::Counter::kInvert};
}

// Each run needs a server of its own.
void runOncePerSite(benchmark::internal::Benchmark* family) {
    family->Iterations(1)->Repetitions(5)->ReportAggregatesOnly()->Unit(benchmark::kMillisecond);
}

std::string partId(int64_t number) { return std::to_string(500'000 + number); }

bool filePart(const siteS& site, const std::string& itemId) {
    const auto listOfOne = [](const scriptDictionaryC& element) {
        return arrayWith(std::array{element}, std::identity());
    };
    const auto file = dictionaryWith({{"clientId", "file"},
                                      {"fileName", "part.prt"},
                                      {"namedReferencedName", "Model"},
                                      {"filePath", site.filePath.c_str()}});
    const auto dataset =
        dictionaryWith({{"name", "part.prt"}, {"type", "CADModel"}, {"datasetFileInfos", listOfOne(file)}});
    return invokeWithArgsT(site.stub("CadDatamanagementService"), "createOrUpdatePart",
                           dictionaryWith({{"itemId", itemId.c_str()}, {"name", "Part"}}, textCompare),
                           dictionaryWith({{"revisionId", "A"}}, textCompare), listOfOne(dataset), false)
        .isObject();
}

bool plainFilePart(const siteS& site, const std::string& itemId) {
    const Cad::FileInput file{.clientId = "file", .fileName = "part.prt", .namedReferencedName = "Model"};
    const Cad::PartInput part{.clientId = "part",
                              .item = {.itemId = itemId, .name = "Part"},
                              .revision = {.revisionId = "A"},
                              .datasets = {{.name = "part.prt", .type = "CADModel", .files = {file}}}};
    const auto response = site.service<Cad::DatamanagementService>().createOrUpdateParts({part}, false);
    const commit2008C& commit = response.output.at(0).datasets.at(0).commits.at(0);
    const Cad::FileTicket& ticket = commit.tickets.at(0);

    std::map<std::string, int> failures;
    Teamcenter::Soa::Client::FccProxy().uploadFiles({{ticket.ticket, site.filePath}}, failures);
    const commit2006C uploaded{commit.dataset, commit.createNewVersion, {{ticket.file, ticket.ticket}}};
    return site.service<Core::FilemanagementService>().commitDatasetFiles({uploaded}).getPartialErrors().empty();
}

template<auto FileOne>
void fileParts(benchmark::State& state) {
    const siteS site;
    measure(state, [&] {
        int64_t filed = 0;
        for (int64_t i = 0; i < state.range(0); ++i) filed += FileOne(site, partId(i));
        return filed;
    });
}
BENCHMARK(fileParts<filePart>)->Name("fileParts")->Arg(100)->Arg(1000)->Arg(10'000)->Apply(runOncePerSite);
BENCHMARK(fileParts<plainFilePart>)->Name("plainFileParts")->Arg(100)->Arg(1000)->Arg(10'000)->Apply(runOncePerSite);

// The most that the process has had in memory since `forgetPeak`.
int64_t peakMemory() {
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word && word != "VmHWM:";) {
    }
    int64_t kibibytes = 0;
    status >> kibibytes;
    return kibibytes << 10;
}

// Free memory goes back to the system first, since using it again would not show.
bool forgetPeak() {
    malloc_trim(0);
    return bool(std::ofstream("/proc/self/clear_refs") << 5 << std::flush);
}

bool haveSameBytes(const std::filesystem::path& first, const std::filesystem::path& second) {
    std::ifstream one(first, std::ios::binary), other(second, std::ios::binary);
    using bytesC = std::istreambuf_iterator<char>;
    return std::equal(bytesC(one), bytesC(), bytesC(other), bytesC());
}

void upAndDown(const siteS& site, const std::filesystem::path& target) {
    if (!filePart(site, partId(0))) return;
    const std::string uid = control("find", {{"type", "ImanFile"}}).list().back().text();
    mzComVariantArrayC found;
    invokeWithArgsT(site.stub("DatamanagementService"), "getObjectsByUID", mzComVariantArrayC::of(uid.c_str()))
        .getArray(found);
    const mzIDispatchC files = site.stub("FilemanagementService");
    invokeWithArgsT(files, "downloadFileToDisk", invokeWithArgsT(files, "getFileReadTicket", found[0]),
                    target.parent_path().c_str(), target.filename().c_str());
}

// Two copies as well, but of a file that is held whole: what `peakGrowth` would look like.
void wholeUpAndDown(const siteS& site, const std::filesystem::path& target) {
    for (const std::filesystem::path& source : {std::filesystem::path(site.filePath), target}) {
        std::string bytes(file_size(source), '\0');
        std::ifstream(source, std::ios::binary).read(bytes.data(), std::ssize(bytes));
        std::ofstream(target, std::ios::binary) << bytes;
    }
}

// The argument is the file's size in MiB.
template<auto UpAndDown>
void largeFile(benchmark::State& state) {
    const siteS site;
    const std::filesystem::path target = site.filePath + ".back";
    std::mt19937_64 random;
    std::vector<uint64_t> mebibyte(1 << 17);
    for (std::ofstream file(site.filePath, std::ios::binary); file && file.tellp() < state.range(0) << 20;) {
        std::generate(mebibyte.begin(), mebibyte.end(), std::ref(random));
        file.write(reinterpret_cast<const char*>(mebibyte.data()), 1 << 20);
    }

    const bool measurable = forgetPeak();
    const int64_t before = peakMemory();
    for (auto _ : state) UpAndDown(site, target);
    state.counters["peakGrowth"] = {double(peakMemory() - before), {}, benchmark::Counter::kIs1024};
    state.SetBytesProcessed(state.range(0) << 21);
    if (!measurable) state.SkipWithError("The peak of memory cannot be reset.");
    if (!haveSameBytes(site.filePath, target)) state.SkipWithError("The file did not come back.");
    std::filesystem::remove(target);
}
BENCHMARK(largeFile<upAndDown>)->Name("largeFile")->Arg(16)->Arg(256)->Apply(runOncePerSite);
BENCHMARK(largeFile<wholeUpAndDown>)->Name("plainLargeFile")->Arg(16)->Arg(256)->Apply(runOncePerSite);

// Every line has a part of its own.
mzComPtrT<prx_TcItemRevision> addAssembly(const siteS& site, int64_t lineCount) {
    Teamcenter::messageC children;
    for (int64_t i = 0; i < lineCount; ++i) children.append(control("addItem", {{"id", partId(i)}, {"name", "Part"}}));
    control("addStructure",
            {{"parent", control("addItem", {{"id", "top"}, {"name", "Assembly"}})}, {"children", children}});
    const mzComVariantC item = invokeWithArgsT(site.stub("DatamanagementService"), "getItemById", "top");
    return variantToProxyPtr<prx_TcItem>(item)->getRevision("A");
}

// Half of the time goes into the settings file, which the query for a line's item loads twice.
void readStructure(benchmark::State& state) {
    const siteS site;
    const auto assembly = addAssembly(site, state.range(0));
    measure(state, [&] {
        mzComVariantArrayC parts;
        invokeWithArgsT(site.stub("CadStructuremanagementService"), "getReferencedParts", assembly, false)
            .getArray(parts);
        return int64_t(parts.count());
    });
}
BENCHMARK(readStructure)->Arg(100)->Arg(1000)->Arg(10'000)->Apply(runOncePerSite);

void plainReadStructure(benchmark::State& state) {
    const siteS site;
    const Cad::OpenInput assembly{.itemRevision = addAssembly(site, state.range(0))->getItemRevisionAutoPtr()};
    auto& data = site.service<Core::DatamanagementService>();
    auto& queries = site.service<Query::SavedqueryService>();
    const auto property = [&](const modelObjectC& object, const char* name) {
        data.getProperties({object}, {name});
        return object->getProperty(name);
    };
    measure(state, [&] {
        const modelObjectC top =
            site.service<Cad::StructuremanagementService>().openStructure({assembly}).output.at(0).topLine;
        benchmark::DoNotOptimize(property(top, "bl_is_precise"));
        modelObjectsC parts;
        for (const modelObjectC& line : property(top, "bl_all_child_lines")->getModelObjectArrayValue()) {
            // The module reloads a saved query before every run.
            const auto query = queries.getSavedQueries().output.at(0).query;
            data.unload({query});
            data.load({query->getUid()});
            const Query::QueryInput search{.query = query,
                                           .entries = {"ItemId_EQUAL"},
                                           .values = {property(line, "bl_item_item_id")->getStringValue()}};
            parts.push_back(data.load(queries.executeSavedQueries({search}).output.at(0).uids).getPlainObjs().at(0));
        }
        return int64_t(parts.size());
    });
}
BENCHMARK(plainReadStructure)->Arg(100)->Arg(1000)->Arg(10'000)->Apply(runOncePerSite);

} // namespace
