/*
 * Turns a pattern into real features by cloning its base once for each motion computed from the
 * pattern's points. expandPattern creates the history node, finds the base through the names
 * object and hands the motions to one of three repeaters, chosen by whether the base is a
 * drilling, a sweep or something else. The repeaters gather detached nodes in one
 * m3dPatternExpansionS, which is linked into the history as the last step. nameCopiesApart
 * compares the names in histories that are already there, so expandPatterns expands the whole list
 * before it calls it.
 */
#include "model/3d/features/patternExpansion.h"

#include "model/3d/base/placement.h"
#include "model/3d/features/body.h"
#include "model/3d/features/drilling.h"
#include "model/3d/features/featureNames.h"
#include "model/3d/features/plane.h"
#include "model/3d/features/sweep.h"
#include "model/core/documents.h"

#include <map>
#include <set>

namespace {

// What one expansion has made so far. It is linked in at the end, so that no search meets half of it.
struct m3dPatternExpansionS {
    struct knownPlaneS {
        mVectorT<3> origin, normal;
        metaTreePtrT node;
    };

    // Reading starts at the first sibling and stops at the pattern's own node, so planes behind
    // the pattern are not candidates.
    m3dPatternExpansionS(const m3dFeatPatternC& pattern, const m3dFeatGenC& base)
        : name(pattern.getName()), copiedHistory(base.findChild<m3dFeatAlternateHistoryC>()),
          unread(pattern.getNode().getFirstSibling()), end(pattern.getNode()) {}

    mzComStringC numbered(const mzComStringC& kind, int32_t n) const { return name + kind + mzComStringC::number(n); }

    void know(metaTreePtrT plane, const mMatrixT<4>& placement) {
        knownPlanes.push_back({placement.getTranslation(), placement.getZAxis(), plane});
    }

    // The next plane before the pattern. As a rule the first of them fits.
    bool readPlane() {
        // The cursor moves on before the node is looked at, so each sibling is read once per
        // expansion and the next call goes on behind the plane found here.
        while (unread != end)
            if (m3dPlaneC plane(std::exchange(unread, unread.nextSibling())); plane.isPlane()) {
                know(plane.getNode(), plane.getMatrix());
                return true;
            }
        return false;
    }

    // Answers with the name of the first plane that holds the placement's origin and has its normal, but of none whose
    // name means a feature in a copy's history.
    mzComStringC findOrCreatePlane(const mzComStringC& newName, const mMatrixT<4>& placement) {
        const mVectorT<3> origin = placement.getTranslation(), normal = placement.getZAxis();
        // When the known planes run out, readPlane adds one more, which then stands at index i.
        for (std::size_t i = 0; i < knownPlanes.size() || readPlane(); ++i) {
            const knownPlaneS& plane = knownPlanes[i];
            // The origins may differ within the plane: with the normal (0, 0, 1), a plane at (0,
            // 0, 5) fits a placement at (3, 4, 5), since the difference (-3, -4, 0) has no part
            // along the normal. A plane with the opposite normal does not fit.
            const bool fits = std::abs(plane.normal.dot(plane.origin - origin)) < negligibleLength &&
                              plane.normal.isEqual(normal, 1e-8);
            if (!fits) continue;
            const mzComStringC known = m3dPlaneC(plane.node).getName();
            if (!copiedHistory.findStoredByName(known).isValid()) return known;
        }
        planes.add(m3dAbsPlaneC::create(newName, placement, false).getNode());
        // Later copies in the same plane share it this way; readPlane could not meet it, as it is
        // not linked yet.
        know(planes.last(), placement);
        return newName;
    }

