// "iface.commservice": the host's standard dialogs, and expressions, which are Lua.
#include "peers/KoraCore/application/hostComponent.h"
#include "peers/script/luaState.h"

namespace {

using text = mzComStringC;

struct workingDialogS : hostComponentT<workingDialogS> {
    static constexpr namesS names{"workingDialogS"};
    static const proxyMethodEntry members[];
};

const proxyMethodEntry workingDialogS::members[] = {
    method<&workingDialogS::noted<text>>("Show"),
    method<&workingDialogS::noted<>>("Hide"),
    {},
};

class commServiceC : public hostComponentT<commServiceC> {
public:
    static constexpr namesS names{"commServiceC"};
    static const proxyMethodEntry members[];

private:
    // Answers at once with the proposal: for "a.stp" the caller gets "a.stp", whether or not there
    // is such a file.
    text chooseFile(const text& /*title*/, const text& proposedFile, const text& /*filter*/) { return proposedFile; }

    // Each call builds its own luaStateC. A failure reaches the caller as an exception that
    // carries the error of the evaluation, never as an empty value.
    mzComVariantC evaluate(const text& expression) {
        mzComVariantC value;
        mzComPtrT<mzIException> error;
        if (luaStateC().evaluate(expression, value, error) != mzOk) proxyThrowExecuteComException(error);
        return value;
    }
};

// Members bound to noted return nothing, so ShowMessageBox reports no chosen button.
// EvalVBSExpression takes Lua in spite of its name, since evaluate hands the text on unchanged.
const proxyMethodEntry commServiceC::members[] = {
    method<&commServiceC::noted<>>("ShowAbout"),
    method<&commServiceC::noted<text>>("ShowHelp"),
    method<&commServiceC::chooseFile>("openFileDialog"),
    method<&commServiceC::noted<text, text, text, text>>("ShowMessageBox"),
    method<&commServiceC::newObject<workingDialogS>>("GetWorkingDialog"),
    method<&commServiceC::evaluate>("EvalVBSExpression"),
    {},
};

// The initialiser registers the service while the program's static objects are set up; nothing
// reads the value.
const bool added = addHostService<commServiceC>("iface.commservice");

} // namespace
