// The ordered at-exit list: what this module tears down when the process ends, highest priority first and in the order
// of registration among equals. What is registered during or after that run is never run.
#pragma once

#include <cstdint>
#include <vector>

struct atExitEntryS {
    int32_t priority;
    void (*function)();
};

using mzAtExitListC = std::vector<atExitEntryS>;

void registerAtExit(void (*function)(), int32_t priority);

// The runtime calls this at exit.
void runAtExitList() noexcept;

// For running a part of the list early: take it, put the rest back, run the part. What is put back goes in front of
// what was registered in the meantime.
mzAtExitListC takeAtExitList();
void putBackAtExitList(const mzAtExitListC& entries);
// An entry that throws does not keep the next one from running.
void runAtExitEntries(mzAtExitListC entries) noexcept;
