#include "ifaces/teamcenter/apps/KoraTeamcenter/session/prx_TcAPI.h"
#include "ifaces/teamcenter/libs/api/operation.h"
#include "libs/KoraCadSystem/threads.h"
#include "tests/ifaces/teamcenter/api/fixtures.h"

namespace {

struct quittingDateS : mzComDispatchBaseC {
    mzResult invokeByName(const mzComStringC&, uint32_t, const mzComVariantArrayC&, mzComVariantC&,
                          mzComPtrT<mzIException>&) override {
        if (!std::exchange(asked, true)) mzThreadC::exitCurrentThread(7);
        return mzOk;
    }
    bool asked = false;
};

using threadExit = teamcenterTestC;

TEST_F(threadExit, isNotTakenForAFailureToReport) {
    const platform::threadFunction lastDeeds[] = {
        [](void*) -> int64_t {
            prx_TcAPI::tvxDateTimeToTcDateTime(mzIDispatchC(mzComPtrT<mzIDispatch>(new quittingDateS)));
            return 0;
        },
        [](void*) -> int64_t {
            try {
                mzThreadC::exitCurrentThread(7);
            } catch (...) {
                operationC("classC", "act").raiseInstead("failed");
            }
        },
    };
    for (const auto lastDeed : lastDeeds) {
        mzThreadC thread;
        uint32_t exitCode = 0;
        ASSERT_TRUE(thread.start(lastDeed, nullptr) && thread.join(&exitCode));
        EXPECT_EQ(exitCode, 7u);
    }
}

} // namespace