    // Answers with the copy's name, which is empty when there is nothing to copy.
    mzComStringC copySketch(m3dSketchC& sketch, int32_t n, const mMatrixT<4>& motion, const mzComStringC& planeName) {
        // The original sketch stays where it is, so the motion is multiplied in to get the frame
        // of the copy.
        const mzComStringC plane = findOrCreatePlane(planeName, motion * sketch.getMatrix());
        if (!sketch.isValid()) return {};
        sketches.add(sketch.cloneNode());
        m3dSketchC copy(sketches.last());
        copy.transform(motion);
        copy.setName(numbered("_SKETCH_", n));
        copy.getSketchOn().setPlaneName(plane);
        return copy.getName();
    }

    // The returned view is bound to the clone in the features chain, so what a caller changes
    // through it ends up in the history.
    template<class View>
    View copyFeature(const m3dFeatGenC& base, const mzComStringC& newName, const mMatrixT<4>& motion) {
        features.add(base.cloneNode());
        m3dGeomOpBaseC(features.last()).transform(motion);
        View copy(features.last());
        copy.setName(newName);
        return copy;
    }

    // Planes come to stand before the sketches drawn on them, and sketches before the features
    // that use them.
    void insertInto(const m3dFeatAlternateHistoryC& history) {
        for (metaNodeChainC* chain : {&planes, &sketches, &features}) chain->appendTo(history.getNode());
    }

    mzComStringC name;
    m3dFeatAlternateHistoryC copiedHistory;
    metaNodeChainC planes, sketches, features;
    std::vector<knownPlaneS> knownPlanes;
    metaTreePtrT unread, end;
};

using instanceMotionsC = std::vector<mMatrixT<4>>;

// A drilling's sketch and body stay in its own history.
void repeatDrilling(m3dPatternExpansionS& made, const m3dFeatGenC& base, const instanceMotionsC& motions) {
    for (int32_t n = 0; n < std::ssize(motions); ++n) {
        const auto copy = made.copyFeature<m3dFeatGenC>(base, made.numbered("_DRILLING_", n), motions[n]);
        auto history = copy.findChild<m3dFeatAlternateHistoryC>();
        auto sketch = viewAs<m3dSketchC>(history.getAt(0));
        auto body = viewAs<m3dFeatBodyC>(history.getAt(1));
        // Without a sketch and a body in these two places, the copy stays as it was cloned, moved
        // and named.
        if (!sketch.isSketch() || !body.isBody()) continue;

        // The motion is not multiplied in here, unlike in copySketch: this sketch belongs to the
        // clone, which copyFeature has already transformed.
        sketch.getSketchOn().setPlaneName(made.findOrCreatePlane(made.numbered("_PLANE_", n), sketch.getMatrix()));
        for (m3dFeatGenC each : {history.getAt(0), history.getAt(1)}) {
            const mzComStringC oldName = each.getName();
            // In a pattern P, with n = 2, a sketch called Hole becomes P_Hole_2.
            each.setName(made.numbered("_" + oldName + "_", n));
            if (!oldName.isEmpty()) history.renameReferences(oldName, each.getName());
        }
        // Needed where the sketch had no name, because the loop has then left the references to it
        // alone.
        body.setUsedSketchName(sketch.getName());
    }
}

// The copies are numbered after their first sections.
void repeatSweep(m3dPatternExpansionS& made, const m3dFeatGenC& base, const instanceMotionsC& motions,
                 m3dFeatureNamesC& names) {
    std::vector<m3dSketchC> sections;
    for (const mzComStringC& name : viewAs<m3dFeatSweepC>(base).getSketchList().getAll())
        sections.push_back(names.findSketchFor(base, name));

    // The number runs on over the sections of all copies: with two sections each, the sweeps are
    // numbered 0, 2, 4, and the second one uses the sketches 2 and 3.
    int32_t n = 0;
    for (const mMatrixT<4>& motion : motions) {
        auto copies = made.copyFeature<m3dFeatSweepC>(base, made.numbered("_SWEEP_", n), motion).getSketchList();
        // The clone still lists the base's own sections; the names of the copies replace them in
        // the same order.
        copies.clear();
        for (m3dSketchC& section : sections) {
            copies.append(made.copySketch(section, n, motion, made.numbered("_PLANE_", n)));
            ++n;
        }
    }
}

// Takes whatever is neither a drilling nor a sweep, so the base may be no body; it is then asked
// for a sketch with an empty name.
void repeatBody(m3dPatternExpansionS& made, const m3dFeatGenC& base, const instanceMotionsC& motions,
                m3dFeatureNamesC& names) {
    const auto body = viewAs<m3dFeatBodyC>(base);
    const m3dSketchC sketch = names.findSketchFor(base, body.isBody() ? body.getUsedSketchName() : mzComStringC());
    int32_t n = 0;
    // What only the base's history needs is numbered behind the copies.
    auto further = int32_t(motions.size());
    for (const mMatrixT<4>& motion : motions) {
        const auto copyOf = [&](m3dSketchC original, int32_t number) {
            return made.copySketch(original, number, motion, made.numbered(" Plane ", number));
        };
        // Counting starts at 1: three copies of Boss are Boss_1 to Boss_3, and as further starts
        // at 3, the first extra sketch or plane gets the number 4.
        const mzComStringC name = base.getName() + "_" + mzComStringC::number(++n);
        auto copy = made.copyFeature<m3dFeatBodyC>(base, name, motion);
        copy.setUsedSketchName(copyOf(sketch, n));

        const auto history = copy.findChild<m3dFeatAlternateHistoryC>();
        if (!history.isValid()) continue;
        // Made anew for each copy, since another motion needs other sketches. The base's own
        // sketch is entered at once, so that a history which refers to it shares the copy just
        // made.
        std::map<mzComStringC, mzComStringC> sketchCopies{{sketch.getName(), copy.getUsedSketchName()}};
        m3dFeatureNamesC(history).forEachOuterReference([&](m3dFeatGenC& user, const mzComStringC& outer) {
            if (auto drawn = viewAs<m3dSketchC>(user); drawn.isSketch()) {
                // The number is used up even when an existing plane fits, so there can be gaps.
                const mzComStringC plane = made.numbered(" Plane ", ++further);
                drawn.getSketchOn().setPlaneName(made.findOrCreatePlane(plane, drawn.getMatrix()));
                return;
            }
            // An outer name stands for itself unless a sketch is found for it. Later mentions in
            // this history take the same copy instead of making another.
            const auto [known, isNew] = sketchCopies.try_emplace(outer, outer);
            if (isNew)
                if (const m3dSketchC original = names.findSketchFor(base, outer); original.isValid())
                    known->second = copyOf(original, ++further);
            user.renameReference(outer, known->second);
        });
    }
}

} // namespace

