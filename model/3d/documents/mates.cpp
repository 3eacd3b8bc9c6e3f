/*
 * Reads and writes the two ends of mates as text references and resolves them to members,
 * connection points and axes. Resolving climbs from the mate to its list and on to the assembly,
 * where the path of each end is followed down to a member. Searching and grouping work mainly on
 * the path texts, so they also cover mates whose members can't be found.
 */
#include "model/3d/documents/mates.h"

#include "model/3d/documents/assembly.h"
#include "model/core/registry.h"

#include <map>

namespace {

// Nothing in this file reads the constant; it exists for its initialiser, which registers the
// classes at start-up.
const bool matesRegistered = registerClasses<m3dGeomOpBaseC, m3dMatesC, m3dMateTransZC>();

// For "P@2@5" this is "2@5". An end that is missing or has no "@" gives the empty text.
mzComStringC pathOfEnd(m3dMateC& mate, int32_t end) {
    return splitReferencePath(mate.getMateMembers().getAt(end)).getText();
}

// Compares whole texts, so "2" doesn't match an end at "2@5". It uses the text of the path and not
// its rest, so a path that has been partly followed still finds its mates.
m3dMateListC findMatesByPath(const m3dMatesC& mates, int32_t end, const m3dMemberPathC& path) {
    m3dMateListC found;
    mates.forEach([&](m3dMateC& mate) {
        if (pathOfEnd(mate, end) == path.getText()) found.pushBack(mate);
    });
    return found;
}

// The groups array keeps the order of first appearance, and the map only finds a group again by
// its key. The map holds pointers into the array, so the array must leave its elements in place as
// it grows. Keys A, B, A give two groups: the first and third mate, then the second.
template<class Key>
metaBlockArrayT<m3dMateListC> groupMates(const m3dMatesC& mates, auto&& keyOf) {
    metaBlockArrayT<m3dMateListC> groups;
    std::map<Key, m3dMateListC*> known;
    mates.forEach([&](m3dMateC& mate) {
        // A new key gets a null pointer from the map, which marks the first mate of a group.
        m3dMateListC*& group = known[keyOf(mate)];
        if (!group) group = &groups.pushBackSlot();
        group->pushBack(mate);
    });
    return groups;
}

// Along the path, since a member of a referenced assembly lies in the tree under other placements.
bool findAxisOfEnd(const m3dAsmC& assembly, const mzComStringC& reference, mVectorT<3>& axis) {
    m3dMemberPathC path = splitReferencePath(reference);
    mMatrixT<4> placement;
    m3dConnPointC point = assembly.findMemberByPath(path, &placement).findConnPoint(splitReferenceName(reference));
    // The point's own matrix applies first and the placement of its member after it, so the order
    // of the factors matters. The axis is written even if the point is unbound; use it only when
    // the answer is true.
    axis = (placement * point.getMatrix()).getZAxis();
    return point.isValid();
}

} // namespace

// Answers 1 even if ends are missing, so a caller has to look at the texts.
int m3dMateMembersC::getEntries(mzComStringC& first, mzComStringC& second) const {
    first = getAt(0);
    second = getAt(1);
    return 1;
}

int m3dMateMembersC::setEntries(const mzComStringC& first, const mzComStringC& second) {
    // Makes room for both ends first, so that a new or short list has the places that setAt writes
    // to.
    ensureCount(2, {});
    setAt(0, first);
    setAt(1, second);
    return 1;
}

bool m3dMateMembersC::getConnPointNames(mzComStringC& first, mzComStringC& second) const {
    if (!isValid()) return false;
    first = splitReferenceName(getAt(0));
    second = splitReferenceName(getAt(1));
    return true;
}

// Both names are checked before either end is written. With the name "B", "A@2@5" becomes "B@2@5";
// an end without a path becomes "B@".
bool m3dMateMembersC::setConnPointNames(const mzComStringC& first, const mzComStringC& second) {
    if (!isValid() || !isReferenceName(first) || !isReferenceName(second)) return false;
    return setEntries(replaceReferenceName(getAt(0), first), replaceReferenceName(getAt(1), second));
}

bool m3dMateMembersC::getPaths(m3dMemberPathC& first, m3dMemberPathC& second) const {
    if (!isValid()) return false;
    first = splitReferencePath(getAt(0));
    second = splitReferencePath(getAt(1));
    return true;
}

