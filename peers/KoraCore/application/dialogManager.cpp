// "iface.cadassistdlgmgr": the product's own dialogs, of which this host has the message box "ConfirmUI".
#include "peers/KoraCore/application/hostComponent.h"

namespace {

class confirmDialogC : public hostComponentT<confirmDialogC> {
public:
    static constexpr namesS names{"confirmDialogC"};
    static const proxyMethodEntry members[];

private:
    // Only "dialogtype" has an effect. A value such as "YesNo" or "YESNO" makes the dialog a
    // question, and a later value that starts otherwise makes it a plain message again.
    void setProperty(const mzComStringC& name, const mzComStringC& value) {
        if (name == "dialogtype") isQuestion_ = value.startsWith("yes", ignoreCase);
    }

    // Returns without waiting. The answer is "ok" unless a question was set before, so SetProperty
    // has to come first.
    mzComStringC showModal() const { return isQuestion_ ? "yes" : "ok"; }

    bool isQuestion_ = false;
};

const proxyMethodEntry confirmDialogC::members[] = {
    method<&confirmDialogC::setProperty>("SetProperty"),
    method<&confirmDialogC::showModal>("ShowModal"),
    {},
};

class dialogManagerC : public hostComponentT<dialogManagerC> {
public:
    static constexpr namesS names{"dialogManagerC"};
    static const proxyMethodEntry members[];

private:
    int32_t hasDialog(const mzComStringC& name) const { return name == "ConfirmUI"; }

    // An unknown name yields a null object. Each dialog is a new one, so no property carries over
    // from an earlier dialog.
    mzIDispatchC createDialog(const mzComStringC& name) const { return hasDialog(name) ? new confirmDialogC : nullptr; }
};

const proxyMethodEntry dialogManagerC::members[] = {
    method<&dialogManagerC::hasDialog>("HasDialog"),
    method<&dialogManagerC::createDialog>("CreateDialog"),
    {},
};

const bool added = addHostService<dialogManagerC>("iface.cadassistdlgmgr");

} // namespace
