// The options with which an object's document is to be created. Their keys are stored in upper case.
// owner(CREAOPTSETS(CREAOPTSET(KEY VAL) ...) CREAOPTATTRMAP(PAIR(key EXTATTRLIST) ...))
#pragma once

#include "model/docmeta/extAttributes.h"

class mDocumentCreationOptionSettingC : public metaObjectC {
public:
    using metaObjectC::getString;
    using metaObjectC::metaObjectC;
    static constexpr const char* classKey = "CREAOPTSET";

    mzComStringC getOptionKey(bool* found = nullptr) const { return getString<"KEY">(found); }
    void setOptionKey(const mzComStringC& key) { setString<"KEY">(key.transformed()); }

    // The value is a text, and the empty one counts as none.
    mzComStringC getString(const mzComStringC& fallback) const { return isSet() ? value() : fallback; }
    int32_t getInt(int32_t fallback) const { return isSet() ? value().toInt() : fallback; }
    double getDouble(double fallback) const { return isSet() ? value().toDouble() : fallback; }

private:
    mzComStringC value() const { return getString<"VAL">(); }
    bool isSet() const { return !value().isEmpty(); }
};

class mDocumentCreationOptionSettingsC : public metaObjKeyContainerTemplateC<mDocumentCreationOptionSettingC> {
public:
    using metaObjKeyContainerTemplateC::metaObjKeyContainerTemplateC;
    static constexpr const char* classKey = "CREAOPTSETS";

    int32_t count() const { return getCount(); }

    // Among all children, whatever their tag.
    mDocumentCreationOptionSettingC find(const mzComStringC& key, bool create) {
        auto setting = findChildWith<mDocumentCreationOptionSettingC, "KEY">(key.transformed());
        if (setting.isValid() || !create) return setting;
        setting = add();
        setting.setOptionKey(key);
        return setting;
    }

    metaBlockArrayT<mzComStringC> getKeysWithPrefix(const mzComStringC& prefix) const {
        const mzComStringC start = prefix.transformed();
        metaBlockArrayT<mzComStringC> keys;
        forEach([&](const mDocumentCreationOptionSettingC& each) {
            if (const mzComStringC key = each.getOptionKey(); key.startsWith(start)) keys.pushBack(key);
        });
        return keys;
    }
};

// Its tag and its fields are the writer's: nothing here looks at a key.
class mDocumentCreationOptionAttrMapKeyC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class mDocumentCreationOptionAttrMapC : public metaObjDictTemplateC<mDocumentCreationOptionAttrMapKeyC, mExtAttrListC> {
public:
    using metaObjDictTemplateC::metaObjDictTemplateC;
    static constexpr const char* classKey = "CREAOPTATTRMAP";
};

inline mDocumentCreationOptionSettingsC getCreationOptionSettings(metaObjectVirtualDataBaseC& owner) {
    return owner.child<mDocumentCreationOptionSettingsC>();
}
inline mDocumentCreationOptionSettingC getCreationOptionSetting(metaObjectVirtualDataBaseC& owner,
                                                                const mzComStringC& key, bool create) {
    return getCreationOptionSettings(owner).find(key, create);
}
inline mDocumentCreationOptionAttrMapC getCreationOptionAttrMap(metaObjectVirtualDataBaseC& owner) {
    return owner.child<mDocumentCreationOptionAttrMapC>();
}
// Unbound when the map is empty.
inline mExtAttrListC getFirstCreationOptionAttrList(metaObjectVirtualDataBaseC& owner) {
    return getCreationOptionAttrMap(owner).getAt(0).getPairValue();
}
