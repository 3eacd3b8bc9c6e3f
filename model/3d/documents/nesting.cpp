/*
 * Finds the documents that hang on a starting one and carries changes to them. The links to follow
 * are chosen by flags: embedded members, referenced members and tool documents. Searches for
 * changes record the nodes they have visited, so a shared document is changed once, and an
 * m3dChangeC extends that record over nested calls. Listing members for a caller is a separate
 * walk, which repeats a shared document for each way to it.
 */
#include "model/3d/documents/nesting.h"

#include "model/3d/conversions/listConversions.h"
#include "model/3d/documents/assembly.h"
#include "model/3d/documents/part.h"
#include "model/core/geometry/units.h"

namespace {

// The holder may be an assembly, a part or a list of tool documents itself, which is why a search
// can start at such a list. For a part the list is looked up without being created. A container
// without a document may add an unbound node, which the search skips.
void appendHeldDocuments(const metaObjectC& holder, uint32_t links, std::vector<metaTreePtrT>& documents) {
    const auto append = [&](const m3dDocumentContainerC& each) { documents.push_back(each.getDocument().getNode()); };
    if (holder.hasKey<m3dAsmC>()) {
        holder.forEachChildByKey<m3dMemberC>([&](const m3dMemberC& member) {
            if (links & (member.isReference() ? referencedMembers : embeddedMembers)) append(member);
        });
    } else if (links & toolDocuments) {
        (holder.hasKey<m3dPartC>() ? holder.findChild<m3dToolDocumentsC>() : viewAs<m3dToolDocumentsC>(holder))
            .forEach(append);
    }
}

metaNodeListC reachUnvisited(metaTreePtrT start, uint32_t links, metaVisitsC& visits) {
    metaNodeListC documents;
    walkLinks(start, [&](metaTreePtrT node, auto& next) {
        // Refusing a node that was entered before also ends the search where documents refer to
        // each other in a circle.
        if (!node || !visits.enter(node)) return false;
        // A list of tool documents is passed through but not put in the result.
        if (isPartDocument(node) || isAssemblyDocument(node)) documents.pushBack(node);
        appendHeldDocuments(metaObjectC(node), links, next);
        return false;
    });
    return documents;
}

// Answers with the factor.
double convertOwnUnit(m3dNestingDocumentC&& document, double unit) {
    return convertToUnit(document, unit, [&](double factor) {
        document.scaleContent(factor, false);
        document.findChild<mGeomRepresentationsC>().setUnitBaseAll(unit, true);
    });
}

// The search for documents creates nothing, but a part that was asked for its tools is stored with their list.
void leaveToolList(m3dPartC& part) { part.getToolDocuments(); }

// The tool list is touched only after the conversion and only in recursive runs, as only these
// search the tools.
void convertItems(metaTreePtrT start, bool recursive, auto&& conversion) {
    forEachPart(start, recursive ? allLinks : noLinks, [&](m3dPartC& part) {
        conversion(part.getItems());
        if (recursive) leaveToolList(part);
    });
}

} // namespace

// Starts with a fresh record, so the result is complete even while a change is running.
metaNodeListC reachDocuments(metaTreePtrT start, uint32_t links) {
    metaVisitsC visits;
    return reachUnvisited(start, links, visits);
}

void forEachPart(metaTreePtrT start, uint32_t links, const std::function<void(m3dPartC&)>& action) {
    // The list is finished before the first action runs, so the action may alter the documents
    // without disturbing the search.
    for (const metaTreePtrT node : reachDocuments(start, links))
        if (m3dPartC part(node); isPartDocument(node)) action(part);
}

// Gives only documents that the running change hasn't taken yet, and marks them as taken. A second
// call with the same start and links therefore gives nothing.
metaNodeListC m3dChangeC::take(metaTreePtrT start, uint32_t links) { return reachUnvisited(start, links, *running_); }

void scaleDocuments(metaTreePtrT start, double factor) {
    m3dChangeC change;
    // Referenced members are not followed, so a document is scaled by way of the member that
    // embeds it.
    for (const metaTreePtrT node : change.take(start, embeddedMembers | toolDocuments)) {
        if (m3dPartC part(node); isPartDocument(node)) {
            part.scaleContent(factor, true);
            leaveToolList(part);
        } else {
            m3dAsmC(node).scaleContent(factor, false);
        }
    }
}

void transformDocuments(metaTreePtrT start, const mMatrixT<4>& matrix) {
    m3dChangeC change;
    // Members are not followed at all, so the documents that an assembly places are not
    // transformed here; the tool documents of a part go along with it.
    for (const metaTreePtrT node : change.take(start, toolDocuments)) {
        if (isPartDocument(node))
            m3dPartC(node).transformContent(matrix);
        else
            m3dAsmC(node).transformContent(matrix);
    }
}

