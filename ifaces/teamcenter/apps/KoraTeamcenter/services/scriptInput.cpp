#include "ifaces/teamcenter/apps/KoraTeamcenter/services/scriptInput.h"

namespace {

constexpr const char* validObjectKind = "a valid Teamcenter object";

bool isDictionary(const scriptDictionaryC& object) { return object && dictionaryKeys(object); }

mzComStringC dotted(const mzComStringC& holder, const mzComStringC& key) {
    return holder.isEmpty() ? key : holder + "." + key;
}

// Nothing unless the collection has every position below its count.
std::optional<mzComVariantArrayC> elementsByPosition(const scriptDictionaryC& collection) {
    int32_t count = 0;
    if (!collection || collection.invoke("Count").getInt(count) != mzOk) return std::nullopt;
    // A dictionary answers for any key, and may add the one that it lacks.
    const bool keyed = isDictionary(collection);
    mzComVariantArrayC elements;
    for (int32_t i = 0; i < count; ++i) {
        mzComVariantC element;
        if ((keyed && !dictionaryExists(collection, i)) ||
            collection.invokeByNameCode("Item", mzComVariantArrayC::of(i), element) != mzOk)
            return std::nullopt;
        elements << element;
    }
    return elements;
}

} // namespace

mzComStringC scriptInputC::name() const {
    if (index_ != noIndex) return messageOf(holder_, "[", index_, "]");
    return key_ ? dotted(holder_, key_) : holder_;
}

mzComStringC scriptInputC::report(const char* kind) const {
    mzComStringC text = messageOf("The parameter <", name(), "> is not ", kind, " !");
    setTcLastErrorText(text);
    operation_.error(text);
    return text;
}

// The empty object is the empty value.
mzComVariantC scriptInputC::held() const {
    if (value_.isEmpty()) return mzComVariantC::adopt(nullptr);
    mzComVariantC value = value_.dereferencedFully();
    if (mzComPtrT<mzIUnknown> object; value.getObject(object) == mzOk && !object) value.clear();
    return value;
}

// A text, a number, a boolean or the empty value.
mzComVariantC scriptInputC::single(const char* kind) const {
    mzComVariantC value = held();
    if (value.isEmpty()) return value;
    if (value.isObject()) value = value.defaultValue();
    if (value.isEmpty() || value.isArray() || value.isObject()) refuse(kind);
    return value;
}

// An engine need not convert the empty value.
template<class T>
T scriptInputC::converted(mzResult (mzComVariantC::*convert)(T&) const, const char* kind) const {
    T result{};
    if (const mzComVariantC value = single(kind); !value.isEmpty() && (value.*convert)(result) != mzOk) refuse(kind);
    return result;
}

mzComStringC scriptInputC::text() const {
    if (auto text = mzComStringC::adopt(nullptr); value_.getString(text) == mzOk || value_.isEmpty()) return text;
    return converted(&mzComVariantC::toString, "a text");
}

double scriptInputC::number() const {
    if (double number = 0; value_.getDouble(number) == mzOk) return number;
    return converted(&mzComVariantC::toDouble, "a number");
}

int32_t scriptInputC::integer() const { return converted(&mzComVariantC::toInt, "an integer"); }
bool scriptInputC::boolean() const { return converted(&mzComVariantC::toBool, "a boolean"); }

bool scriptInputC::flag(flagSpellingE spelling) const {
    const mzComVariantC value = single("a flag");
    if (variantGetBool(value)) return true;
    if (spelling == trueText) return variantToString(value).compare("TRUE", ignoreCase) == 0;
    int32_t number = 0;
    return spelling == nonZero && value.toInt(number) == mzOk && number != 0;
}

bool scriptInputC::isBlank() const {
    const mzComVariantC value = held();
    if (value.isEmpty()) return true;
    if (mzComStringC text; value.getString(text) == mzOk) return text.isEmpty();
    if (bool set = false; value.getBool(set) == mzOk) return !set;
    double number = 0;
    return !value.isObject() && !value.isArray() && value.toDouble(number) == mzOk && number == 0;
}

// Nothing for a value that is no list.
std::optional<std::vector<scriptInputC>> scriptInputC::elements() const {
    if (!value_.isArray() && !value_.isObject()) return std::nullopt;
    std::optional<mzComVariantArrayC> list = mzComVariantArrayC::adopt(nullptr);
    if (value_.defaultValue().getArray(*list) != mzOk) list = elementsByPosition(dictionaryOf(held()));
    if (!list) return std::nullopt;

    const mzComStringC holder = name();
    const uint32_t count = list->count();
    std::vector<scriptInputC> inputs;
    inputs.reserve(count);
    for (uint32_t i = 0; i < count; ++i)
        inputs.push_back({std::as_const(*list)[i], operation_, holder, nullptr, int32_t(i)});
    return inputs;
}

