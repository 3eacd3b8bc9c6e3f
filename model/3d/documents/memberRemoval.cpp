// Members are known to mates by their positions, and the documents in them to references from anywhere in the tree.
// Both are put right while all members are still there.

#include "model/3d/documents/assembly.h"
#include "model/3d/documents/part.h"

#include <unordered_map>

namespace {

// Holds the set of member nodes that are to go and removes them in one run. The set stays
// unchanged until the end, so the new positions worked out from it hold for all mates.
class m3dMemberRemovalC {
public:
    explicit m3dMemberRemovalC(std::unordered_set<metaTreePtrT> members) : leaving_(std::move(members)) {}

    void carryOut(metaTreePtrT tree) {
        // Both lists are gathered before anything changes, because keeping documents moves them
        // about in the tree that is being walked.
        metaNodeListC assemblies, referrers;
        walkTree(tree, false, [&](metaTreePtrT node, std::size_t) {
            if (isAssemblyDocument(node)) assemblies.pushBack(node);
            if (isContainer(node) && m3dDocumentContainerC(node).isReference()) referrers.pushBack(node);
            return walkE::descend;
        });
        for (const metaTreePtrT assembly : assemblies) renumberMates(assembly);
        // A document that has been kept may itself refer to another.
        while (keepReferencedDocuments(referrers)) {
        }
        for (metaTreePtrT member : leaving_) member.destroy();
    }

private:
    // The index in the vector is the old position less one; a new position of 0 marks a member
    // that is leaving.
    struct placeS {
        metaTreePtrT member;
        int32_t newPosition;
    };

    static bool isContainer(metaTreePtrT node) {
        return carriesKey(node, classKeyOf<m3dMemberC>()) || carriesKey(node, classKeyOf<m3dToolDocumentC>());
    }

    // Climbs until it meets a leaving member or runs out past the top, so everything beneath such
    // a member counts as leaving. An unbound node doesn't.
    bool isLeaving(metaTreePtrT node) const {
        while (node && !leaving_.contains(node)) node = node.getParent();
        return node.isValid();
    }

    const std::vector<placeS>& placesIn(metaTreePtrT assembly) {
        std::vector<placeS>& places = places_[assembly];
        // Places are worked out once for each assembly and then reused. What is no assembly gets
        // an empty list, which makes a path that goes on below a part lead nowhere.
        if (!places.empty() || !isAssemblyDocument(assembly)) return places;
        int32_t position = 0;
        m3dMembersC(assembly).forEach([&](const m3dMemberC& member) {
            // Of four members with the second leaving, the new positions are 1, 0, 2 and 3.
            places.push_back({member.getNode(), leaving_.contains(member.getNode()) ? 0 : ++position});
        });
        return places;
    }

    // From where a path leads nowhere it stays as it is, and then still leads nowhere.
    mzComStringC renumbered(metaTreePtrT assembly, m3dMemberPathC path) {
        for (mzComStringC text;; text += "@") {
            // Read before the index is popped, so that a step that fails is copied back with all
            // that follows it.
            const mzComStringC rest = path.getRest();
            const int32_t position = path.popFirstIndex();
            const std::vector<placeS>& places = placesIn(assembly);
            if (position < 1 || position > std::ssize(places)) return text + rest;
            const placeS& place = places[std::size_t(position - 1)];
            // A leaving member anywhere along the way empties the whole path, and the reference
            // keeps just its name and "@".
            if (place.newPosition == 0) return {};
            text += mzComStringC::number(place.newPosition);
            if (path.restLength() == 0) return text;
            assembly = m3dMemberC(place.member).getDocument().getNode();
        }
    }

    void renumberMates(metaTreePtrT assembly) {
        m3dAsmC(assembly).findChild<m3dMatesC>().forEach([&](const m3dMateC& mate) {
            auto ends = mate.findChild<m3dMateMembersC>();
            for (const int32_t end : {0, 1}) {
                const mzComStringC reference = ends.getAt(end);
                const m3dMemberPathC path = splitReferencePath(reference);
                // Writes only what has changed. A reference without "@" has an empty path, which
                // comes back empty, so it is left alone.
                if (const mzComStringC text = renumbered(assembly, path); text != path.getText())
                    ends.setAt(end, splitReferenceName(reference) + "@" + text);
            }
        });
    }

    // The document and the reference change places, since the former holder may yet be kept too.
    bool keepReferencedDocuments(const metaNodeListC& referrers) {
        bool kept = false;
        for (const metaTreePtrT referrer : referrers) {
            m3dDocumentContainerC container(referrer);
            // The holder must be read before the document moves, since afterwards its parent is
            // another one.
            const metaTreePtrT document = container.getDocument().getNode(), holder = document.getParent();
            // A document that has already been moved out no longer counts as leaving, so further
            // referrers keep their references. A referrer that is itself leaving is passed over,
            // but a later round may find it outside, once the document around it has been kept.
            if (!isLeaving(document) || isLeaving(referrer)) continue;
            container.setDocument(document, false);
            if (isContainer(holder)) m3dDocumentContainerC(holder).setDocumentReference(document);
            kept = true;
        }
        return kept;
    }

    std::unordered_set<metaTreePtrT> leaving_;
    std::unordered_map<metaTreePtrT, std::vector<placeS>> places_;
};

} // namespace

// Looks through embedded and referenced members at any depth, but only members that hold a part
// can be negative. They are collected first and removed together.
int m3dAsmC::removeNegativeMembers() {
    std::unordered_set<metaTreePtrT> negative;
    for (const metaTreePtrT document : reachDocuments(getNode(), allMembers)) {
        if (!isAssemblyDocument(document)) continue;
        m3dMembersC(document).forEach([&](m3dMemberC& member) {
            if (member.hasPart() && member.getPart().isNegative()) negative.insert(member.getNode());
        });
    }
    // Counted before the set is moved into the removal. That starts at the first top node, since
    // references from beside this assembly may also point to a document that is leaving.
    const int count = int(negative.size());
    if (count > 0) m3dMemberRemovalC(std::move(negative)).carryOut(getNode().getTopNode().getFirstSibling());
    return count;
}
