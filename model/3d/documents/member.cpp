/*
 * Links members to their assembly and takes connection references and member paths apart. A
 * reference is split at its first "@", which works because a name holds none, while the path
 * behind it may hold several.
 */
#include "model/3d/documents/member.h"

#include "model/3d/documents/assembly.h"
#include "model/core/registry.h"

namespace {

const bool memberRegistered = registerClass<m3dMemberC, m3dGeomOpBaseC>();

} // namespace

m3dMembersC m3dMemberC::getOwnerMembers() const { return m3dMembersC(getParent()); }

m3dAsmC m3dMemberC::getOwnerAssembly() const { return m3dAsmC(getParent()); }

m3dConnPointC m3dMemberC::findConnPoint(const mzComStringC& name) const {
    m3dDocumentC document = getDocument();
    return isPartDocument(document.getNode()) ? document.getConnections().findByName(name) : m3dConnPointC();
}

m3dAsmC m3dMembersC::getAssembly() const { return viewAs<m3dAsmC>(*this); }

int m3dMembersC::scale(double factor) {
    // Stays open during the loop so that the members share one record of visited documents.
    // Without it, a part embedded once but reached again would be scaled twice, by 4 instead of 2
    // for a factor of 2.
    const m3dChangeC oneForAll;
    forEach([&](m3dMemberC& member) { member.scale(factor); });
    return 1;
}

int m3dMembersC::transformPlacements(const mMatrixT<4>& matrix) {
    forEach([&](m3dMemberC& member) { member.transformPlacement(matrix); });
    return 1;
}

// "2@5@3" gives 3 and leaves "2@5". Without an "@" the search gives -1, so the whole rest is read
// as the index and nothing is left.
int32_t m3dMemberPathC::popLastIndex() {
    const int32_t at = rest_.findLast(keyText<"@">());
    const int32_t index = rest_.mid(uint32_t(at + 1)).toInt();
    rest_ = rest_.left(uint32_t(std::max(at, 0)));
    return index;
}

mzComStringC splitReferenceName(const mzComStringC& reference) {
    return reference.left(uint32_t(std::max(reference.find(keyText<"@">()), 0)));
}

m3dMemberPathC splitReferencePath(const mzComStringC& reference) {
    const int32_t at = reference.find(keyText<"@">());
    return at < 0 ? m3dMemberPathC() : m3dMemberPathC(reference.mid(uint32_t(at + 1)));
}

// The name must have passed isReferenceName, or a later split would cut it short.
mzComStringC replaceReferenceName(const mzComStringC& reference, const mzComStringC& name) {
    return name + "@" + splitReferencePath(reference).getText();
}
