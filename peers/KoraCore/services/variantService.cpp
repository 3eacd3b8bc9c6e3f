#include "libs/KoraCore/interfaces/variantServices.h"
#include "libs/platform/export.h"
#include "peers/KoraCore/faults.h"
#include "peers/KoraCore/permanent.h"
#include "peers/KoraCore/services/cells.h"
#include "peers/KoraCore/services/numbers.h"

#include <cmath>
#include <limits>

namespace {

constexpr std::u16string_view flagWords[] = {u"false", u"true"};

template<class Kind>
const Kind* heldAs(const valueS& value) {
    return std::get_if<Kind>(&value.held);
}

bool isEmpty(const valueS& value) { return heldAs<std::monostate>(value); }

bool isWord(std::u16string_view text, std::u16string_view word) {
    return std::equal(text.begin(), text.end(), word.begin(), word.end(),
                      [](char16_t a, char16_t b) { return foldAscii(a) == b; });
}

// Of the two kinds of number only.
std::optional<double> numberIn(const valueS& value) {
    if (const auto* integer = heldAs<int32_t>(value)) return *integer;
    if (const auto* number = heldAs<double>(value)) return *number;
    return std::nullopt;
}

std::optional<double> asNumber(const valueS& value) {
    if (isEmpty(value)) return 0;
    if (const auto* flag = heldAs<bool>(value)) return *flag;
    if (const auto* text = heldAs<sharedTextC>(value)) return parseDouble(viewOf(text->items()));
    return numberIn(value);
}

std::optional<sharedTextC> asText(const valueS& value) {
    if (isEmpty(value)) return playedFault("empty as text") ? std::nullopt : std::optional(sharedTextC());
    if (const auto* text = heldAs<sharedTextC>(value)) return *text;
    if (const auto* flag = heldAs<bool>(value)) return sharedTextC(flagWords[*flag]);
    if (const auto number = numberIn(value)) return sharedTextC(doubleText(*number));
    return std::nullopt;
}

std::u16string describe(const valueS& value) {
    if (isEmpty(value)) return {};
    if (const auto text = asText(value)) return std::u16string(viewOf(text->items()));
    if (const auto* object = heldAs<mzComPtrC>(value)) return *object ? u"object" : u"null";
    std::u16string text = u"[";
    const char16_t* separator = u"";
    for (const valueS& item : heldAs<sharedList>(value)->items())
        text += std::exchange(separator, u", ") + describe(item);
    return text + u']';
}

// An object is the same through whichever of its interfaces it is held.
mzComPtrT<mzIUnknown> identityOf(const mzComPtrC& object) {
    const auto identity = queryAs<mzIUnknown>(object.get());
    return identity ? identity.get() : object.get();
}

bool areEqual(const valueS& a, const valueS& b) {
    if (const auto number = numberIn(a)) return number == numberIn(b);
    if (a.held.index() != b.held.index()) return false;
    if (const auto* flag = heldAs<bool>(a)) return *flag == *heldAs<bool>(b);
    if (const auto* text = heldAs<sharedTextC>(a))
        return viewOf(text->items()) == viewOf(heldAs<sharedTextC>(b)->items());
    if (const auto* object = heldAs<mzComPtrC>(a)) return identityOf(*object) == identityOf(*heldAs<mzComPtrC>(b));
    if (const auto* list = heldAs<sharedList>(a)) {
        const auto first = list->items(), second = heldAs<sharedList>(b)->items();
        return std::equal(first.begin(), first.end(), second.begin(), second.end(), areEqual);
    }
    return true;
}

class variantServiceC final : public permanentObjectT<mzIVariantService> {
    using handle = mzVariantHandle;

    template<class Kind>
    static const Kind* kind(handle variant) {
        return heldAs<Kind>(contentOf(variant));
    }

    mzResult create(handle* out) override { return issue(out, {}); }
    mzResult duplicate(handle variant, handle* out) override { return issue(out, contentOf(variant)); }
    mzResult createBool(bool value, handle* out) override { return issue(out, {value}); }
    mzResult createInt(int32_t value, handle* out) override { return issue(out, {value}); }
    mzResult createDouble(double value, handle* out) override { return issue(out, {value}); }
    mzResult createObject(mzIUnknown* value, handle* out) override { return issue(out, {mzComPtrC(value)}); }
    mzResult createString(const mzComStringC& value, handle* out) override {
        return issue(out, {contentOf(value.handle())});
    }
    mzResult createArray(const mzComVariantArrayC& value, handle* out) override {
        return issue(out, {contentOf(value.handle())});
    }
    mzResult releaseHandle(handle* variant) override { return discard(variant); }

