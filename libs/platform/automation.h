// Windows only: its automation layer's text `_bstr_t` and error `_com_error`, for code that hands them over as they
// are. It brings the system's macros along, so no header includes it.
#pragma once

#include <comdef.h>
