/*
 * Keeps an assembly's placements, pool and box in step when it is moved, scaled or given another
 * unit. Members refer to documents by pool position, so whatever changes lengths must treat the
 * placements and the documents alike. Changes that go down into nested assemblies run over a list
 * of nodes still to do, to which each assembly adds its own nested ones.
 */
#include "model/mesh/assembly.h"

#include "model/core/registry.h"
#include "model/core/visits.h"

namespace {

const bool meshAssemblyRegistered = registerClass<mMeshAsmC, mMeshDocC>();

// The members that have a document. The pool is walked once, where `getDocument` would walk it for each of them.
void forEachPlacedMesh(mMeshAsmC& assembly, auto action) {
    const mMeshMembersC members = assembly.getMembers();
    std::vector<metaTreePtrT> pool;
    // The vector must keep the order of the pool, since a member's number is used as its index.
    // The action must therefore neither add nor remove pool entries.
    assembly.findChild<mMeshDocPoolC>().forEachChild<metaObjectC>(
        [&](const metaObjectC& entry) { pool.push_back(entry.getNode()); });

    members.forEach([&](const mMeshMemberC& member) {
        const int32_t position = member.getPoolId();
        // With three entries, positions 0 to 2 are served; a member with -1 or 3 is passed over.
        if (position >= 0 && position < std::ssize(pool)) action(member, mMeshDocC(pool[std::size_t(position)]));
    });
}

} // namespace

int32_t mMeshDocPoolC::add(metaTreePtrT document, bool copy) {
    if (!copy && document.getParent() == getNode()) return indexOf(document);
    // Taking entry 0 out of another pool would make a member there with position 1 name the former
    // entry 2, hence the copy. With three entries before, the new one answers 3.
    return appendChild(document, copy || mMeshDocC(document).isPooled()) ? getChildCount() - 1 : -1;
}

mMeshMembersC mMeshMemberC::getMembers() const { return mMeshMembersC(getParent()); }
mMeshAsmC mMeshMembersC::getAssembly() const { return mMeshAsmC(getParent()); }

mMeshDocC mMeshMemberC::getDocument() const {
    return mMeshDocC(getMembers().getAssembly().getDocumentPool().getChildAt(getPoolId()));
}

void mMeshMemberC::setDocument(metaTreePtrT document, bool copy) {
    // The document named before stays in the pool, as other members may name it too.
    const int32_t position = getMembers().getAssembly().getDocumentPool().add(document, copy);
    if (position >= 0) setPoolId(position);
}

void mMeshAsmC::setUnitBase(double unitBase, bool withDocuments) {
    if (!isUnit(unitBase)) return;
    metaVisitsC visits;
    walkLinks(getNode(), [&](metaTreePtrT node, auto& nested) {
        mMeshAsmC assembly(node);
        // Must be asked before the new unit is stored, because afterwards there would be no
        // difference left to convert.
        const auto factor = assembly.getPreferences().factorTo(unitBase);
        if (!factor) return false;
        assembly.getPreferences().setUnitBase(unitBase);
        // From millimetres to metres the factor is 0.001, and a translation of 500 becomes 0.5.
        // Even with factor 1 the walk goes on, since the documents may have other units.
        if (*factor != 1) assembly.scaleMembers(*factor);
        if (!withDocuments) return false;

        forEachPlacedMesh(assembly, [&](const mMeshMemberC&, mMeshDocC document) {
            // Several members may name one document; it is handled at the first of them.
            if (!visits.enter(document.getNode())) return;
            if (document.isAssembly())
                nested.push_back(document.getNode());
            else
                document.setUnitBase(unitBase, true);
        });
        return false;
    });
}

void mMeshAsmC::transform(const mMatrixT<4>& matrix) {
    getSize().transform(matrix);
    // The new matrix acts after the placement: a move by 10 along x takes a member from 5 to 15.
    // The documents keep their own coordinates, or they would move twice.
    getMembers().forEach([&](mMeshMemberC& member) { member.setMatrix(matrix * member.getMatrix()); });
}

void mMeshAsmC::scale(double factor) {
    walkLinks(getNode(), [&](metaTreePtrT node, auto& nested) {
        mMeshAsmC assembly(node);
        assembly.scaleMembers(factor);
        // No record of visits is needed here: a node has one parent, so the walk over pools meets
        // each document once.
        assembly.getDocumentPool().forEachChild<mMeshDocC>([&](mMeshDocC& document) {
            if (document.isAssembly())
                nested.push_back(document.getNode());
            else
                document.scale(factor);
        });
        return false;
    });
}

void mMeshAsmC::scaleMembers(double factor) {
    getMembers().forEach([&](mMeshMemberC& member) {
        // Only translations grow, because the documents are scaled themselves. With factor 2, a
        // point at 3 in a part placed at 5 goes from 8 to 6 + 10 = 16.
        member.getMatrixObject().scale(factor);
        member.getExplosionMatrix().scale(factor);
    });
    getSize().transform(scalingBy(factor));
}

// Nested assemblies must have their boxes up to date first, since this does not go down into them.
void mMeshAsmC::updateSize() {
    std::optional<mBoxT<3>> whole;
    forEachPlacedMesh(*this, [&](const mMeshMemberC& member, const mMeshDocC& document) {
        const auto box = document.findChild<mMeshSizeC>().getBox();
        if (!box) return;
        const mBoxT<3> placed = box->transformed(member.getMatrix());
        if (!whole) whole = placed;
        whole->enclose(placed);
    });
    // When no member has a box, this clears the stored one.
    getSize().setBox(whole);
}
