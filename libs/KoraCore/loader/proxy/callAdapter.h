// From a member function to its entry in a member table. scriptTypeT is the one place that reads, writes and names a
// type for scripts; callAdapterT derives the adapter from the member's own type.
#pragma once

#include "libs/KoraCore/loader/calls/symbols.h"
#include "libs/KoraCore/loader/proxy/proxyArguments.h"

#include <tuple>
#include <typeinfo>

// A signature is the result's type, then the arguments' types, then an empty element.
struct proxyTypeRefS {
    const std::type_info* type = nullptr;
    const char* scriptName = nullptr; // null when the C++ name serves
};

mzComStringC typeNameOf(const proxyTypeRefS& type);

// Always reports the signature. Given an object it also converts the arguments, calls and stores the result.
using dispatchThunk = void (*)(void* object, proxyAutoParaListC* args, proxyAutoTypeCastC* result,
                               const proxyTypeRefS** signature, bool converting);

// Bits of a member's kind beside callMethod, callPropertyGet and callPropertySet.
inline constexpr uint32_t memberAsync = 0x4000;     // a marshalled call does not wait for it
inline constexpr uint32_t memberAnyThread = 0x8000; // a foreign thread calls it directly and without the call lock
inline constexpr uint32_t anyArgumentCount = 0xFFFFFFFF;

struct proxyMethodEntry {
    const char* name = nullptr; // ASCII; empty for the default member, null at the end of a table
    uint32_t kind = 0;
    uint32_t argumentCount = 0;
    dispatchThunk adapter = nullptr;
};

template<class T>
struct scriptTypeT;

template<>
struct scriptTypeT<void> {
    static constexpr const char* name = nullptr;
};

template<>
struct scriptTypeT<int32_t> {
    static constexpr const char* name = "int";
    static int32_t read(proxyAutoTypeCastC& argument, bool converting) { return argument.toInt(converting); }
    static void write(proxyAutoTypeCastC& result, int32_t value) { result.setInt(value); }
};

// Statuses and counts.
template<>
struct scriptTypeT<uint32_t> {
    static constexpr const char* name = "int";
    static void write(proxyAutoTypeCastC& result, uint32_t value) { result.setInt(int32_t(value)); }
};

template<>
struct scriptTypeT<bool> {
    static constexpr const char* name = nullptr;
    static bool read(proxyAutoTypeCastC& argument, bool converting) { return argument.toBool(converting); }
    static void write(proxyAutoTypeCastC& result, bool value) { result.setBool(value); }
};

template<>
struct scriptTypeT<double> {
    static constexpr const char* name = "double";
    static double read(proxyAutoTypeCastC& argument, bool converting) { return argument.toDouble(converting); }
    static void write(proxyAutoTypeCastC& result, double value) { result.value().setDouble(value); }
};

template<>
struct scriptTypeT<mzComStringC> {
    static constexpr const char* name = "string";
    static mzComStringC read(proxyAutoTypeCastC& argument, bool converting) { return argument.toString(converting); }
    static void write(proxyAutoTypeCastC& result, const mzComStringC& value) { result.setString(value); }
};

template<>
struct scriptTypeT<mzComVariantC> {
    static constexpr const char* name = "any";
    static const mzComVariantC& read(proxyAutoTypeCastC& argument, bool) { return argument.value(); }
    static void write(proxyAutoTypeCastC& result, const mzComVariantC& value) { result.setVariant(value); }
};

template<>
struct scriptTypeT<mzComVariantArrayC> {
    static constexpr const char* name = nullptr;
    static mzComVariantArrayC read(proxyAutoTypeCastC& argument, bool converting) {
        return argument.toVariantArray(converting);
    }
    static void write(proxyAutoTypeCastC& result, const mzComVariantArrayC& value) { result.setVariantArray(value); }
};

template<class I>
struct scriptTypeT<mzComPtrT<I>> {
    static constexpr const char* name = "object";
    static mzComPtrT<I> read(proxyAutoTypeCastC& argument, bool) {
        mzComPtrT<I> object = argument.toDispatchPtr();
        if (!object) proxyThrowTypeCastException();
        return object;
    }
    static void write(proxyAutoTypeCastC& result, const mzComPtrT<I>& value) { result.value().setObject(value); }
};

