// The option page that this module brings along, the settings of batch exports, and the process's list of such pages.
#pragma once

#include "libs/KoraCadSystem/singleton.h"
#include "model/dlliface/descriptor.h"

class mDllBatchExportPageC : public mDllIfaceOptionPageC {
public:
    using mDllIfaceOptionPageC::mDllIfaceOptionPageC;

    // Makes a page without an identifier this one. Values that its items have already are kept.
    void fill();

    // What the user has chosen, or else the page's default; 0 without the page.
    static int32_t getBatchMode(const mDllIfaceOptionsC& options);
    static int32_t getBatchRestartLimit(const mDllIfaceOptionsC& options);
    static int32_t getBatchTimeout(const mDllIfaceOptionsC& options);
};

// It begins with the batch-export page. It has no lock: nobody may use it while a page is being added.
struct mDllIfaceOptionPageBuildInListS : singletonT<mDllIfaceOptionPageBuildInListS, 1000> {
    static constexpr const char* typeName = "struct mDllIfaceOptionPageBuildInListS";

    mDllIfaceOptionPageBuildInListS();

    // Views are copied in and out, so a page that its view owns is copied with it, and any other is shared.
    static void addBuildInPage(const mDllIfaceOptionPageC& page) { instance()->pages.pushBack(page); }
    // Letter case counts.
    static mDllIfaceOptionPageC getBuildInPage(const mzComStringC& id);

    metaBlockArrayT<mDllIfaceOptionPageC> pages;
};
