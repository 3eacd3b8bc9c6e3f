#include "model/docmeta/extAttributes.h"

#include "model/core/registry.h"

namespace {

const bool extAttrStrRegistered = registerClass<mExtAttrStrC, mExtAttrBaseC>();
const bool extAttrValRegistered = registerClass<mExtAttrValC, mExtAttrBaseC>();
const bool extAttrVarRegistered = registerClass<mExtAttrVarC, mExtAttrBaseC>();

// The first bound view that `pick` makes of the lists that stand for the language.
auto pickByLanguage(metaObjectVirtualDataBaseC& owner, const mzComStringC& language, bool useDefault, auto pick) {
    mExtAttrLanguageListC languages = getExtAttrLanguageList(owner);
    auto picked = pick(languages.getPair(language).getPairValue());
    if (picked.isValid() || !useDefault) return picked;
    picked = pick(languages.getPair("default").getPairValue());
    return picked.isValid() ? picked : pick(getExtAttrList(owner));
}

} // namespace

mzComStringC mExtAttrBaseC::getValueText() const {
    if (const metaObjectInterfaceBindingT<mExtAttrBaseC> attribute{*this}) return attribute->getValueText();
    return {};
}

mExtAttrBaseC findExtAttr(const mExtAttrListC& list, const mzComStringC& name) {
    return list.findChildIf<mExtAttrBaseC>(
        [&](const mExtAttrBaseC& each) { return each.getName().compare(name, ignoreCase) == 0; });
}

mExtAttrListC getExtAttrListForLanguage(metaObjectVirtualDataBaseC& owner, const mzComStringC& language,
                                        bool useDefault) {
    return pickByLanguage(owner, language, useDefault, [](const mExtAttrListC& list) { return list; });
}

mExtAttrBaseC getExtAttrForLanguage(metaObjectVirtualDataBaseC& owner, const mzComStringC& language,
                                    const mzComStringC& name, bool useDefault) {
    return pickByLanguage(owner, language, useDefault,
                          [&](const mExtAttrListC& list) { return findExtAttr(list, name); });
}