    mzResult clear(handle variant) override { return store(variant, {}); }
    mzResult assign(handle variant, handle source) override { return store(variant, contentOf(source)); }
    mzResult setBool(handle variant, bool value) override { return store(variant, {value}); }
    mzResult setInt(handle variant, int32_t value) override { return store(variant, {value}); }
    mzResult setDouble(handle variant, double value) override { return store(variant, {value}); }
    mzResult setObject(handle variant, mzIUnknown* value) override { return store(variant, {mzComPtrC(value)}); }
    mzResult setString(handle variant, const mzComStringC& value) override {
        return store(variant, {contentOf(value.handle())});
    }
    mzResult setArray(handle variant, const mzComVariantArrayC& value) override {
        return store(variant, {contentOf(value.handle())});
    }

    mzResult getBool(handle variant, bool* out) override {
        const auto* flag = kind<bool>(variant);
        return flag ? answer(out, *flag) : mzFailed;
    }
    mzResult getInt(handle variant, int32_t* out) override {
        const auto* integer = kind<int32_t>(variant);
        return integer ? answer(out, *integer) : mzFailed;
    }
    // Every integer is a double without loss, and a script that writes 2 for 2.0 means the same.
    mzResult getDouble(handle variant, double* out) override {
        const auto number = numberIn(contentOf(variant));
        return number ? answer(out, *number) : mzFailed;
    }
    mzResult getString(handle variant, mzComStringC& out) override {
        const auto* text = kind<sharedTextC>(variant);
        return text ? deliver(out, *text) : mzFailed;
    }
    mzResult getArray(handle variant, mzComVariantArrayC& out) override {
        const auto* list = kind<sharedList>(variant);
        return list ? deliver(out, *list) : mzFailed;
    }
    mzResult getObject(handle variant, mzComPtrT<mzIUnknown>& out) override {
        const auto* object = kind<mzComPtrC>(variant);
        if (!object) return mzFailed;
        out = object->get();
        return mzOk;
    }

    // The empty value converts to the zero of every kind but the object.
    mzResult toBool(handle variant, bool* out) override {
        if (const auto* text = kind<sharedTextC>(variant)) {
            for (const bool flag : {false, true}) {
                if (isWord(viewOf(text->items()), flagWords[flag])) return answer(out, flag);
            }
        }
        const auto number = asNumber(contentOf(variant));
        return number && !std::isnan(*number) ? answer(out, *number != 0) : mzFailed;
    }
    // Decimals are cut off.
    mzResult toInt(handle variant, int32_t* out) override {
        if (const auto* integer = kind<int32_t>(variant)) return answer(out, *integer);
        using limits = std::numeric_limits<int32_t>;
        const auto number = asNumber(contentOf(variant));
        const bool fits = number && *number > limits::min() - 1.0 && *number < limits::max() + 1.0;
        return fits ? answer(out, int32_t(*number)) : mzFailed;
    }
    mzResult toDouble(handle variant, double* out) override {
        const auto number = asNumber(contentOf(variant));
        return number ? answer(out, *number) : mzFailed;
    }
    mzResult toString(handle variant, mzComStringC& out) override {
        auto text = asText(contentOf(variant));
        return text ? deliver(out, std::move(*text)) : mzFailed;
    }
    mzResult toArray(handle variant, mzComVariantArrayC& out) override {
        return isEmpty(contentOf(variant)) ? deliver(out, sharedList()) : getArray(variant, out);
    }
    mzResult toObject(handle variant, mzComPtrT<mzIUnknown>& out) override { return getObject(variant, out); }

    mzResult isInt(handle variant, uint32_t* out) override { return answer(out, kind<int32_t>(variant) != nullptr); }
    mzResult isArray(handle variant, uint32_t* out) override {
        return answer(out, kind<sharedList>(variant) != nullptr);
    }
    mzResult hasValue(handle variant, uint32_t* out) override { return answer(out, !isEmpty(contentOf(variant))); }
    mzResult equals(handle variant, handle other, uint8_t, uint32_t* out) override {
        return answer(out, areEqual(contentOf(variant), contentOf(other)));
    }

    mzResult typeName(handle variant, mzComStringC& out) override {
        static constexpr std::u16string_view names[] = {u"empty",  u"bool",  u"int",   u"double",
                                                        u"string", u"array", u"object"};
        return deliver(out, sharedTextC(names[contentOf(variant).held.index()]));
    }
    mzResult valueText(handle variant, mzComStringC& out) override {
        return deliver(out, sharedTextC(describe(contentOf(variant))));
    }
};

} // namespace

KORA_EXPORT void getVariantService(void** slot) { handOutService(permanent<variantServiceC>(), slot); }
