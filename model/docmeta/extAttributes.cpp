#include "model/docmeta/extAttributes.h"

#include "model/core/registry.h"

#include <algorithm>

namespace {

const bool extAttributesRegistered = registerClasses<mExtAttrBaseC, mExtAttrStrC, mExtAttrValC, mExtAttrVarC>();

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

int32_t findVarSectionStart(const mzComStringC& text) {
    // Unsigned, a separator that is missing lies behind any other.
    const uint32_t separator = std::min(uint32_t(text.find("},")), uint32_t(text.find("\",")));
    if (separator >= text.length()) return 0;
    const mzComStringC digits = text.mid(separator + 2, 3);
    const int64_t count = digits.toInt();
    const int64_t start = separator + (count != 0 || digits == "000" ? count + 5 : 3);
    return int32_t(std::clamp<int64_t>(start, 0, text.length()));
}

int32_t importVarAttributes(const mzComStringC& text, const mExtAttrListC& list) {
    const std::u16string characters = text.toStdWString();
    const std::u16string_view all = characters;
    for (auto open = all.find(u'{', std::size_t(findVarSectionStart(text))); open != all.npos;) {
        const auto equals = all.find(u'=', open);
        auto close = all.find(u'}', equals);
        while (close != all.npos && all[close - 1] == u'\\') close = all.find(u'}', close + 1);
        if (close == all.npos) break;

        if (const mzComStringC name(all.substr(open + 1, equals - open - 1)); !findExtAttr(list, name).isValid()) {
            auto variable = viewAs<mExtAttrListC>(list).add<mExtAttrVarC>();
            variable.setName(name);
            variable.setValue(mzComStringC(all.substr(equals + 1, close - equals - 1)));
        }
        open = all.find(u'{', close);
    }
    return 0;
}

mzComStringC getHeadMField(const mzComStringC& text) {
    const mzComStringC head = text.left(uint32_t(findVarSectionStart(text)));
    const int32_t mark = head.find("{M=");
    if (mark < 0) return {};
    mzComStringC rest = head.mid(uint32_t(mark) + 3);
    return rest.contains('}') ? rest.takeToken("}") : mzComStringC();
}