mMatrixT<4> computeInstancePlacement(m3dFeatPatternC& pattern, const mVectorT<2>& point) {
    m3dFeatPatternSketchC sketch = pattern.getPatternSketch();
    const mMatrixT<4> placement = sketch.getMatrix();
    const mVectorT<3> from = pattern.getPatternBaseFeat().getPoint().getVector();
    const mVectorT<3> to = placement.transformPoint2d(point);
    const mMatrixT<4> shift = makePlacement(to - from);
    if (!sketch.hasRotCenterPoint()) return shift;

    const mVectorT<2> center = sketch.getRotCenterPoint().getVector();
    // Written as a negation, so that a length that is not a number counts as on the centre too.
    const auto isOnCenter = [&](const mVectorT<2>& each) { return !((each - center).length() > 1e-5); };
    if (isOnCenter(point)) return shift;
    const mMatrixT<4> intoSketch = placement.getInverse();
    const mVectorT<2> base(intoSketch * from);
    // Each against the x axis, which is the direction of a base on the centre itself.
    const double baseAngle = isOnCenter(base) ? 0 : angleDeg2d(base - center, {1, 0});
    // Read from right to left: the shift brings the base's point onto the pattern's point,
    // intoSketch changes to sketch coordinates, the rotation turns about the z axis through that
    // point, and placement leads back. The point is the pivot, so it stays where the shift put it.
    // Round a centre at (0, 0), a base at (10, 0) and a point at (0, 10) give a quarter turn.
    return placement * makeRotation(mVectorT<3>(point), {0, 0, 1}, baseAngle - angleDeg2d(point - center, {1, 0})) *
           intoSketch * shift;
}

