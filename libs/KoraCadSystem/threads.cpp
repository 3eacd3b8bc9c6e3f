#include "libs/KoraCadSystem/threads.h"

mzThreadC::mzThreadC(const mzThreadC& other)
    : handle_(other.handle_ ? platform::duplicateThread(other.handle_) : nullptr), id_(other.id_) {}

bool mzThreadC::start(platform::threadFunction function, void* argument) {
    if (handle_) return false;
    handle_ = platform::startThread(function, argument, id_);
    return hasHandle();
}

bool mzThreadC::join(uint32_t* exitCode) {
    if (!handle_) return false;
    const uint32_t code = platform::waitForThread(handle_);
    if (exitCode) *exitCode = code;
    close();
    return true;
}

bool mzThreadC::terminate() {
    if (id_ == 0 || !handle_) return false;
    platform::terminateThread(handle_);
    return true;
}

void mzThreadC::close() {
    if (handle_) platform::closeThread(handle_);
    handle_ = nullptr;
}
