#include "peers/KoraCore/collections.h"

#include <unordered_map>
#include <variant>

namespace {

// Positions count from 0.
class listC : public componentT<listC> {
public:
    static constexpr namesS names{"listC", "tvxtools.array"};
    static const proxyMethodEntry members[];

    explicit listC(mzComVariantArrayC items = {}) : items_(std::move(items)) {}

private:
    void add(const mzComVariantC& item) { items_ << item.dereferenced(); }
    uint32_t count() const { return items_.count(); }
    mzComVariantC item(int32_t index) const { return items_[checked(index)]; }
    mzComVariantArrayC items() const { return items_; }
    void removeAt(int32_t index) { items_.removeAt(checked(index)); }
    void removeAll() { items_.clear(); }

    uint32_t checked(int32_t index) const {
        if (uint32_t(index) >= count())
            proxyThrowExecuteException("There is no item " + mzComStringC::number(index), names.publicName);
        return uint32_t(index);
    }

    mzComVariantArrayC items_;
};

const proxyMethodEntry listC::members[] = {
    method<&listC::add>("Add"),
    method<&listC::count>("Count"),
    method<&listC::item>("Item"),
    method<&listC::removeAt>("RemoveAt"),
    method<&listC::removeAll>("RemoveAll"),
    property<&listC::items>("_array"),
    member<&listC::items>("", callMethod | callPropertyGet),
    method<&listC::item>(""),
    {},
};

// Entries stay in the order in which they were added.
class dictionaryC : public componentT<dictionaryC> {
public:
    static constexpr namesS names{"dictionaryC", "scripting.dictionary"};
    static const proxyMethodEntry members[];

private:
    // 1 and 1.0 are one key, and "1" is another. An object is known by its identity.
    using keyC = std::variant<std::monostate, bool, double, std::u16string, const mzIUnknown*>;
    enum compareModeE : int32_t { exactKeys, keysInAnyCase };

    void add(const mzComVariantC& key, const mzComVariantC& item) {
        if (!items_.try_emplace(keyOf(key), item.dereferenced()).second)
            refuse("The key '" + key.dereferenced().valueText() + "' is already present");
        keys_ << key.dereferenced();
    }

    mzComVariantC item(const mzComVariantC& key) const {
        const auto found = items_.find(keyOf(key));
        return found != items_.end() ? found->second : mzComVariantC();
    }

    bool exists(const mzComVariantC& key) const { return items_.contains(keyOf(key)); }
    uint32_t count() const { return keys_.count(); }
    mzIDispatchC keys() const { return makeScriptList(keys_); }
    int32_t compareMode() const { return compareMode_; }

    void setCompareMode(int32_t mode) {
        if (mode != exactKeys && mode != keysInAnyCase) refuse("The CompareMode must be 0 or 1");
        if (mode != compareMode_ && !items_.empty()) refuse("The CompareMode cannot change once there are entries");
        compareMode_ = mode;
    }

    keyC keyOf(const mzComVariantC& argument) const {
        const mzComVariantC key = argument.dereferenced();
        if (mzComStringC text; key.getString(text) == mzOk)
            return (compareMode_ == keysInAnyCase ? text.folded() : text).toStdWString();
        if (double number = 0; key.getDouble(number) == mzOk) return number;
        if (bool flag = false; key.getBool(flag) == mzOk) return flag;
        if (mzComPtrT<mzIUnknown> object; key.getObject(object) == mzOk) return queryAs<mzIUnknown>(object.get()).get();
        if (key.isArray()) refuse("A list cannot be a key");
        return {};
    }

    [[noreturn]] static void refuse(const mzComStringC& reason) {
        proxyThrowExecuteException(reason, names.publicName);
    }

    int32_t compareMode_ = exactKeys;
    mzComVariantArrayC keys_;
    std::unordered_map<keyC, mzComVariantC> items_;
};

const proxyMethodEntry dictionaryC::members[] = {
    method<&dictionaryC::add>("Add"),
    method<&dictionaryC::count>("Count"),
    method<&dictionaryC::item>("Item"),
    method<&dictionaryC::exists>("Exists"),
    method<&dictionaryC::keys>("Keys"),
    property<&dictionaryC::compareMode>("CompareMode"),
    member<&dictionaryC::setCompareMode>("CompareMode", callMethod | callPropertySet),
    method<&dictionaryC::item>(""),
    {},
};

const bool listAdded = addComponent<listC>();
const bool dictionaryAdded = addComponent<dictionaryC>();

} // namespace

mzIDispatchC makeScriptList(mzComVariantArrayC items) { return new listC(std::move(items)); }