std::vector<scriptInputC> scriptInputC::list() const {
    if (auto found = elements()) return std::move(*found);
    if (!isBlank()) refuse("a list");
    return {};
}

std::vector<scriptInputC> scriptInputC::values() const {
    if (auto found = elements()) return std::move(*found);
    if (!value_.dereferencedFully().isEmpty()) refuse("a list");
    return {};
}

std::vector<scriptInputC> scriptInputC::oneOrMore() const {
    if (auto found = elements()) return std::move(*found);
    return {*this};
}

scriptRecordC scriptInputC::record() const {
    if (scriptDictionaryC dictionary = dictionaryOf(held()); isDictionary(dictionary))
        return {std::move(dictionary), operation_, name()};
    if (const auto found = elements(); found ? !found->empty() : !isBlank()) refuse("a dictionary");
    return {{}, operation_};
}

std::vector<scriptRecordC> scriptInputC::records() const {
    std::vector<scriptRecordC> found;
    for (const scriptInputC& element : list()) {
        scriptDictionaryC dictionary = dictionaryOf(element.held());
        if (!isDictionary(dictionary)) element.refuse("a dictionary");
        found.emplace_back(std::move(dictionary), operation_, element.name());
    }
    return found;
}

objectProxyC scriptInputC::proxy() const {
    objectProxyC found = variantToProxyPtr(value_);
    if (!found) refuse(validObjectKind);
    return found;
}

modelObjectC scriptInputC::objectIfAny() const {
    const objectProxyC found = variantToProxyPtr(value_);
    return found ? found->getModelObjectAutoPtr() : modelObjectC();
}

modelObjectC scriptInputC::object() const {
    modelObjectC found = objectIfAny();
    if (!found) refuse(validObjectKind);
    return found;
}

modelObjectsC scriptInputC::objects() const {
    modelObjectsC found;
    for (const scriptInputC& element : list()) found.push_back(element.object());
    return found;
}

std::optional<modelObjectsC> scriptInputC::objectsOrNothing() const {
    modelObjectsC found;
    for (const scriptInputC& element : list()) {
        if (found.emplace_back(element.objectIfAny())) continue;
        element.report(validObjectKind);
        return std::nullopt;
    }
    return found;
}

Teamcenter::Soa::Common::DateTime scriptInputC::date() const {
    const mzComVariantC value = held();
    if (value.isEmpty()) return {};
    if (!value.isDispatch()) refuse("a date object");
    return prx_TcAPI::tvxDateTimeToTcDateTime(value.toIDispatchC());
}

std::vector<std::string> tcTextsOf(const std::vector<scriptInputC>& inputs) {
    std::vector<std::string> texts;
    texts.reserve(inputs.size());
    for (const scriptInputC& input : inputs) texts.push_back(input.tcText());
    return texts;
}

scriptInputC scriptRecordC::operator[](const char* key) const {
    return {has(key) ? dictionaryItem(dictionary_, key) : mzComVariantC::adopt(nullptr), operation_, name_, key,
            scriptInputC::noIndex};
}

scriptInputC scriptRecordC::mandatory(const char* key, const char* list) const {
    if (!has(key)) operation_.fail("Missing mandatory parameter <", dotted(list ? list : "", key), ">!");
    return (*this)[key];
}

std::vector<scriptRecordC::entryS> scriptRecordC::entries() const {
    std::vector<entryS> found;
    if (!dictionary_) return found;
    for (auto& [key, value] : dictionaryEntries(dictionary_)) {
        const mzComStringC text =
            scriptInputC(std::move(key), operation_, name_, "(key)", scriptInputC::noIndex).text();
        found.push_back({text, {std::move(value), operation_, dotted(name_, text), nullptr, scriptInputC::noIndex}});
    }
    return found;
}

std::vector<Teamcenter::Services::NameValue> scriptRecordC::pairs() const {
    std::vector<Teamcenter::Services::NameValue> found;
    for (const entryS& entry : entries()) found.push_back({entry.tcKey(), entry.value.tcText()});
    return found;
}

std::vector<Teamcenter::Services::NameValues> scriptRecordC::attributes() const {
    std::vector<Teamcenter::Services::NameValues> found;
    for (const entryS& entry : entries()) found.push_back({entry.tcKey(), tcTextsOf(entry.value.oneOrMore())});
    return found;
}
