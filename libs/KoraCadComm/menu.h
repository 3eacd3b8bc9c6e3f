// The product's menu, which a CAD interface shows in the CAD system's menus and toolbars. Every value is read from the
// host's menu service when it is asked for; one that cannot be read is empty, false or 0.
#pragma once

#include "libs/KoraCadComm/apiPtr.h"

namespace KoraCadComm {

class cadMenuItemC {
public:
    cadMenuItemC(const mzIDispatchC& item = {}) : item_(item) {}

    mzComStringC displayText() const { return text("DisplayText"); }
    mzComStringC displayShortText() const { return text("DisplayShortText"); }
    mzComStringC helpText() const { return text("HelpText"); }
    mzComStringC smallIcon() const { return text("SmallIcon"); }
    mzComStringC largeIcon() const { return text("LargeIcon"); }
    mzComStringC extraLargeIcon() const { return text("ExtraLargeIcon"); }
    mzComStringC parent() const { return text("Parent"); }
    mzComStringC callback() const { return text("Callback"); }
    bool isSeparator() const;
    int32_t key() const;

private:
    mzComStringC text(const char* property) const;

    mzComApiPtrT<mzIDispatchC> item_;
};

class cadMenuItemListC {
public:
    cadMenuItemListC(const mzIDispatchC& list = {}) : list_(list) {}

    int32_t count() const { return variantToInt(list_.invoke("Count")); }
    // The host decides which index is the first.
    cadMenuItemC item(int32_t index) const;

private:
    mzComApiPtrT<mzIDispatchC> list_;
};

class cadIfaceUIC {
public:
    cadIfaceUIC(const mzIDispatchC& menu = {}) : menu_(menu) {}

    mzComStringC getMenuName() const { return text("GetMenuName"); }
    mzComStringC getToolbarName() const { return text("GetToolbarName"); }
    mzComStringC getMenuSmallIcon() const { return text("GetMenuSmallIcon"); }
    mzComStringC getMenuLargeIcon() const { return text("GetMenuLargeIcon"); }
    mzComStringC getMenuExtraLargeIcon() const { return text("GetMenuExtraLargeIcon"); }
    mzComStringC getToolbarSmallIcon() const { return text("GetToolbarSmallIcon"); }
    mzComStringC getToolbarLargeIcon() const { return text("GetToolbarLargeIcon"); }
    mzComStringC getToolbarExtraLargeIcon() const { return text("GetToolbarExtraLargeIcon"); }

    // These three show a failure to the user.
    cadMenuItemListC getMenuListForEnvironment(const mzComStringC& environment) const;
    bool executeMenuItem(int32_t key) const;
    bool testMenuItem(int32_t key, const mzComStringC& text) const;

private:
    mzComStringC text(const char* method) const { return variantToString(menu_.invoke(method)); }

    mzComApiPtrT<mzIDispatchC> menu_;
};

mzIDispatchC getMenuService();
// The menu is opened once in a run of the server. For one thread at a time.
cadIfaceUIC getCadIfaceUI();

} // namespace KoraCadComm