// The parent is taken as the list without a check of its key; the assembly is in turn the parent
// of that list.
m3dMatesC m3dMateC::getOwnerMates() const { return m3dMatesC(getParent()); }

// Once there is an assembly, both outputs are assigned even if only one member is found, so a
// false answer may leave one of them bound.
bool m3dMateC::getMembers(m3dMemberC& first, m3dMemberC& second) {
    const m3dAsmC assembly = getOwnerMates().getAssembly();
    if (!assembly.isValid()) return false;
    const m3dMateMembersC ends = getMateMembers();
    first = assembly.findMemberByReference(ends.getAt(0));
    second = assembly.findMemberByReference(ends.getAt(1));
    return first.isValid() && second.isValid();
}

// Neither point is touched until the names, members and parts have all been found. On a false
// answer the caller's points are therefore what they were before.
bool m3dMateC::getConnPoints(m3dConnPointC& first, m3dConnPointC& second) {
    m3dMemberC members[2];
    mzComStringC names[2];
    if (!getMateMembers().getConnPointNames(names[0], names[1]) || !getMembers(members[0], members[1])) return false;
    if (!members[0].hasPart() || !members[1].hasPart()) return false;
    first = members[0].findConnPoint(names[0]);
    second = members[1].findConnPoint(names[1]);
    return true;
}

bool m3dMateC::setMembers(const m3dMemberC& first, const char* firstName, const m3dMemberC& second,
                          const char* secondName) {
    const m3dAsmC assembly = getOwnerMates().getAssembly();
    // Both references are built before anything is stored, so a second end that can't be named
    // leaves the first as it was.
    const mzComStringC firstEnd = assembly.buildConnPointReference(first, firstName);
    if (firstEnd.isEmpty()) return false;
    const mzComStringC secondEnd = assembly.buildConnPointReference(second, secondName);
    return !secondEnd.isEmpty() && getMateMembers().setEntries(firstEnd, secondEnd);
}

int m3dMateC::getOrientation() {
    const m3dAsmC assembly = getOwnerMates().getAssembly();
    if (!assembly.isValid()) return unresolved;
    const m3dMateMembersC ends = getMateMembers();
    mVectorT<3> first, second;
    if (!findAxisOfEnd(assembly, ends.getAt(0), first) || !findAxisOfEnd(assembly, ends.getAt(1), second))
        return unresolved;
    // Only the sign counts: (0,0,1) and (0,0,-1) give -1 and are opposed. Axes at a right angle
    // give 0 and count as aligned.
    return first.dot(second) < 0 ? opposed : aligned;
}

// With a value of 10, a free value of 4 and a factor of 2, the value becomes 20 and the free value
// stays 4. The limits are scaled independently of both. Each number is tested first, so that none
// is written that wasn't there.
int m3dMateTransZC::scale(double factor) {
    if (hasValue())
        setValue(getValue() * factor);
    else if (hasFreeValue())
        setFreeValue(getFreeValue() * factor);
    if (hasMinValue()) setMinValue(getMinValue() * factor);
    if (hasMaxValue()) setMaxValue(getMaxValue() * factor);
    return 1;
}

m3dAsmC m3dMatesC::getAssembly() const { return m3dAsmC(getParent()); }

m3dMateListC m3dMatesC::findByFirstPath(const m3dMemberPathC& path) const { return findMatesByPath(*this, 0, path); }

m3dMateListC m3dMatesC::findBySecondPath(const m3dMemberPathC& path) const { return findMatesByPath(*this, 1, path); }

metaBlockArrayT<m3dMateListC> m3dMatesC::groupByConnection() const {
    using connection = std::array<mzComStringC, 4>;
    return groupMates<connection>(*this, [](m3dMateC& mate) {
        m3dConnPointC first, second;
        mate.getConnPoints(first, second);
        // Arrays compare element by element, so the order of the ends is part of the key: a mate
        // from "1" to "2" and one from "2" to "1" fall into different groups.
        return connection{pathOfEnd(mate, 0), pathOfEnd(mate, 1), first.getName(), second.getName()};
    });
}

metaBlockArrayT<m3dMateListC> m3dMatesC::groupBySecondPath() const {
    return groupMates<mzComStringC>(*this, [](m3dMateC& mate) { return pathOfEnd(mate, 1); });
}
