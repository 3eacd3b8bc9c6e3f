// The two places where the layer touches native windows: the busy window that shows progress while an application is
// bound, and the CAD system's window as the parent of the host's dialogs.
#pragma once

#include "libs/KoraCore/loader/values/text.h"
#include "libs/platform/platform.h"

namespace KoraCadComm {

// A text in the middle of the foreground window, on the thread that made it. Without a window it does nothing.
class busyWindowC {
public:
    // Shows the text with its first dot.
    explicit busyWindowC(const mzComStringC& text);
    busyWindowC(const busyWindowC&) = delete;
    busyWindowC& operator=(const busyWindowC&) = delete;
    ~busyWindowC();

    static platform::rectangleS centredOn(const platform::rectangleS& reference);

    mzComStringC text() const;
    void setText(const mzComStringC& text);
    void appendDot() { setText(text() + "."); }

private:
    const platform::windowHandle window_;
};

// False when there is no application framework to tell.
bool setUIParentWindow(int64_t window);

} // namespace KoraCadComm
