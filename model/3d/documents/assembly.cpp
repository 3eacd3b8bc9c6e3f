/*
 * Finds the way between an assembly and its nested members, and applies scaling, movement and
 * collecting to what lies below. Upwards it climbs from a member through the parents, which works
 * for embedded documents alone; downwards it follows the positions of a path, or visits the parts
 * one after another, and also passes through references. Placements are multiplied on the way, so
 * the results are in the coordinates of the assembly that was asked.
 */
#include "model/3d/documents/assembly.h"

#include "model/3d/annotations/cosmeticSketch.h"
#include "model/core/registry.h"

namespace {

const bool assemblyRegistered = registerClass<m3dAsmC, m3dGeomOpBaseC>() && registerClass<m3dAsmC, m3dDocumentC>();

// The members between an assembly and one of its parts.
class m3dWayDownC {
public:
    // The first step stands for the assembly itself. Its placement is never used, as `lift` stops
    // before it.
    explicit m3dWayDownC(const mMatrixT<4>& view) : steps_{{{}, view}} {}

    void goTo(std::size_t depth, const mMatrixT<4>& placement) {
        // Keeps the steps above the member and drops those of its predecessor. After a member at
        // depth 2 there are four steps; going to depth 1 cuts them to two and adds one. This needs
        // a walk that visits an assembly's member before those inside it.
        steps_.resize(depth + 1);
        steps_.push_back({placement, placement.getInverse() * getView()});
    }
    // In the coordinates of the part.
    const mMatrixT<4>& getView() const { return steps_.back().view; }
    // A point or a placement of the part, in the coordinates of the assembly.
    template<class Placed>
    Placed lift(Placed placed) const {
        // From the innermost placement outwards. With a part shifted by 5 in an assembly that is
        // shifted by 10, x = 1 becomes 6 and then 16.
        for (std::size_t i = steps_.size() - 1; i > 0; --i) placed = steps_[i].placement * placed;
        return placed;
    }

private:
    struct stepS {
        mMatrixT<4> placement, view;
    };
    std::vector<stepS> steps_;
};

void forEachPlacedPart(metaTreePtrT assembly, const mMatrixT<4>& view, auto&& action) {
    m3dWayDownC way(view);
    forEachMemberBelow(assembly, [&](m3dMemberC& member, m3dDocumentC& document, std::size_t depth) {
        // Also for members that hold an assembly, because the steps of the parts inside build on
        // theirs.
        way.goTo(depth, member.getMatrix());
        if (isPartDocument(document.getNode())) action(document, way);
    });
}

// Upwards from the member to the assembly. False when it is not embedded in that one.
bool climbToAssembly(const m3dAsmC& assembly, metaTreePtrT node, auto&& step) {
    for (;; node = node.getParent().getParent()) {
        m3dMemberC member(node);
        // `step` may have run for inner members by then, so after false the caller can't rely on
        // what it has gathered.
        if (!member.isValid() || !isAssemblyDocument(node.getParent())) return false;
        step(member);
        if (node.getParent() == assembly.getNode()) return true;
    }
}

} // namespace

m3dAsmC m3dAsmC::getRootAssembly() const {
    metaTreePtrT root = getNode();
    while (m3dMemberC(root.getParent()).isValid()) root = root.getParent().getParent();
    return m3dAsmC(root);
}

bool m3dMemberC::getMatrixInAssembly(const m3dAsmC& assembly, mMatrixT<4>& matrix) const {
    if (isValid()) matrix.setIdentity();
    // The climb goes outwards, so each further placement is multiplied from the left.
    return climbToAssembly(assembly, getNode(), [&](m3dMemberC& member) { matrix = member.getMatrix() * matrix; });
}

bool m3dAsmC::buildMemberPath(m3dMemberPathC& path, const m3dMemberC& member) const {
    if (!isValid()) return false;
    mzComStringC text;
    const bool embedded = climbToAssembly(*this, member.getNode(), [&](const m3dMemberC& each) {
        // Positions count from 1, and the outer ones are put in front: the second member inside
        // the third gives "3@2".
        const mzComStringC position = mzComStringC::number(each.getOwnerMembers().indexOf(each) + 1);
        text = text.isEmpty() ? position : position + "@" + text;
    });
    path = embedded ? m3dMemberPathC(text) : m3dMemberPathC();
    return embedded;
}

