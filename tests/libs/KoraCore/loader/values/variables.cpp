#include "libs/KoraCore/loader/values/variables.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCore/interfaces/environmentServices.h"
#include "libs/KoraCore/loader/engine/refCounted.h"
#include "tests/libs/platform/fixtures.h"
#include "tests/standIn.h"

namespace {

TEST(variables, comeFromTheChosenSources) {
    const scopedVariableC outer(u"KORA_OUTER", u"$(KORA_INNER)/b"), inner(u"KORA_INNER", u"a");
    EXPECT_EQ(resolveVariables("%KORA_OUTER%;$KORA_NONE", fromEverySource), "a/b;$KORA_NONE");
    EXPECT_EQ(resolveVariables("%KORA_OUTER%", fromStartEnv), "%KORA_OUTER%");

    const mzComEnvC variable("KORA_OUTER");
    EXPECT_EQ(variable.value(fromEverySource), "a/b");
    EXPECT_TRUE(variable.isSet(false, fromEverySource));
    EXPECT_EQ(variable.value(fromStartEnv), "");
    EXPECT_FALSE(variable.isSet(true, fromStartEnv));

    const scopedVariableC odd(u"KORA_FILES(x86)", u"c");
    EXPECT_EQ(mzComEnvC("KORA_FILES(x86)").value(fromEverySource), "c");
}

TEST(variables, theResolversFurtherOperationsPassTheirArgumentsOn) {
    struct resolverS : mzComObjectT<mzIResolverService> {
        mzResult resolve(const mzComStringC&, mzComStringC&, uint32_t) override { return mzFailed; }
        mzResult operation2(void* first, void* second) override { return first == this && !second ? 2 : 0; }
        mzResult operation3(void* first, void* second) override { return first == this && !second ? 3 : 0; }
    } resolver;
    EXPECT_EQ(resolverOperation2(&resolver, &resolver, nullptr), 2u);
    EXPECT_EQ(resolverOperation3(&resolver, &resolver, nullptr), 3u);
    EXPECT_EQ(resolverOperation2(resolverService(), nullptr, nullptr), mzFailed);
}

} // namespace
