// Data in the shape of an INI file, below any node. Names and keys match in any letter case, and the last one counts.
// owner(SECTION(NAME ENTRY(KEY TEXT) ...) ...)
#pragma once

#include "model/core/lists.h"

class mIniBaseC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class mIniSectionC : public mIniBaseC {
public:
    using mIniBaseC::mIniBaseC;
    static constexpr const char* classKey = "SECTION";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
};

class mIniEntryC : public mIniBaseC {
public:
    using mIniBaseC::mIniBaseC;
    static constexpr const char* classKey = "ENTRY";

    mzComStringC getEntryKey(bool* found = nullptr) const { return getString<"KEY">(found); }
    mzComStringC getText(bool* found = nullptr) const { return getString<"TEXT">(found); }
};

template<class Item, auto NameOf>
class mIniListT : public metaObjKeyContainerTemplateC<Item> {
public:
    using metaObjKeyContainerTemplateC<Item>::metaObjKeyContainerTemplateC;

protected:
    Item findLast(const mzComStringC& name) const {
        for (int32_t index = this->getCount(); index-- > 0;)
            if (Item each = this->getAt(index); (each.*NameOf)(nullptr).compare(name, ignoreCase) == 0) return each;
        return {};
    }
};

class mIniSectionsC : public mIniListT<mIniSectionC, &mIniSectionC::getName> {
public:
    using mIniListT::mIniListT;

    mIniSectionC findSection(const mzComStringC& name) const { return findLast(name); }
};

class mIniEntriesC : public mIniListT<mIniEntryC, &mIniEntryC::getEntryKey> {
public:
    using mIniListT::mIniListT;

    mIniEntryC findEntry(const mzComStringC& key) const { return findLast(key); }
    // An entry without a text is found all the same.
    mzComStringC getValue(const mzComStringC& key, bool* found = nullptr) const {
        const mIniEntryC entry = findEntry(key);
        if (found) *found = entry.isValid();
        return entry.getText();
    }
    mzComStringC getValue(const mzComStringC& key, const mzComStringC& fallback) const {
        const mIniEntryC entry = findEntry(key);
        return entry.isValid() ? entry.getText() : fallback;
    }
};