// Without a base or without points the history stays empty but present, so lacksExpansion is false
// and nothing is tried again until dropExpansion.
void expandPattern(m3dFeatPatternC pattern, m3dFeatureNamesC& names) {
    // First, because the search for the base may come by this pattern and ask again.
    auto history = pattern.createChild<m3dFeatAlternateHistoryC>();
    const auto base = viewAs<m3dFeatPatternC>(names.findBaseFor(pattern, pattern.getBaseName()));
    // Patterns that repeat each other would explode into patterns for ever.
    if (!base.isValid() || (base.isPattern() && !pattern.getRepeatedFeature(names).isValid())) return;

    instanceMotionsC motions;
    for (const mVectorT<2>& point : pattern.getPatternSketch().getPoints().getPoints())
        motions.push_back(computeInstancePlacement(pattern, point));

    m3dPatternExpansionS made(pattern, base);
    if (base.hasKey<m3dFeatDrillingC>())
        repeatDrilling(made, base, motions);
    else if (base.hasKey<m3dFeatSweepC>())
        repeatSweep(made, base, motions, names);
    else
        repeatBody(made, base, motions, names);
    made.insertInto(history);
}

m3dFeatAlternateHistoryC getExpandedHistory(const m3dFeatPatternC& pattern) {
    if (pattern.lacksExpansion()) m3dFeatureNamesC(pattern.getOwningList()).expand(pattern);
    return pattern.findChild<m3dFeatAlternateHistoryC>();
}

void nameCopiesApart(const m3dFeatureBaseCollectionC& list, m3dFeatureNamesC& names, const m3dFeatPatternC& only) {
    // Elsewhere none explodes.
    if (!isPartDocument(list.getParent())) return;
    names.expand(only);
    std::set<mzComStringC> taken;
    list.forEach([&](const m3dFeatGenC& item) {
        taken.insert(item.getName());
        // Copies of patterns enter the set below, one pattern after another, so that the earlier
        // pattern keeps a name and the later one gives way.
        if (m3dFeatPatternC::isPatternNode(item.getNode())) return;
        // The predicate is false for each feature, so the search does not stop early and serves to
        // collect names.
        item.findChild<m3dFeatAlternateHistoryC>().findStoredIf([&](const m3dFeatGenC& each) {
            taken.insert(each.getName());
            return false;
        });
    });
    // Patterns that are not to be renamed are walked too, because their copies take names. If two
    // patterns P both made P_SKETCH_1, the second insert fails and that sketch gets a suffix.
    list.forEachChildByKey<m3dFeatPatternC>([&](const m3dFeatPatternC& pattern) {
        std::vector<m3dFeatGenC> namesakes;
        pattern.findChild<m3dFeatAlternateHistoryC>().forEach([&](const m3dFeatGenC& copy) {
            const bool isSupport = copy.hasKey<m3dSketchC>() || copy.hasKey<m3dPlaneC>();
            if (isSupport && !taken.insert(copy.getName()).second) namesakes.push_back(copy);
        });
        if (!namesakes.empty() && (!only.isValid() || only.getNode() == pattern.getNode()))
            names.appendFreeSuffix(namesakes, {});
    });
}

void expandPatterns(const m3dFeatureBaseCollectionC& list) {
    m3dFeatureNamesC names(list);
    list.forEachChildByKey<m3dFeatPatternC>([&](const m3dFeatPatternC& pattern) { names.expand(pattern); });
    nameCopiesApart(list, names);
}
