#include "ifaces/teamcenter/apps/KoraTeamcenter/services/serviceProxy.h"

#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_DatamanagementService.h"
#include "libs/KoraCadSystem/threads.h"
#include "libs/KoraCore/loader/calls/exception.h"

namespace {

// Only the entry object has such a member, and the error that says so of another would quote the password.
bool carriesPassword(const mzComStringC& name) {
    // The length first, which spares nearly every call the comparisons.
    const size_t length = name.length();
    for (const std::string_view member : {"login", "loginSSO", "connect", "connectSSO"})
        if (member.size() == length && name.compare(member.data(), ignoreCase) == 0) return true;
    return false;
}

} // namespace

mzResult invokeGuarded(proxyObjectC& proxy, int32_t apiInstanceId, const std::function<void(const prx_TcAPI&)>& guard,
                       const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args, mzComVariantC& result,
                       mzComPtrT<mzIException>& error) {
    try {
        mzComPtrT<prx_TcAPI> api;
        // Another thread must not use the connection. Its call is marshalled, and then comes by here on the right one.
        if (getCurrentThreadId() == proxy.creatorThreadId()) {
            api = prx_TcAPI::holdInstance(apiInstanceId);
            if (guard) guard(*api.get());
        }
        if (args.count() > 0 && carriesPassword(name))
            return proxy.proxyObjectC::invokeByName(name, flags, {}, result, error);
        return proxy.proxyObjectC::invokeByName(name, flags, args, result, error);
    } catch (const proxyExecuteExceptionC& thrown) {
        error = makeException(thrown.source, thrown.description);
    } catch (...) {
        error = makeException("", "unhandled exception");
    }
    return mzFailed;
}

mzResult prx_TcStubProxyBase::invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                                           mzComVariantC& result, mzComPtrT<mzIException>& error) {
    // The flag can be read on any thread, so this refusal need not wait for the stub's own.
    if (!sessionValid_ && name != "login" && name != "loginSSO") {
        error = makeException(
            "prx_TcStubProxyBase::" + name,
            "The Teamcenter session this stub is related to has been terminated! Please login and try again.");
        return mzFailed;
    }
    return invokeGuarded(*this, apiInstanceId_, nullptr, name, flags, args, result, error);
}

Connection* prx_TcStubProxyBase::connectionFor(const operationC& operation) const {
    if (Connection* connection = api().getConnection()) return connection;
    operation.error("no connection to Teamcenter! Throwing ExecuteException.");
    operation.raise(noConnectionText);
}

// Reading the name is a request with a check of its own, which must not go on to ask for names.
mzComStringC prx_TcStubProxyBase::nameForErrorText(const modelObjectC& object, bool& givenUp) const {
    static thread_local bool asking = false;
    mzComStringC name = "NULL";
    if (asking || givenUp || !object) return name;
    asking = true;
    const mzComStringC lastError = getTcLastErrorText();
    try {
        name = makeProxy<prx_TcModelObject>(object, api())->getProperty("object_name");
    } catch (const givenUpExecuteExceptionC&) {
        givenUp = true;
    } catch (...) {
        // The error that is being reported matters more than this one.
        setTcLastErrorText(lastError);
    }
    asking = false;
    return name;
}

bool prx_TcStubProxyBase::checkPartialErrors(const operationC& operation, const ServiceData& data, errorModeE mode,
                                             bool deleteCreatedObjects, const std::set<int32_t>& ignoredCodes) const {
    if (data.getPartialErrors().empty()) return true;

    mzComStringC text;
    bool counts = false, givenUp = false;
    for (const ErrorStack& stack : data.getPartialErrors()) {
        text += "Error messages for object <" + nameForErrorText(stack.getAssociatedObject(), givenUp) + ">: {";
        for (size_t i = 0; i < stack.getErrorValueCount(); ++i) {
            const auto& value = stack.getErrorValue(i);
            text += messageOf(i > 0 ? ", " : "", "<message=", value.message, "><code=", value.code,
                              "><level=", value.level, ">");
            if (ignoredCodes.contains(value.code))
                KORA_LOG(logError, messageOf("Ignoring error with code ", value.code, " ..."));
            else
                counts = true;
        }
        text += "}    ";
    }
    if (!counts) return true;

    setTcLastErrorText(text);
    operation.log(logError, ": a partial error occured: ", text, ".");
    if (deleteCreatedObjects) {
        try {
            stubs().getDatamanagementService()->deleteObjectsInternal(data.getCreatedObjs());
        } catch (...) {
            operation.error("the objects of the failed request could not be deleted.");
        }
        // The deletion's own errors would hide the cause.
        setTcLastErrorText(text);
    }
    if (mode == throwMode) operation.raise(operation.name(), " failed. (partial error(s) occured). ", text, ".");
    return false;
}
