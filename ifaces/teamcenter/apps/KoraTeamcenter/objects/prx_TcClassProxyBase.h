// The base of the object proxies, each of which shows one Teamcenter object to scripts. It refuses calls after a
// logout, reloads its object after a new login, reads and writes properties, and turns into the class that fits the
// object.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/session/prx_TcAPI.h"
#include "ifaces/teamcenter/libs/api/operation.h"
#include "ifaces/teamcenter/libs/api/scriptCollections.h"

class prx_TcClassProxyBase : public proxyClassT<prx_TcClassProxyBase> {
public:
    static constexpr namesS names{"prx_TcClassProxyBase"};
    static const proxyMethodEntry members[];

    // The object may be empty, and may be of any class.
    prx_TcClassProxyBase(modelObjectC object, const prx_TcAPI& api)
        : apiInstanceId_(api.getInstanceId()), modelObject_(std::move(object)), sessionNumber_(api.getSessionNumber()) {
    }
    // The same object of the same login, for a proxy of another class.
    explicit prx_TcClassProxyBase(const prx_TcClassProxyBase* other)
        : apiInstanceId_(other->apiInstanceId_), modelObject_(other->modelObject_),
          sessionNumber_(other->sessionNumber_) {}

    mzResult invokeByName(const mzComStringC& name, uint32_t flags, const mzComVariantArrayC& args,
                          mzComVariantC& result, mzComPtrT<mzIException>& error) override;

    prx_TcAPI& api() const { return prx_TcAPI::getInstance(apiInstanceId_); }
    bool isValid() const { return bool(modelObject_); }
    // Reloaded first when there was a new login.
    modelObjectC getModelObjectAutoPtr();
    // Fails for an object of another class.
    AutoPtr<tcModel::WorkspaceObject> getWorkspaceObjectAutoPtr();

    mzComStringC getUID();
    mzComStringC getTypeName();
    mzComStringC getPID();
    mzComStringC toString();
    mzComStringC getProxyTypeName() const { return className(); }
    bool reloadObject();

    // Every read is a request. Empty when the property is not set.
    mzComStringC getProperty(const mzComStringC& propertyName);
    // Both give 0 when it is not set, or is of another type.
    mzComVariantC getPropertyByType(const mzComStringC& propertyName, const mzComStringC& propertyType,
                                    int32_t& isValid);
    mzComVariantC getPropertyByType2(const mzComStringC& propertyName, const mzComStringC& propertyType);
    // T is a text, an integer, a list or any value.
    template<class T>
    T getPropertyByTypeInternalHelper(const mzComStringC& propertyName, const mzComStringC& propertyType,
                                      bool useDefault, const T& defaultValue);
    bool setProperty(const mzComStringC& propertyName, const mzComStringC& propertyValue);
    bool setMultiValuedProperty(const mzComStringC& propertyName, const mzComVariantArrayC& propertyValues);
    mzComStringC getSupportedProperties();
    // For a name that only a message needs: empty when it cannot be read, which fails nothing and leaves no error text.
    mzComStringC nameForTrace(const char* propertyName = "object_name");

    bool isOfType(const mzComStringC& typeName, bool checkParentTypes);
    static bool isOfTypeInternal(const modelObjectC& modelObject, const mzComStringC& typeName, bool checkParentTypes);
    mzComVariantC convertToAuto();
    mzComVariantC convertTo(const mzComStringC& targetPrxTypeName);

protected:
    // Empty for an object of another class.
    template<class Model>
    AutoPtr<Model> objectAs() {
        return std::dynamic_pointer_cast<Model>(getModelObjectAutoPtr());
    }
    // Fails the operation instead.
    template<class Model = ModelObject>
    AutoPtr<Model> validObject(const operationC& operation) {
        AutoPtr<Model> object = objectAs<Model>();
        if (!object) refuseInvalid(operation);
        return object;
    }

    // One request.
    const Property& fetch(const modelObjectC& object, const std::string& propertyName) const;
    // The proxies of a list of references, which is empty when it is not set.
    std::vector<mzComPtrT<prx_TcClassProxyBase>> referencesOf(const mzComStringC& propertyName);

private:
    static tracedOperationC enter(const char* callText, const codeLocationS& where = callerLocation()) {
        return {names.name, callText, where};
    }
    [[noreturn]] static void refuseInvalid(const operationC& operation);

    void reloadIfSessionChanged(const prx_TcAPI& api);
    // Throws a KoraTeamcenterException for a property that is not loaded or not set, and for an unknown type.
    mzComVariantC getPropertyByTypeInternal(const mzComStringC& propertyName, const mzComStringC& propertyType);

    const int32_t apiInstanceId_;
    modelObjectC modelObject_;
    int32_t sessionNumber_;
    bool reloading_ = false;
};

using objectProxyC = mzComPtrT<prx_TcClassProxyBase>;

// The codes of a KoraTeamcenterException.
enum propertyFailureE : int32_t { notLoadedCode = -101, notSetCode = -102, illegalTypeCode = -103 };

template<class T>
mzComPtrT<T> makeProxy(modelObjectC object, const prx_TcAPI& api) {
    return new T(std::move(object), api);
}

// A new proxy of the class that fits the object's type; for no object, one that is not valid.
mzComVariantC makeFittingProxy(const modelObjectC& object, const prx_TcAPI& api);
mzComVariantArrayC makeFittingProxies(const modelObjectsC& objects, const prx_TcAPI& api);

// As isOfType with the parent types, for the module's own names of types, which need no conversion.
bool isKindOf(const ModelObject& object, std::string_view typeName);

// An object that the user may not see is an empty element of a list of references. The first gives the text for the
// log; the second logs it and tells whether the settings let the operation go on without that element.
mzComStringC inaccessibleElementText(size_t index, const char* place);
bool skipsInaccessibleElement(const mzComStringC& text);

// Empty for any value but an object proxy of this module.
objectProxyC variantToProxyPtr(const mzComVariantC& value);

// Any object proxy serves as a T: whether it fits is decided by the class of its Teamcenter object.
template<class T>
mzComPtrT<T> variantToProxyPtr(const mzComVariantC& value) {
    const objectProxyC proxy = variantToProxyPtr(value);
    if constexpr (std::same_as<T, prx_TcClassProxyBase>) {
        return proxy;
    } else {
        if (!proxy) return {};
        return &proxy->getClassInfo() == &T::staticClassInfo() ? static_cast<T*>(proxy.get()) : new T(proxy.get());
    }
}

template<std::derived_from<prx_TcClassProxyBase> T>
struct scriptTypeT<mzComPtrT<T>> {
    static constexpr const char* name = "object";
    static mzComPtrT<T> read(proxyAutoTypeCastC& argument, bool) {
        mzComPtrT<T> proxy = variantToProxyPtr<T>(argument.value());
        if (!proxy) proxyThrowTypeCastException();
        return proxy;
    }
    static void write(proxyAutoTypeCastC& result, const mzComPtrT<T>& value) { result.value().setObject(value.get()); }
};
