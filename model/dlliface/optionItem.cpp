/*
 * Answers what type an option item has and reads, writes and copies its value. A value is the
 * first child of a VAL holder, and the first child of DEFVAL stands in when there is none. The
 * setters clear the old VAL holders before they write, and copying goes through replaceHolder, so
 * that no older holder is found first.
 */
#include "model/dlliface/optionItem.h"

namespace {

struct builtInTypeS {
    std::u16string_view name;
    bool isString = false;
    bool isSelection = false;
};

// The first flag is isString, the second isSelection: intsel is a selection but no string, strsel
// is both. Names must match exactly, so "Int" is not a built-in type.
constexpr builtInTypeS builtInTypes[] = {
    {u"int"},
    {u"dbl"},
    {u"bool"},
    {u"compound"},
    {u"str", true},
    {u"file", true},
    {u"dir", true},
    {u"intsel", false, true},
    {u"strsel", true, true},
};

// One without a name when there is none.
builtInTypeS builtInTypeOf(const mDllIfaceOptBaseC& record) {
    const std::u16string name = record.getType().toStdWString();
    for (const builtInTypeS& type : builtInTypes)
        if (type.name == name) return type;
    return {};
}

} // namespace

// An empty name is the sign for "not found", so no entry of the table may have an empty name.
bool mDllIfaceOptBaseC::isKnownType() const { return !builtInTypeOf(*this).name.empty(); }
bool mDllIfaceOptBaseC::isStringType() const { return builtInTypeOf(*this).isString; }
bool mDllIfaceOptBaseC::isSelectionType() const { return builtInTypeOf(*this).isSelection; }

metaTreePtrT mDllIfaceOptItemC::valueOrDefault() const {
    // Null when neither holder has a child.
    const metaTreePtrT value = valueHolder().firstChild();
    return value ? value : defaultHolder().firstChild();
}

mzComStringC mDllIfaceOptItemC::getValueText() const {
    const metaTreePtrT value = valueOrDefault();
    // Fourteen significant digits hide the rounding of binary fractions: 0.1 + 0.2 reads as 0.3.
    return value.isNumber() ? mzComStringC::number(value.getDouble(), 'g', 14) : readValue<mzComStringC>(value);
}

double mDllIfaceOptItemC::getValueDouble() const {
    const metaTreePtrT value = valueOrDefault();
    return value.isString() ? value.getString().toDouble() : readValue<double>(value);
}

// A copy of the original, if there is one, becomes the last child. All other holders go, or they would hide it.
void mDllIfaceOptItemC::replaceHolder(const mzComStringC& key, metaTreePtrT original) {
    // The copy is made before anything is removed, so the original may itself be one of the
    // holders that go. Without an original the copy is null, and the loop runs until no holder
    // with the key is left.
    const metaTreePtrT copy = original ? appendChild(original, true) : original;
    while (findChild(key) != copy && removeChild(key)) {
    }
}

void mDllIfaceOptItemC::setValueText(const mzComStringC& value) {
    clearValue();
    setString<"VAL">(value);
}

void mDllIfaceOptItemC::setValueDouble(double value) {
    clearValue();
    setNumber<"VAL">(value);
}

void mDllIfaceOptItemC::copyValueFrom(const mDllIfaceOptItemC& source) {
    if (source.getNode() == getNode()) return;
    // What the source lacks stays as it is here: a source without a value doesn't clear this
    // item's value.
    if (source.hasValue()) replaceHolder(keyText<"VAL">(), source.valueHolder());
    if (source.hasDefault()) replaceHolder(keyText<"DEFVAL">(), source.defaultHolder());
}

void mDllIfaceOptItemC::dropValueUnlike(const mDllIfaceOptItemC& other) {
    const metaTreePtrT own = valueHolder().firstChild(), others = other.valueHolder().firstChild();
    if (own && others && !own.compareValues(others)) clearValue();
}

void mDllIfaceOptItemC::setValueTreeText(const mzComStringC& text) {
    if (text.isEmpty()) return clearValue();
    const metaNodeChainC parsed(parseTree(text));
    const metaTreePtrT holder = parsed.first();
    // An empty VAL counts for a selection only. For an item of type int it passes null on, which
    // clears the value.
    if (carriesKey(holder, keyText<"VAL">()))
        replaceHolder(keyText<"VAL">(), countsAsValue(holder) ? holder : metaTreePtrT());
}
