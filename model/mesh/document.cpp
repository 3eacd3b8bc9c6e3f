/*
 * Gives mesh parts and assemblies one set of operations and lets a document of another kind carry
 * either as a representation. Calls on a general view are bound to the registered class, which
 * does the work on its own tree. The representation finds its mesh and hands the call to such a
 * view, so it need not know which of the two it holds. The box serves both and treats missing
 * corners as empty.
 */
#include "model/mesh/document.h"

#include "model/core/registry.h"
#include "model/mesh/assembly.h"
#include "model/mesh/part.h"

namespace {

using meshBindingC = metaObjectInterfaceBindingT<mMeshDocC>;

// The initialiser runs for its effect at load: it makes this class known as a kind of
// representation, so that calls on a list of representations can reach a mesh.
const bool meshContentRegistered = registerClass<mMeshGeomRepContentC, mGeomRepresentationC>();

} // namespace

std::optional<mBoxT<3>> mMeshSizeC::getBox() const {
    bool hasLow = false, hasHigh = false;
    const mBoxT<3> box{findChild<mMeshSizeMinPkC>().getVector(&hasLow),
                       findChild<mMeshSizeMaxPkC>().getVector(&hasHigh)};
    // The corners of a real box may have changed places in a turn.
    const mVectorT<3> size = box.high - box.low;
    // All three extents must be far below zero. Corners from 1e10 to -1e10 give -2e10, and still
    // -2e7 after a change from millimetres to metres, so both count as empty. A box turned round
    // in x, from 5 to -5, gives -10 there and is kept.
    const bool enclosesNothing = std::max({size.x(), size.y(), size.z()}) < -1e7;
    return hasLow && hasHigh && !enclosesNothing ? std::optional(box) : std::nullopt;
}

void mMeshSizeC::setBox(const std::optional<mBoxT<3>>& box) {
    if (box) {
        getMinPoint().set(box->low);
        getMaxPoint().set(box->high);
    } else {
        // Both corners go, as getBox takes a missing one as the sign of an empty box.
        removeChild<mMeshSizeMinPkC>();
        removeChild<mMeshSizeMaxPkC>();
    }
}

void mMeshSizeC::transform(const mMatrixT<4>& matrix) {
    // An empty box is left as it is stored, so its huge corners are never turned into something
    // that looks real.
    if (const auto box = getBox()) setBox(box->transformed(matrix));
}

void mMeshSizeC::merge(const mMeshSizeC& other) {
    const auto added = other.getBox();
    if (!added) return;
    // An empty box starts from the added one, so the origin does not slip into the result.
    mBoxT<3> box = getBox().value_or(*added);
    box.enclose(*added);
    setBox(box);
}

bool mMeshDocC::isPart() const { return hasKey<mMeshPartC>(); }
bool mMeshDocC::isAssembly() const { return hasKey<mMeshAsmC>(); }
bool mMeshDocC::isPooled() const { return carriesKey(getParent(), classKeyOf<mMeshDocPoolC>()); }

void mMeshDocC::setUnitBase(double unitBase, bool withDocuments) {
    if (const meshBindingC document{*this}) document->setUnitBase(unitBase, withDocuments);
}

void mMeshDocC::transform(const mMatrixT<4>& matrix) {
    if (const meshBindingC document{*this}) document->transform(matrix);
}

void mMeshDocC::scale(double factor) {
    if (const meshBindingC document{*this}) document->scale(factor);
}

mMeshPrefsC mMeshDocC::getPreferences() {
    if (const meshBindingC document{*this}) return document->getPreferences();
    return {};
}

mMatrixT<4> mMeshDocC::scalingBy(double factor) {
    // The identity supplies the rest of the matrix; the factor enters the three axes alone, which
    // leaves the origin in place.
    return mMatrixT<4>().setIdentity().setXAxis({factor, 0, 0}).setYAxis({0, factor, 0}).setZAxis({0, 0, factor});
}

metaObjectC mMeshGeomRepContentC::getContent() const {
    const metaTreePtrT part = findChild(classKeyOf<mMeshPartC>());
    // An assembly is looked for only when there is no part, so a leftover part would hide it. That
    // is why setContent removes the other meshes.
    return metaObjectC(part ? part : findChild(classKeyOf<mMeshAsmC>()));
}

void mMeshGeomRepContentC::setContent(const mMeshDocC& document) {
    const auto isMesh = [](const mMeshDocC& each) { return each.isPart() || each.isAssembly(); };
    // Without a copy the node itself moves here and leaves its former parent. The old content is
    // still present at this point.
    const mMeshDocC content(appendChild(document.getNode(), document.isOwner() || document.isPooled()));
    // When nothing was appended, or something other than a mesh, the old content stays.
    if (!isMesh(content)) return;
    forEachChild<mMeshDocC>([&](const mMeshDocC& each) {
        if (isMesh(each) && each.getNode() != content.getNode()) each.getNode().destroy();
    });
}

bool mMeshGeomRepContentC::scale(double factor) {
    // The content comes as a plain object; the view as a mesh document is what leads the call on
    // to the part or assembly.
    viewAs<mMeshDocC>(getContent()).scale(factor);
    return true;
}

bool mMeshGeomRepContentC::transform(const mMatrixT<4>& matrix) {
    viewAs<mMeshDocC>(getContent()).transform(matrix);
    return true;
}

void mMeshGeomRepContentC::setUnitBase(double unitBase, bool withDocuments) {
    viewAs<mMeshDocC>(getContent()).setUnitBase(unitBase, withDocuments);
}

void setPointPair(metaObjListPoint3dContainerC& list, const mVectorT<3>& first, const mVectorT<3>& second) {
    list.getOrCreateAt(0).set(first);
    // Points after the second are left alone.
    list.getOrCreateAt(1).set(second);
}

void getPointPair(const metaObjListPoint3dContainerC& list, mVectorT<3>& first, mVectorT<3>& second) {
    // Both results are overwritten, so values that a caller put there beforehand do not survive as
    // defaults.
    first = list.getAt(0).getVector();
    second = list.getAt(1).getVector();
}
