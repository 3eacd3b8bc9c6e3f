// A timeout measured against the wall clock. Once seen expired it stays so, even when the clock is set back.
#pragma once

#include <cstdint>

class mzComDeadlineC {
public:
    static constexpr uint64_t never = 4294967295;

    explicit mzComDeadlineC(uint64_t timeoutMs) { start(timeoutMs); }

    void start(uint64_t timeoutMs);
    bool isExpired() { return remainingMs() == 0; }
    int64_t remainingMs();

private:
    int64_t endMs_;
    bool expired_;
};
