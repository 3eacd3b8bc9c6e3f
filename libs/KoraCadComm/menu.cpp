/*
 * Reads the product's menu from the host and sends the user's choices back to it. getCadIfaceUI
 * opens the menu and keeps it for later calls; from there a caller goes to the item list of an
 * environment, to its items, and with an item's key back to executeMenuItem or testMenuItem.
 */
#include "libs/KoraCadComm/menu.h"

#include "libs/KoraCadComm/context.h"
#include "libs/KoraCadComm/hostCalls.h"

namespace KoraCadComm {

namespace {

// Shared by the whole module without a lock. It is filled only after both GetMenu and Open have
// worked, so a failed attempt is repeated by the next call.
mzComApiPtrT<mzIDispatchC> openedMenu;

} // namespace

mzComStringC cadMenuItemC::text(const char* property) const {
    return convertedBy(&mzComVariantC::toString, item_.getProperty(property));
}

bool cadMenuItemC::isSeparator() const { return convertedBy(&mzComVariantC::toBool, item_.getProperty("Separator")); }
int32_t cadMenuItemC::key() const { return convertedBy(&mzComVariantC::toInt, item_.getProperty("Key")); }

cadMenuItemC cadMenuItemListC::item(int32_t index) const {
    return invokeWithArgsT(list_, "Item", index).toIDispatchC();
}

cadMenuItemListC cadIfaceUIC::getMenuListForEnvironment(const mzComStringC& environment) const {
    mzIDispatchC list;
    askHost(list, menu_, "GetMenuListForEnvironment", environment);
    return list;
}

bool cadIfaceUIC::executeMenuItem(int32_t key) const {
    const traceFrameC frame("executeMenuItem", logTrace);
    const activeContextC context = enterLocalContext();
    return tellHost(menu_, "ExecuteMenu", key);
}

bool cadIfaceUIC::testMenuItem(int32_t key, const mzComStringC& text) const {
    const traceFrameC frame("testMenuItem", logTrace);
    const activeContextC context = enterLocalContext();
    mzComVariantC answer;
    // False covers a failed call as well as a negative answer; only the failed call is also shown
    // to the user.
    return askHost(answer, menu_, "TestMenu", key, text) && convertedBy(&mzComVariantC::toBool, answer);
}

mzIDispatchC getMenuService() { return getHostService(menuServiceName); }

cadIfaceUIC getCadIfaceUI() {
    const activeContextC context = enterLocalContext();
    if (!openedMenu) {
        KORA_LOG(logTrace, "init menu start");
        mzIDispatchC menu;
        int32_t opened = 0;
        // The order matters: Open is not sent when GetMenu has failed.
        if (!askHost(menu, getMenuService(), "GetMenu") || !askHost(opened, menu, "Open")) return {};
        KORA_LOG(logTrace, "init menu done");
        openedMenu = menu;
    }
    return {openedMenu};
}

} // namespace KoraCadComm
