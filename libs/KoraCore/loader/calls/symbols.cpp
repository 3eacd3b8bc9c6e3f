#include "libs/KoraCore/loader/calls/symbols.h"

#include "libs/KoraCore/loader/engine/engine.h"

#include <optional>
#include <vector>

namespace {

using nextValue = std::optional<mzComVariantC>;

// Takes steps from one object to the next value for as long as `step` has one.
mzComVariantC follow(mzComVariantC value, nextValue (*step)(const mzIDispatchC&)) {
    std::vector<mzComPtrT<mzIUnknown>> visited;
    while (const mzIDispatchC object = value.toIDispatchC()) {
        const mzComPtrT<mzIUnknown> identity = object.object();
        if (std::find(visited.begin(), visited.end(), identity) != visited.end()) break;
        visited.push_back(identity);
        nextValue next = step(object);
        if (!next) break;
        value = std::move(*next);
    }
    return value;
}

nextValue defaultMember(const mzIDispatchC& object) { return object.defaultValue(); }

nextValue heldValue(const mzIDispatchC& object) {
    const mzComPtrT<mzScriptSymbolRefI> symbol = toSymbolRef(object);
    return symbol ? nextValue(symbolValue(symbol)) : std::nullopt;
}

nextValue heldObject(const mzIDispatchC& object) {
    const nextValue value = heldValue(object);
    return value && value->isDispatch() ? value : std::nullopt;
}

nextValue heldSymbol(const mzIDispatchC& object) {
    const nextValue value = heldValue(object);
    return value && value->getSymbol() ? value : std::nullopt;
}

} // namespace

uint32_t symbolFlags(const mzComPtrT<mzScriptSymbolRefI>& symbol) {
    uint32_t flags = 0;
    if (symbol) symbol->flags(&flags);
    return flags;
}

mzComVariantC symbolValue(const mzComPtrT<mzScriptSymbolRefI>& symbol) {
    mzComVariantC value;
    getSymbolValue(symbol, value);
    return value;
}

mzResult getSymbolValue(const mzComPtrT<mzScriptSymbolRefI>& symbol, mzComVariantC& out) {
    return symbol ? symbol->value(out) : mzFailed;
}

mzResult setSymbolValue(const mzComPtrT<mzScriptSymbolRefI>& symbol, const mzComVariantC& value) {
    const mzComPtrT<mzScriptSymbolRefI> held = symbol;
    mzComVariantC result;
    mzComPtrT<mzIException> error;
    return held ? held->invokeByName({}, callPropertySet, mzComVariantArrayC::of(value), result, error) : mzFailed;
}

mzComPtrT<mzScriptSymbolRefI> toSymbolRef(const mzIDispatchC& client) { return client.object(); }
bool isSymbolReference(const mzIDispatchC& client) { return bool(toSymbolRef(client)); }

mzComVariantC resolveSymbolObject(const mzIDispatchC& client) { return follow(client, heldObject); }
mzComVariantC resolveDefaultValue(const mzIDispatchC& client) { return follow(client, defaultMember); }

mzComVariantC mzComVariantC::defaultValue() const { return follow(*this, defaultMember); }
mzComVariantC mzComVariantC::resolvedDispatchValue() const { return follow(*this, heldObject); }
mzComVariantC mzComVariantC::dereferencedFully() const { return follow(*this, heldValue); }
mzComVariantC mzComVariantC::innermostSymbol() const { return follow(dereferenced(), heldSymbol); }

mzComVariantC mzComVariantC::dereferenced() const { return holdsReferenceSymbol() ? symbolValue(getSymbol()) : *this; }

bool mzComVariantC::holdsReferenceSymbol() const { return symbolFlags(getSymbol()) & mzScriptSymbolRefI::isReference; }

mzComPtrT<mzScriptSymbolRefI> mzComVariantC::createSymbol() {
    mzComPtrT<mzScriptSymbolRefI> symbol;
    createInstance("MZSCR.Symbol", mzScriptSymbolRefI::iid, symbol);
    return symbol;
}

mzComPtrT<mzScriptSymbolRefI> mzComVariantC::createSymbol(const mzComVariantC& value) {
    mzComPtrT<mzScriptSymbolRefI> symbol = createSymbol();
    setSymbolValue(symbol, value);
    return symbol;
}
