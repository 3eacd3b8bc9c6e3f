// The one door for what lies inside a script's arguments, read before the first request. What has a sound reading is
// accepted; a value that would be dropped or sent blank fails the operation, which names it. The empty value, which is
// also what an absent key holds, is "", 0, false and no entries, and a script variable stands for its value.
#pragma once

#include "ifaces/teamcenter/apps/KoraTeamcenter/objects/prx_TcClassProxyBase.h"
#include "peers/teamcenter/client/service.h"

// What sets a flag beside the boolean true; any other text or number clears it. Scripts rely on each key's own way.
enum flagSpellingE { onlyTrue, trueText /* "TRUE", in any case */, nonZero };

class scriptRecordC;

// One value, with the name under which it is refused.
class scriptInputC {
public:
    scriptInputC(mzComVariantC argument, const operationC& operation, const char* name)
        : scriptInputC(std::move(argument), operation, mzComStringC::adopt(nullptr), name, noIndex) {}

    // Each takes what the engine converts, and an object whose default value is that. An object proxy has none.
    mzComStringC text() const;
    std::string tcText() const { return comToTcString(text()); }
    int32_t integer() const;
    double number() const;
    bool boolean() const;
    bool flag(flagSpellingE spelling) const;

    // The empty value, "", 0 or false.
    bool isBlank() const;

    // A plain list, or whatever answers Count and Item by position. "", 0 and false are no entries.
    std::vector<scriptInputC> list() const;
    // The values of a property: as list(), but for "", 0 and false, which are a value without its braces.
    std::vector<scriptInputC> values() const;
    // A list, or the one value that stands in its place.
    std::vector<scriptInputC> oneOrMore() const;

    // A dictionary. "", 0, false and a list without elements are no entries.
    scriptRecordC record() const;
    // A list, each of whose elements must be a dictionary.
    std::vector<scriptRecordC> records() const;

    // An object proxy, which may be one without an object.
    objectProxyC proxy() const;
    // The Teamcenter object of a valid proxy, and those of a list of them.
    modelObjectC object() const;
    modelObjectsC objects() const;
    // For an operation that answers false instead of failing; the refusal is then only the last error text.
    std::optional<modelObjectsC> objectsOrNothing() const;
    // From a date object of the product.
    Teamcenter::Soa::Common::DateTime date() const;

    // `kind` ends the sentence "The parameter <...> is not", which becomes the last error text too.
    [[noreturn]] void refuse(const char* kind) const { operation_.raise(report(kind)); }

private:
    friend scriptRecordC;
    static constexpr int32_t noIndex = -1;

    scriptInputC(mzComVariantC value, const operationC& operation, mzComStringC holder, const char* key, int32_t index)
        : value_(std::move(value)), operation_(operation), holder_(std::move(holder)), key_(key), index_(index) {}

    mzComStringC name() const;
    mzComStringC report(const char* kind) const;
    mzComVariantC held() const;
    mzComVariantC single(const char* kind) const;
    template<class T>
    T converted(mzResult (mzComVariantC::*convert)(T&) const, const char* kind) const;
    std::optional<std::vector<scriptInputC>> elements() const;
    modelObjectC objectIfAny() const;

    mzComVariantC value_;
    const operationC& operation_;
    // The pieces of the name, which hardly any value needs: "holder.key" or "holder[index]".
    mzComStringC holder_;
    const char* key_;
    int32_t index_;
};

std::vector<std::string> tcTextsOf(const std::vector<scriptInputC>& inputs);

// A dictionary, read by its keys or entry by entry.
class scriptRecordC {
public:
    // An argument whose keys need no name before them.
    scriptRecordC(scriptDictionaryC dictionary, const operationC& operation,
                  mzComStringC name = mzComStringC::adopt(nullptr))
        : dictionary_(std::move(dictionary)), operation_(operation), name_(std::move(name)) {}

    bool has(const char* key) const { return dictionary_ && dictionaryExists(dictionary_, key); }
    scriptInputC operator[](const char* key) const;
    // Fails with "Missing mandatory parameter <list.key>!", where `list` is the one that holds the record, if any.
    scriptInputC mandatory(const char* key, const char* list = nullptr) const;

    // None for an absent key, an invalid proxy and an object of another class: the server decides what that means.
    template<class Model = ModelObject>
    AutoPtr<Model> optionalObject(const char* key) const {
        return has(key) ? std::dynamic_pointer_cast<Model>((*this)[key].proxy()->getModelObjectAutoPtr()) : nullptr;
    }

    struct entryS {
        std::string tcKey() const { return comToTcString(key); }

        mzComStringC key;
        scriptInputC value;
    };
    std::vector<entryS> entries() const;
    // The entries with one text each, and with one or more.
    std::vector<Teamcenter::Services::NameValue> pairs() const;
    std::vector<Teamcenter::Services::NameValues> attributes() const;

private:
    scriptDictionaryC dictionary_;
    const operationC& operation_;
    mzComStringC name_;
};

// What `convert` makes of each record of a list.
auto convertRecords(const scriptInputC& list, auto convert, auto&... more) {
    const std::vector<scriptRecordC> records = list.records();
    std::vector<decltype(convert(records.front(), more...))> converted;
    converted.reserve(records.size());
    for (const scriptRecordC& record : records) converted.push_back(convert(record, more...));
    return converted;
}
