// The product's dialogs and translated texts. The host draws them, and each call returns when the host does. Texts
// pass through unchanged; a failure gives false or the empty text.
#pragma once

#include "libs/KoraCadComm/apiPtr.h"
#include "libs/KoraCadComm/binding.h"

namespace KoraCadComm {

bool showAbout();
bool showHelp(const mzComStringC& text);
// The chosen file.
mzComStringC openFileDialog(const mzComStringC& first, const mzComStringC& second, const mzComStringC& third);

// The two message boxes don't show their own failure, which would take another one.
void showMessageBox(const mzComStringC& first, const mzComStringC& second, const mzComStringC& third,
                    const mzComStringC& fourth);
// The user's answer.
mzComStringC showTVXMessageBox(const mzComStringC& title, const mzComStringC& text, const mzComStringC& dialogType,
                               const mzComStringC& iconType, const mzComStringC& informativeText,
                               const mzComStringC& detailedText);

mzComStringC translateResourceText(const mzComStringC& text, const mzComStringC& context = getApplicationName());

// Tells the user that a long action is running. Its end always hides it.
class workingDialogC {
public:
    workingDialogC();
    workingDialogC(const workingDialogC&) = delete;
    workingDialogC& operator=(const workingDialogC&) = delete;
    ~workingDialogC();

    void show(const mzComStringC& message) const;
    void hide() const;

private:
    mzComApiPtrT<mzIDispatchC> dialog_;
};

} // namespace KoraCadComm
