#include "libs/KoraCore/loader/engine/deadline.h"

#include "libs/platform/platform.h"

#include <algorithm>

void mzComDeadlineC::start(uint64_t timeoutMs) {
    const int64_t now = platform::wallClockMilliseconds();
    const auto longest = uint64_t(INT64_MAX - now);
    endMs_ = now + int64_t(timeoutMs == never ? longest : std::min(timeoutMs, longest));
    expired_ = false;
}

int64_t mzComDeadlineC::remainingMs() {
    const int64_t left = endMs_ - platform::wallClockMilliseconds();
    expired_ = expired_ || left <= 0;
    return expired_ ? 0 : left;
}