// An object that its owner hands out.
template<class T>
struct scriptTypeT<T*> {
    static constexpr const char* name = "object";
    static void write(proxyAutoTypeCastC& result, T* value) { result.value().setObject(value); }
};

// The client of any object, or one that is made for a kind of object.
template<std::derived_from<mzIDispatchC> Client>
struct scriptTypeT<Client> {
    static constexpr const char* name = std::same_as<Client, mzIDispatchC> ? nullptr : "object";
    static Client read(proxyAutoTypeCastC& argument, bool) { return argument.toDispatchPtr(); }
    static void write(proxyAutoTypeCastC& result, const mzIDispatchC& value) { result.setDispatchPtr(value.object()); }
};

// As the only parameter, `proxyAutoParaListC&` takes any number of arguments.
template<>
struct scriptTypeT<proxyAutoParaListC> {
    static constexpr const char* name = "list of any";
};

namespace proxy_helper {

template<class T>
class proxyAutoTypeCastRefHelperT : public proxyAutoTypeCastRefHelperC {
public:
    bool bind(const mzComPtrT<mzScriptSymbolRefI>& symbol) override {
        symbol_ = symbol;
        proxyAutoTypeCastC current;
        current.value() = symbolValue(symbol);
        try {
            if (!current.value().isEmpty()) value = scriptTypeT<T>::read(current, false);
        } catch (const proxyAutoTypeCastExceptionC&) {
            // A variable that is only there to be filled may hold anything.
        }
        return true;
    }

    bool writeBack() override {
        proxyAutoTypeCastC written;
        scriptTypeT<T>::write(written, value);
        return setSymbolValue(symbol_, written.value()) == mzOk;
    }

    T value{};

private:
    mzComPtrT<mzScriptSymbolRefI> symbol_;
};

} // namespace proxy_helper

template<class T>
constexpr proxyTypeRefS typeRefOf() {
    return {&typeid(T), scriptTypeT<std::remove_cvref_t<T>>::name};
}

// A parameter by non-const reference is bound to a script variable.
template<class Parameter>
decltype(auto) readParameter(proxyAutoParaListC& args, int32_t index, bool converting) {
    using type = std::remove_cvref_t<Parameter>;
    if constexpr (std::same_as<type, proxyAutoParaListC>) {
        return args;
    } else if constexpr (std::same_as<Parameter, type&>) {
        auto helper = std::make_unique<proxy_helper::proxyAutoTypeCastRefHelperT<type>>();
        type& value = helper->value;
        args[index].bindReference(std::move(helper));
        return value;
    } else {
        return scriptTypeT<type>::read(args[index], converting);
    }
}

// T is the class whose table holds the entry; the member may be one of a base of T.
template<class T, auto Member, class R, class... A>
struct callAdapterT {
    static constexpr uint32_t argumentCount =
        (std::same_as<A, proxyAutoParaListC&> || ...) ? anyArgumentCount : uint32_t(sizeof...(A));
    static constexpr proxyTypeRefS types[] = {typeRefOf<R>(), typeRefOf<A>()..., {}};

    static void call(void* object, proxyAutoParaListC* args, proxyAutoTypeCastC* result,
                     const proxyTypeRefS** signature, bool converting) {
        *signature = types;
        if (object) callWith(*static_cast<T*>(object), *args, *result, converting, std::index_sequence_for<A...>{});
    }

private:
    template<size_t... I>
    static void callWith(T& object, proxyAutoParaListC& args, proxyAutoTypeCastC& result,
                         [[maybe_unused]] bool converting, std::index_sequence<I...>) {
        // Braces, so that the arguments are read from left to right.
        std::tuple<T&, decltype(readParameter<A>(args, 0, false))...> values{
            object, readParameter<A>(args, int32_t(I), converting)...};
        if constexpr (std::is_void_v<R>)
            std::apply(Member, std::move(values));
        else
            scriptTypeT<std::remove_cvref_t<R>>::write(result, std::apply(Member, std::move(values)));
    }
};

template<class T, auto Member, class C, class R, class... A>
callAdapterT<T, Member, R, A...> callAdapterFor(R (C::*)(A...));
template<class T, auto Member, class C, class R, class... A>
callAdapterT<T, Member, R, A...> callAdapterFor(R (C::*)(A...) const);
