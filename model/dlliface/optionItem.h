// One setting of an option page, with its type, its default and the value that the user has chosen.
// OPTITEM(ID DESC TYP GROUP DEFVAL(value) VAL(value) HIG); a page's own type is OPTTYPE(ID TYP).
#pragma once

#include "model/core/view.h"

// Pages, groups, items, types and dependencies all go by an identifier.
class mDllIfaceIdentifiedC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    mzComStringC getId(bool* found = nullptr) const { return getString<"ID">(found); }
    bool hasId() const { return hasChild<"ID">(); }
    void setId(const mzComStringC& id) { setString<"ID">(id); }
    // In any letter case.
    bool goesBy(const mzComStringC& id) const { return getId().compare(id, ignoreCase) == 0; }
};

class mDllIfaceOptBaseC : public mDllIfaceIdentifiedC {
public:
    using mDllIfaceIdentifiedC::mDllIfaceIdentifiedC;

    mzComStringC getType(bool* found = nullptr) const { return getString<"TYP">(found); }
    bool hasType() const { return hasChild<"TYP">(); }
    void setType(const mzComStringC& type) { setString<"TYP">(type); }

    // These know the built-in types only; a page resolves its own.
    bool isKnownType() const;
    bool isStringType() const;
    bool isSelectionType() const;
};

class mDllIfaceOptTypeC : public mDllIfaceOptBaseC {
public:
    using mDllIfaceOptBaseC::mDllIfaceOptBaseC;
    static constexpr const char* classKey = "OPTTYPE";
};

class mDllIfaceOptItemC : public mDllIfaceOptBaseC {
public:
    using mDllIfaceOptBaseC::getString;
    using mDllIfaceOptBaseC::mDllIfaceOptBaseC;
    static constexpr const char* classKey = "OPTITEM";

    void setDescription(const mzComStringC& label) { setString<"DESC">(label); }
    mzComStringC getGroup(bool* found = nullptr) const { return getString<"GROUP">(found); }
    void setGroup(const mzComStringC& name) { setString<"GROUP">(name); }
    void setHig(double hig) { setNumber<"HIG">(hig); }
    bool hasDefault() const { return hasChild<"DEFVAL">(); }
    void setDefault(double value) { setNumber<"DEFVAL">(value); }

    // For a selection an empty "VAL" is a value too: nothing is selected.
    bool hasValue() const { return countsAsValue(valueHolder()); }
    // The value, or else the item's default; a number and a text are read as each other.
    mzComStringC getValueText() const;
    double getValueDouble() const;
    // Without a value these answer with the caller's default, not with the item's.
    int32_t getInt(int32_t fallback) const { return hasValue() ? toInteger(getValueDouble()) : fallback; }
    bool getBool(bool fallback) const { return hasValue() ? getValueDouble() != 0 : fallback; }
    double getDouble(double fallback) const { return hasValue() ? getValueDouble() : fallback; }
    mzComStringC getString(const mzComStringC& fallback) const { return hasValue() ? getValueText() : fallback; }

    void setValueText(const mzComStringC& value);
    void setValueDouble(double value);
    void setValueInt(int32_t value) { setValueDouble(value); }
    // Takes over the source's value and its default, each if it has one.
    void copyValueFrom(const mDllIfaceOptItemC& source);
    // The value is dropped when the other version of this item has one of another kind, such as a text for a number.
    void dropValueUnlike(const mDllIfaceOptItemC& other);

    // A value may be a whole subtree. The empty text stands for no value; one that describes no "VAL" changes nothing.
    mzComStringC getValueTreeText() const { return hasValue() ? valueHolder().treeText() : mzComStringC(); }
    void setValueTreeText(const mzComStringC& text);

private:
    metaTreePtrT valueHolder() const { return findChild(keyText<"VAL">()); }
    metaTreePtrT defaultHolder() const { return findChild(keyText<"DEFVAL">()); }
    bool countsAsValue(metaTreePtrT holder) const { return holder.firstChild() || (holder && isSelectionType()); }
    metaTreePtrT valueOrDefault() const;
    void replaceHolder(const mzComStringC& key, metaTreePtrT original);
    void clearValue() { replaceHolder(keyText<"VAL">(), {}); }
};
