#include "model/core/treeService.h"

#include "libs/KoraCadSystem/environment.h"
#include "libs/KoraCadSystem/modules.h"
#include "libs/KoraCore/loader/engine/startupLoader.h"
#include "model/core/node.h"
#include "tests/libs/KoraCore/loader/fixtures.h"

TEST(treeServiceDeathTest, aMissingModuleEndsABuild) {
    const auto run = [] {
        setProgramVariable(u"TALVERO", u"nowhere");
        createEmptyNode();
    };
    EXPECT_EQ(lastWordsOf(run), "Error Load Service:getIMetaTreeApi");
}

TEST(treeServiceDeathTest, aModuleWithoutTheExportEndsABuild) {
    const auto run = [] {
        const auto tests = std::filesystem::path(hostExecutableFileName()).parent_path();
        setProgramVariable(u"TALVERO", (tests / "withoutExport").u16string().c_str());
        if (lookupModuleExport(IMetaTreeApi::moduleName, nullptr, nullptr)) createEmptyNode();
    };
    EXPECT_EQ(lastWordsOf(run), "Error Load Service:getIMetaTreeApi");
}
