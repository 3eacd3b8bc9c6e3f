#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/loader/proxy/proxyObject.h"
#include "peers/script/luaErrors.h"
#include "peers/script/luaObjects.h"
#include "peers/script/luaState.h"
#include "tests/standIn.h"

namespace {

struct quitterS : proxyClassT<quitterS> {
    static constexpr namesS names{"quitterS"};
    static const proxyMethodEntry members[];

    void exit() { mzThreadC::exitCurrentThread(7); }
};

const proxyMethodEntry quitterS::members[] = {method<&quitterS::exit>("exit"), {}};

int64_t runWithQuitter(void* source) {
    const mzComPtrT<quitterS> quitter = new quitterS;
    const auto run = [&](lua_State* lua) {
        luaL_loadstring(lua, static_cast<std::string*>(source)->c_str());
        pushObject(lua, quitter.get());
        lua_call(lua, 1, 0);
    };
    mzComPtrT<mzIException> error;
    return luaStateC().protect(run, error);
}

using luaThreadExit = standInTestC;

TEST_F(luaThreadExit, aMemberMayEndTheThreadOfItsScript) {
    for (std::string source : {"(...):exit()", "pcall((...).exit)", "coroutine.wrap((...).exit)()"}) {
        mzThreadC thread;
        uint32_t exitCode = 0;
        ASSERT_TRUE(thread.start(runWithQuitter, &source) && thread.join(&exitCode));
        EXPECT_EQ(exitCode, 7u) << source;
    }
}

} // namespace