m3dMemberPathC m3dAsmC::getMemberPath(const m3dMemberC& member) const {
    m3dMemberPathC path;
    buildMemberPath(path, member);
    return path;
}

m3dMemberC m3dAsmC::findMemberByPath(m3dMemberPathC& path, mMatrixT<4>* placement) const {
    if (placement) placement->setIdentity();
    for (metaObjectC assembly(getNode()); assembly.hasKey<m3dAsmC>();) {
        // Takes the position off the caller's path, which is therefore used up by the search.
        const int32_t position = path.popFirstIndex();
        if (position < 1) break;
        m3dMemberC member(assembly.getChildByKeyNr(position - 1, classKeyOf<m3dMemberC>()));
        // Downwards the inner placement is multiplied from the right, the reverse of
        // `getMatrixInAssembly`.
        if (placement) *placement = *placement * member.getMatrix();
        if (path.restLength() == 0) return member;
        // When this is a part although positions are left, the loop ends and no member is found.
        assembly.attach(member.getDocument().getNode());
    }
    return {};
}

mzComStringC m3dAsmC::buildConnPointReference(const m3dMemberC& member, const mzComStringC& name) const {
    m3dMemberPathC path;
    if (!isReferenceName(name) || !buildMemberPath(path, member) || !member.findConnPoint(name).isValid()) return {};
    // The name comes first and the path after it, as in "P@3@2" for a point P.
    return name + "@" + path.getText();
}

m3dMemberC m3dAsmC::findMemberByReference(const mzComStringC& reference) const {
    m3dMemberPathC path = splitReferencePath(reference);
    return findMemberByPath(path);
}

m3dConnPointC m3dAsmC::findConnPointByReference(const mzComStringC& reference) const {
    return findMemberByReference(reference).findConnPoint(splitReferenceName(reference));
}

void m3dAsmC::scaleContent(double factor, bool withGeomRepresentations) {
    if (factor == 1) return;
    // Just the placements; the members' documents are not touched here.
    getMembers().forEach([&](m3dMemberC& member) { member.scalePlacement(factor); });
    getMates().scale(factor);
    scaleRecords(factor, withGeomRepresentations);
}

void m3dAsmC::transformContent(const mMatrixT<4>& matrix) {
    getMembers().transformPlacements(matrix);
    getMates().transform(matrix);
    transformRecords(matrix);
}

int m3dAsmC::scale(double factor) {
    if (factor != 1) scaleDocuments(getNode(), factor);
    return 1;
}

void m3dAsmC::collectCosmeticSketches(const mMatrixT<4>& view, metaObjKeyContainerC& target) {
    // Holds the sketches of one part at a time. Each leaves it, into the target or unlinked,
    // before the next part is asked.
    auto ofOnePart = viewAs<metaObjKeyContainerC>(createNew<m3dAnnotationSetCosmeticDrawsC>());
    forEachPlacedPart(getNode(), view, [&](m3dDocumentC& part, const m3dWayDownC& way) {
        part.collectCosmeticSketches(way.getView(), ofOnePart);
        ofOnePart.forEachChild<m3dCosSketchRetC>([&](m3dCosSketchRetC& sketch) {
            sketch.setMatrix(way.lift(sketch.getMatrix()));
            if (!target.appendChild(sketch.getNode())) sketch.unlink();
        });
    });
}

void m3dAsmC::collectCylinders(const mMatrixT<4>& view, m3dCylinderListC& cylinders, uint32_t unfiltered) {
    forEachPlacedPart(getNode(), view, [&](m3dDocumentC& part, const m3dWayDownC& way) {
        // Parts append to the common list, so the lifting starts at the first new entry. Earlier
        // ones are already in their final coordinates and would be moved twice.
        std::size_t index = cylinders.size();
        part.collectCylinders(way.getView(), cylinders, unfiltered);
        for (; index < cylinders.size(); ++index) {
            cylinders[index].start = way.lift(cylinders[index].start);
            cylinders[index].end = way.lift(cylinders[index].end);
        }
    });
}
