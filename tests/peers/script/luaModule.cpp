#include "peers/script/luaModule.h"

#include "libs/KoraCore/loader/calls/dispatch.h"
#include "libs/KoraCore/loader/calls/typedCalls.h"
#include "peers/script/luaErrors.h"
#include "tests/libs/platform/fixtures.h"
#include "tests/standIn.h"

#include <future>

using testing::HasSubstr;

namespace {

struct luaModule : standInTestC {
    mzIDispatchC load(std::string_view source) {
        mzComPtrT<mzIDispatch> loaded;
        const mzResult status = loadLuaModule(mzComStringC(folder.write(u"module.lua", source)), loaded, error);
        EXPECT_EQ(status == mzOk, bool(loaded));
        return loaded;
    }

    scratchFolderC folder;
    mzComVariantC result;
    mzComPtrT<mzIException> error;
};

TEST_F(luaModule, offersItsGlobalsOrItsTable) {
    for (const char* source : {"version = 3 function addUp(a, b) return a + b end",
                               "function hidden() end return {version = 3, addUp = function(a, b) return a + b end}"}) {
        SCOPED_TRACE(source);
        const mzIDispatchC loaded = load(source);
        EXPECT_EQ(invokeWithArgsT(loaded, "addUp", 1, 2), mzComVariantC(3));
        EXPECT_EQ(invokeWithArgsT(loaded, "ADDUP", 2, 2), mzComVariantC(4));
        EXPECT_EQ(loaded.getProperty("Version"), mzComVariantC(3));
        EXPECT_EQ(loaded.getProperty("addUp", result), mzNoMember);
        for (const char* name : {"hidden", "print", "version"})
            EXPECT_EQ(loaded.invoke(name, {}, result, error), mzNoMember) << name;
    }
}

TEST_F(luaModule, reportsTheErrorsOfItsScript) {
    EXPECT_FALSE(load("error('while loading')"));
    EXPECT_THAT(errorText(error), HasSubstr(":1: while loading"));

    result = 1;
    EXPECT_EQ(load("function run() error('while running') end").invoke("run", {}, result, error), mzFailed);
    EXPECT_THAT(errorText(error), HasSubstr(":1: while running"));
    EXPECT_TRUE(result.isEmpty());
}

TEST_F(luaModule, canBeCalledFromWithinItself) {
    const mzIDispatchC loaded = load("function sum(self, n) return n == 0 and 0 or n + self:sum(self, n - 1) end");
    EXPECT_EQ(invokeWithArgsT(loaded, "sum", loaded, 4), mzComVariantC(10));
}

TEST_F(luaModule, servesOtherThreadsOnItsOwn) {
    const mzIDispatchC loaded = load("local n = 0 function count() n = n + 1 return n end");
    auto other = std::async(std::launch::async, [&] { return variantToInt(loaded.invoke("count")); });
    EXPECT_EQ(other.wait_for(std::chrono::milliseconds(20)), std::future_status::timeout);
    EXPECT_EQ(loaded.invoke("count"), mzComVariantC(1));
    while (other.wait_for(std::chrono::seconds(0)) != std::future_status::ready) engineProcessEvents(1);
    EXPECT_EQ(other.get(), 2);
}

} // namespace
