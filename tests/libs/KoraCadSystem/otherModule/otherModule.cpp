// A second module in the test's process, with a copy of the library of its own.

#include "libs/KoraCadSystem/atExit.h"
#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/expansion.h"
#include "libs/KoraCadSystem/modules.h"
#include "libs/KoraCadSystem/threadLocal.h"
#include "libs/platform/export.h"

namespace {

struct useCountS : singletonT<useCountS, 0> {
    static constexpr const char* typeName = "struct useCountS";
    mzThreadLocalStorageMgrT<int> count;
};

} // namespace

KORA_EXPORT const char16_t* ownFileName() { return thisModuleFileName(); }

// How often this thread has called since the module's singletons were made; 0 when the start.env is not known.
KORA_EXPORT int useEverything() {
    if (expandLocked(u"$TALVERO", fromStartEnv).starts_with(u'$')) return 0;
    return ++useCountS::instance()->count.value();
}

KORA_EXPORT void runOwnAtExitList() { runAtExitList(); }

// Fit to be an at-exit function and a clean-up function of this module.
KORA_EXPORT void countAtExit() { ++useCountS::instance()->count.value(); }
KORA_EXPORT void countCleanup(void* counter) { ++*static_cast<int*>(counter); }
