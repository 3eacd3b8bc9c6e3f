#include "model/docmeta/partShell.h"

#include "model/core/visits.h"

namespace {

// A value may refer to itself.
constexpr int mostReplacements = 1000;

mzComStringC withForwardSlashes(mzComStringC fileName) { return fileName.replace("\\", "/"); }

mzComStringC findListedFile(const metaObjListStrContainerC& files, const mzComStringC& wanted) {
    for (const mzComStringC& stored : files.getAll())
        if (mzComStringC entry = withForwardSlashes(stored); entry.compare(wanted, ignoreCase) == 0) return entry;
    return {};
}

} // namespace

pShellMemberSetC pShellDocBaseRootC::getMembers() { return child<pShellMemberSetC>(); }

pShellDocBaseC pShellDocBaseRootC::findDocument(const mzComStringC& cadIdent) const {
    return pShellDocBaseC(walkLinks(getNode(), [&](metaTreePtrT node, auto& next) {
        const pShellDocBaseC document(node);
        if (document.getCadIdent() == cadIdent) return true;
        document.findChild<pShellMemberSetC>().forEach(
            [&](const pShellDocBaseC& member) { next.push_back(member.getNode()); });
        return false;
    }));
}

mzComStringC pShellDocBaseRootC::findFile(const mzComStringC& fileName) {
    if (fileName.isEmpty()) return {};
    const mzComStringC wanted = withForwardSlashes(fileName);
    const mzComStringC used = findListedFile(getUsedFiles(), wanted);
    return used.isEmpty() ? findListedFile(getWantFiles(), wanted) : used;
}

mzComStringC pShellDocBaseRootC::resolveDefaultNb() {
    mzComStringC text = getDefaultNb();
    const pShellCurVarSetC variables = getCurVarSet();
    for (int done = 0; done < mostReplacements; ++done) {
        const int32_t dollar = text.find("$");
        const int32_t dot = dollar < 0 ? -1 : text.find(".", uint32_t(dollar));
        if (dot < 0) break;
        const auto start = uint32_t(dollar), nameLength = uint32_t(dot - dollar - 1);
        text.replace(start, nameLength + 2, variables.find(text.mid(start + 1, nameLength)).getValue());
    }
    return text;
}

pShellVariantC pShellDocBaseRootC::addVariant(const mzComStringC& name, const mzComStringC& value, bool replace) {
    pShellVariantC candidate = pShellVariantC::createNew();
    candidate.setName(name);
    candidate.setValue(value);
    if (pShellVariantC existing(findEqualChild(candidate.getNode())); existing.isValid()) {
        if (!replace) return existing;
        existing.getNode().destroy();
    }
    return pShellVariantC(appendChild(candidate.getNode(), true));
}
