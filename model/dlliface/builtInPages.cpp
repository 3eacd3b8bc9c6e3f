/*
 * Builds the option page for batch export and reads its settings back. Each setting is one
 * constant, which both `fill` and the getters use, so an id cannot differ between writing and
 * reading. `fill` works on a page in a module's options as well as on the detached one that the
 * list of built-in pages keeps, and the getters find theirs by `batchPageId`.
 */
#include "model/dlliface/builtInPages.h"

namespace {

constexpr const char* batchPageId = "OPTPAGEBATCHEXPORT";

struct batchSettingS {
    const char* id;
    const char16_t* label;
    const char* type;
    double byDefault;
};

constexpr batchSettingS batchMode{"batchmode", u"Meldungen im CAD-System unterdr\u00FCcken", "bool", 0};
constexpr batchSettingS restartLimit{"batchrestartlimit", u"Anzahl Teile vor Neustart", "int", 100};
constexpr batchSettingS stepTimeout{"batchtimeout", u"Maximale Verarbeitungszeit f\u00FCr einen Schritt (Sekunden)",
                                    "int", 180};
constexpr batchSettingS allCadFormats{"batchallcadformats", u"Auf alle CAD-Formate anwenden", "bool", 1};

int32_t readBatchSetting(const mDllIfaceOptionsC& options, const batchSettingS& setting) {
    // `viewAs` gives a view that can be changed, on the same node. Copying the options would clone
    // the whole tree if they own it.
    mDllIfaceOptionPageC page = viewAs<mDllIfaceOptionsC>(options).getLocalOptionPages().findPage(batchPageId);
    return toInteger(page.findOptItem(setting.id).getValueDouble());
}

} // namespace

void mDllBatchExportPageC::fill() {
    // The id marks a page as filled. A second call stops here and does not append the applications
    // again.
    if (hasId()) return;
    setModule("KoraTeamcenter112");
    setId(batchPageId);
    setDescription("Batch Export");
    setPriority(0);
    for (const batchSettingS& setting : {batchMode, restartLimit, stepTimeout, allCadFormats}) {
        mDllIfaceOptItemC item = getOrCreateOptItem(setting.id);
        item.setDescription(setting.label);
        item.setType(setting.type);
        item.setGroup({});
        item.setDefault(setting.byDefault);
    }
    // Must follow the loop, which creates this item.
    findOptItem(allCadFormats.id).setHig(1);
    for (const char* application : {"Rookstead", "Hollowfield", "batchconvert"}) getShowInApp().append(application);
}

int32_t mDllBatchExportPageC::getBatchMode(const mDllIfaceOptionsC& options) {
    return readBatchSetting(options, batchMode);
}

int32_t mDllBatchExportPageC::getBatchRestartLimit(const mDllIfaceOptionsC& options) {
    return readBatchSetting(options, restartLimit);
}

int32_t mDllBatchExportPageC::getBatchTimeout(const mDllIfaceOptionsC& options) {
    return readBatchSetting(options, stepTimeout);
}

void mDllIfaceC::addBatchExportPage() { getOptions().getLocalOptionPages().add<mDllBatchExportPageC>().fill(); }

mDllIfaceOptionPageBuildInListS::mDllIfaceOptionPageBuildInListS() {
    auto page = metaObjectC::createNew<mDllBatchExportPageC>();
    page.fill();
    // The move hands over the ownership, so the page's node outlives the local view.
    pages.pushBack(std::move(page));
}

mDllIfaceOptionPageC mDllIfaceOptionPageBuildInListS::getBuildInPage(const mzComStringC& id) {
    for (const mDllIfaceOptionPageC& page : instance()->pages)
        if (page.getId() == id) return page;
    return {};
}
