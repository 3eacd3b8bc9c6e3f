#include "peers/KoraCore/faults.h"

#include "peers/KoraCore/permanent.h"

#include <deque>
#include <map>
#include <mutex>

namespace {

// Keyed by plain strings: the getter of the string service asks for its fault too.
struct faultsS {
    std::mutex lock;
    std::map<std::string, mzResult> played;
};

struct journalS {
    std::mutex lock;
    std::deque<mzComStringC> lines;
};

constinit std::atomic<bool> anyPlayed{false};

std::string folded(std::string operation) {
    for (char& each : operation) each = char(foldAscii(uint8_t(each)));
    return operation;
}

mzResult statusOf(std::string operation) {
    auto& faults = permanent<faultsS>();
    const std::lock_guard guard(faults.lock);
    const auto found = faults.played.find(folded(std::move(operation)));
    return found != faults.played.end() ? found->second : mzOk;
}

} // namespace

mzResult playedFault(const char* operation) { return anyPlayed ? statusOf(operation) : mzOk; }

mzResult playedFault(const char* operation, std::string_view subject) {
    return anyPlayed ? statusOf(std::string(operation).append(" ").append(subject)) : mzOk;
}

mzResult playedFault(const char* operation, const mzComStringC& subject) {
    return anyPlayed ? playedFault(operation, subject.toStdString()) : mzOk;
}

void playFault(const char* operation, mzResult status) {
    auto& faults = permanent<faultsS>();
    const std::lock_guard guard(faults.lock);
    if (status == mzOk)
        faults.played.erase(folded(operation));
    else
        faults.played[folded(operation)] = status;
    anyPlayed = !faults.played.empty();
}

void mendAllFaults() {
    auto& faults = permanent<faultsS>();
    const std::lock_guard guard(faults.lock);
    faults.played.clear();
    anyPlayed = false;
}

void journal(const mzComStringC& line) {
    auto& kept = permanent<journalS>();
    const std::lock_guard guard(kept.lock);
    if (kept.lines.size() == journalCapacity) kept.lines.pop_front();
    kept.lines.push_back(line);
}

mzComVariantArrayC takeJournalLines() {
    auto& kept = permanent<journalS>();
    std::unique_lock guard(kept.lock);
    const std::deque<mzComStringC> taken = std::exchange(kept.lines, {});
    guard.unlock();
    mzComVariantArrayC lines;
    for (const mzComStringC& line : taken) lines << line;
    return lines;
}

mzComStringC journalName(const mzIIDS& id) {
    return id.size == 0 ? mzComStringC(id.name().data(), int32_t(id.name().size())) : iidToString(id);
}
