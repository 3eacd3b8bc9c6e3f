// Messages and errors reach the user through the host's application framework, never through a window of our own.
// Beside them stand the layer's two operations on texts.
#pragma once

#include "libs/KoraCore/interfaces/objects.h"
#include "libs/KoraCore/loader/values/text.h"

namespace KoraCadComm {

// These are false when the host has no way to show it.
bool displayMessage(const mzComStringC& text);
bool displayException(const mzComPtrT<mzIException>& error);
// The calling thread's last exception, which stays. False also when there is none.
bool displayLastInvokeException();

// 1 when it was converted. Otherwise 0, and `out` is the text as it came.
int32_t convertString(const char* firstCharset, const mzComStringC& text, const char* secondCharset, mzComStringC& out);
mzComStringC formatVersionText(int32_t major, int32_t minor, int32_t revision, int32_t build);

} // namespace KoraCadComm
