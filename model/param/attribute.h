// The named properties of a model, and their values as texts with translations.
// PATTR(PMODELREF NAME TYPE PATTRIREFS), PATTRI(PATTRIBUTEREF VALUE PTRANSS(PAIR(PLANG PTRANS) ...))
#pragma once

#include "model/core/dictionary.h"
#include "model/param/entity.h"

using m3dParamLanguageC = metaObjTaggedT<metaObjStrC, "PLANG">;
using m3dParamTranslationC = metaObjTaggedT<metaObjStrC, "PTRANS">;
using m3dParamTranslationsC = metaObjTaggedT<metaObjDictTemplateC<m3dParamLanguageC, m3dParamTranslationC>, "PTRANSS">;

// The name and the type stand here once for the whole attribute; the values stand in its
// instances, which refer back to it by position.
class m3dParamAttributeC : public m3dParamDefinitionT<m3dParamAttributeInstanceC> {
public:
    using m3dParamDefinitionT::m3dParamDefinitionT;
    static constexpr const char* classKey = "PATTR";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    int32_t getModelRef(bool* found = nullptr) const { return reference<m3dParamModelC>(found); }
    template<class E = m3dParamModelC>
    E getModel() const {
        return referenced<E>();
    }
    // Searches only the instances this attribute lists. The value is compared as text and not as a
    // number, so "1.0" does not find an instance that holds "1".
    template<class E = m3dParamAttributeInstanceC>
    E findInstanceByValue(const mzComStringC& text) {
        return findListedWith<E, "VALUE">(text);
    }

    int32_t getType(bool* found = nullptr) const { return getInt<"TYPE">(found); }
    // Types that differ by 5 share a group: 0 and 5 here, up to 3 and 8 in group 3. So type 7 is
    // in group 2, since 7 - 5 = 2, while 4 and 9 are in none of the four.
    bool isTypeGroup0() const { return getType() == 0 || getType() == 5; }
    bool isTypeGroup1() const { return getType() == 1 || getType() == 6; }
    bool isTypeGroup2() const { return getType() == 2 || getType() == 7; }
    bool isTypeGroup3() const { return getType() == 3 || getType() == 8; }
};

// Holds one value of an attribute. Name, type and type group are asked of the attribute at each
// call, so they follow a change made there.
class m3dParamAttributeInstanceC : public m3dParamEntityC {
public:
    using m3dParamEntityC::m3dParamEntityC;
    static constexpr const char* classKey = "PATTRI";

    int32_t getAttributeRef(bool* found = nullptr) const { return reference<m3dParamAttributeC>(found); }
    m3dParamAttributeC getAttribute() const { return referenced<m3dParamAttributeC>(); }
    mzComStringC getName() const { return getAttribute().getName(); }
    int32_t getType() const { return getAttribute().getType(); }
    bool isTypeGroup0() const { return getAttribute().isTypeGroup0(); }
    bool isTypeGroup1() const { return getAttribute().isTypeGroup1(); }
    bool isTypeGroup2() const { return getAttribute().isTypeGroup2(); }
    bool isTypeGroup3() const { return getAttribute().isTypeGroup3(); }
    // Those that find this instance by its attribute's name.
    metaBlockArrayT<m3dParamModelInstanceC> getModelInstances() const;

    mzComStringC getValue(bool* found = nullptr) const { return getString<"VALUE">(found); }
    // The value is stored as text and converted at each call. None of these conversions looks at
    // the attribute's type; the caller has to choose the one that fits.
    double getValueAsDouble() const { return getValue().toDouble(); }
    int32_t getValueAsInteger() const { return getValue().toLong(); }
    // Goes by way of the integer: "0" is false, "1" and "-3" are true.
    bool getValueAsBool() const { return getValue().toInt() != 0; }

    // Not const, because child() creates the PTRANSS node if there is none; so even counting the
    // translations can write to the tree.
    m3dParamTranslationsC getTranslations() { return child<m3dParamTranslationsC>(); }
    int32_t getTranslationCount() { return getTranslations().getPairCount(); }
    // The first for that language; no other language stands in.
    mzComStringC getTranslation(const mzComStringC& language) {
        return getTranslations().getPair(language).getPairValue().getValue();
    }
    // Adds a pair without looking whether the language is there already, so it replaces no earlier
    // text. The answer is 1 in every case.
    int addTranslation(const mzComStringC& language, const mzComStringC& text) {
        auto pair = getTranslations().addPair();
        pair.getPairKey().setValue(language);
        pair.getPairValue().setValue(text);
        return 1;
    }
};
