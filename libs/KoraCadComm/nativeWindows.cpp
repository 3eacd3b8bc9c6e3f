/*
 * Runs the busy window through the platform layer and hands the CAD window to the application
 * framework. When no busy window could be created, `window_` is empty and each later operation
 * checks for that first.
 */
#include "libs/KoraCadComm/nativeWindows.h"

#include "libs/KoraCadComm/hostCalls.h"

namespace KoraCadComm {

busyWindowC::busyWindowC(const mzComStringC& text)
    : window_(platform::createBusyWindow(text.toStdWString(), centredOn(platform::foregroundRectangle()))) {
    appendDot();
}

busyWindowC::~busyWindowC() {
    if (window_) platform::destroyBusyWindow(window_);
}

// Works on half sizes: a reference of 0, 0, 1000, 800 gives left 500 - 75 = 425 and top 400 - 20 =
// 380, so the result is 425, 380, 575, 420.
platform::rectangleS busyWindowC::centredOn(const platform::rectangleS& reference) {
    constexpr int32_t width = 150, height = 40;
    const int32_t left = reference.left + (reference.right - reference.left) / 2 - width / 2;
    const int32_t top = reference.top + (reference.bottom - reference.top) / 2 - height / 2;
    return {left, top, left + width, top + height};
}

mzComStringC busyWindowC::text() const {
    return window_ ? mzComStringC(platform::busyWindowText(window_)) : mzComStringC();
}

void busyWindowC::setText(const mzComStringC& text) {
    if (window_) platform::setBusyWindowText(window_, text.toStdWString());
}

bool setUIParentWindow(int64_t window) {
    const traceFrameC frame("setUIParentWindow", logTrace);
    const mzComPtrT<mzIComAppFramework> framework = getAppFramework();
    if (framework) framework->setParentWindow(window);
    return bool(framework);
}

} // namespace KoraCadComm