// Walks depth first with a stack of its own, calling the action for a member before those beneath
// it. Depth is 0 for direct members. If an assembly holds B twice and B holds the part P, the
// calls are B, P, B, P with depths 0, 1, 0, 1.
void forEachMemberBelow(metaTreePtrT assembly,
                        const std::function<void(m3dMemberC&, m3dDocumentC&, std::size_t depth)>& action) {
    struct levelS {
        metaTreePtrT assembly, nextMember;
    };
    const mzComStringC& memberKey = classKeyOf<m3dMemberC>();
    std::vector<levelS> way;
    // Holds just the assemblies between the start and the current level. One that contains itself
    // is cut off there, while one that is used twice side by side is walked twice, because it is
    // taken out again when its level ends.
    metaVisitsC onTheWay;
    const auto descend = [&](metaTreePtrT node) { way.push_back({node, findNodeByKey(node.firstChild(), memberKey)}); };

    onTheWay.enter(assembly);
    if (isAssemblyDocument(assembly)) descend(assembly);
    while (!way.empty()) {
        m3dMemberC member(way.back().nextMember);
        if (!member.isValid()) {
            onTheWay.leave(way.back().assembly);
            way.pop_back();
            continue;
        }
        // Moves on before the action and the descent, so that the walk resumes behind this member
        // when the level below is done.
        way.back().nextMember = findNextNodeByKey(member.getNode(), memberKey);
        m3dDocumentC document = member.getDocument();
        const bool nested = document.hasKey<m3dAsmC>();
        // An assembly already on the way is skipped without an action, and so is a member that
        // holds no document.
        if (nested ? !onTheWay.enter(document.getNode()) : !document.isValid()) continue;
        action(member, document, way.size() - 1);
        if (nested) descend(document.getNode());
    }
}

metaNodeListC m3dNestingDocumentC::getPartNodes() const {
    metaNodeListC parts;
    for (const metaTreePtrT node : getDocumentNodes())
        if (isPartDocument(node)) parts.pushBack(node);
    return parts;
}

metaNodeListC m3dNestingDocumentC::getDocumentNodes() const {
    metaNodeListC nodes{getNode()};
    forEachMemberBelow(getNode(),
                       [&](m3dMemberC&, m3dDocumentC& held, std::size_t) { nodes.pushBack(held.getNode()); });
    return nodes;
}

void m3dNestingDocumentC::setUnitBase(double unitBase, bool recursive) {
    if (!isUnit(unitBase)) return;
    // All that convert themselves are known before the first tool document is scaled, so none of them is scaled too.
    m3dChangeC change;
    for (const metaTreePtrT node : change.take(getNode(), recursive ? allMembers : noLinks)) {
        if (isAssemblyDocument(node))
            convertOwnUnit(m3dAsmC(node), unitBase);
        else if (const double factor = convertOwnUnit(m3dPartC(node), unitBase); recursive && factor != 1)
            scaleDocuments(m3dPartC(node).getToolDocuments().getNode(), factor);
    }
}

void m3dNestingDocumentC::explodeFeaturePatterns(bool recursive) {
    // The leading "::" picks the free function; without it the name would mean this method.
    convertItems(getNode(), recursive, ::explodeFeaturePatterns);
}

void m3dNestingDocumentC::convertBodyFeatures(bool recursive) {
    convertItems(getNode(), recursive, [](const m3dPartItemsC& items) { ::convertBodyFeatures(items, allBodies); });
}

void m3dNestingDocumentC::convertSweepFeatures(bool recursive) {
    convertItems(getNode(), recursive, ::convertSweepFeatures);
}

void m3dNestingDocumentC::explodeDraftedExtrusions(bool recursive) {
    // Goes to the parts directly because convertItems would follow tool documents as well when
    // recursive.
    forEachPart(getNode(), recursive ? allMembers : noLinks,
                [](m3dPartC& part) { ::explodeDraftedExtrusions(part.getItems()); });
}

// Records that aren't there are looked up without being created. The geometric representations are
// optional because convertOwnUnit brings them to the new unit by a call of its own, and scaling
// them here too would apply the factor twice.
void m3dNestingDocumentC::scaleRecords(double factor, bool withGeomRepresentations) {
    findChild<m3dConnectionsC>().scale(factor);
    findChild<m3dAnnotationSetsC>().scale(factor);
    findChild<m3dBoundingBoxC>().scale(factor);
    if (withGeomRepresentations) findChild<mGeomRepresentationsC>().scaleAll(factor);
}

void m3dNestingDocumentC::transformRecords(const mMatrixT<4>& matrix) {
    findChild<m3dConnectionsC>().transform(matrix);
    findChild<m3dAnnotationSetsC>().transform(matrix);
    findChild<m3dBoundingBoxC>().transform(matrix);
}
