/*
 * Walks a list of features and puts a drilling in the place of each body that is recognised as a
 * hole and whose thread fits it. The sketch and the body are copied into the drilling's history
 * before the originals leave the list, and references move to the drilling in between. One table
 * of names serves the whole walk, so that new numbers avoid names already taken. The detail levels
 * follow at the end, when the list shows which names are still borne by items.
 */
#include "model/3d/recognition/drillingDetection.h"

#include "model/3d/annotations/thread.h"
#include "model/3d/features/detailLevels.h"
#include "model/3d/features/featureNames.h"

#include <map>

namespace {

mzComStringC drillingName(int32_t number) { return "Drilling " + mzComStringC::number(number); }

// Unbound without a thread.
m3dAnnotationThreadSpecificationC threadOfHole(m3dFeatGenC& feature) {
    return m3dAnnotationThreadC(feature.getThreadAnnotationSet().getFirst()).getSpecification();
}

// A body passes if its first thread has no cylinder specification, or if it has no thread.
// Otherwise a hole of radius 4 needs a thread diameter within `holeTolerance` of 8.
bool threadFitsHole(m3dFeatBodyC& body, const m3dHoleDescriptionS& hole) {
    const m3dAnnotationThreadSpecificationC thread = threadOfHole(body);
    return !thread.hasKey<m3dAnnotationCylinderThreadSpecificationC>() ||
           std::abs(thread.getFeatureDiameter() - 2 * hole.radius) <= holeTolerance;
}

// The description holds radii and the drilling diameters, so 2.5 is written as 5. The flags decide
// what counts: a part that the hole lacks is written as 0, whatever its measure holds.
void writeHoleMeasures(m3dFeatDrillingC& drilling, const m3dHoleDescriptionS& hole) {
    drilling.setDepth(hole.depth);
    drilling.setDiameter(2 * hole.radius);
    drilling.setStartPoint(hole.startPoint);
    drilling.setDirection(hole.direction);
    drilling.setOrientation(hole.orientation);
    if (hole.inverted) drilling.setInverted(1);
    drilling.setConic(hole.conic);
    drilling.setConeAngle(hole.conic ? hole.coneAngle : 0);
    drilling.setCounterboreDepth(hole.hasCounterbore ? hole.counterboreDepth : 0);
    drilling.setCounterboreDiameter(hole.hasCounterbore ? 2 * hole.counterboreRadius : 0);
    drilling.setCountersinkDepth(hole.hasCountersink ? hole.countersinkDepth : 0);
    drilling.setCountersinkAngle(hole.hasCountersink ? hole.countersinkAngle : 0);
    drilling.setSinkAngle(hole.hasSink ? hole.sinkAngle : 0);
    drilling.setEndCountersinkDepth(hole.hasEndCountersink ? hole.endCountersinkDepth : 0);
    drilling.setEndCountersinkAngle(hole.hasEndCountersink ? hole.endCountersinkAngle : 0);
    drilling.setEndCounterboreDepth(hole.hasEndCounterbore ? hole.endCounterboreDepth : 0);
    drilling.setEndCounterboreDiameter(hole.hasEndCounterbore ? 2 * hole.endCounterboreRadius : 0);
}

template<class Set>
void copyAnnotationSet(m3dFeatGenC& from, m3dFeatGenC& to) {
    if (const auto set = from.getAnnotationSets().findChild<Set>(); set.isValid())
        to.getAnnotationSets().appendChild(set.getNode(), true);
}

// Of the names that a level leaves out, by their positions.
using exclusionsC = std::multimap<std::u16string, std::pair<int32_t, metaTreePtrT>>;

// Each feature of the history takes at most one mention out of `exclusions`, so no later drilling
// can claim it again. If a level leaves out "Sketch 1" and then "Cut 1", both in this history, the
// first mention becomes the drilling's name and the second is destroyed.
void excludeInPlaceOfHistory(m3dFeatDrillingC& drilling, exclusionsC& exclusions) {
    // Sorted by position, so the first entry is the earliest mention in the level's list.
    std::map<int32_t, metaTreePtrT> mentions;
    drilling.getHistory().forEach([&](const m3dFeatGenC& feature) {
        const auto [first, last] = exclusions.equal_range(feature.getName().toStdWString());
        if (first != last) mentions.insert(exclusions.extract(first).mapped());
    });
    if (mentions.empty()) return;
    mentions.extract(mentions.begin()).mapped().setString(drilling.getName());
    for (auto& [position, mention] : mentions) mention.destroy();
}

} // namespace

void detectDrillingsInList(m3dHoleDescriptionS& hole, const m3dFeatureBaseCollectionC& items, bool negative) {
    m3dFeatureNamesC names(items);
    int32_t number = 1;
    items.forEachChild<m3dFeatBodyC>([&](m3dFeatBodyC& body) {
        if (!(negative ? body.hasKey<m3dFeatBaseC>() : body.hasKey<m3dFeatCutC>())) return;
        auto sketch = viewAs<m3dSketchC>(names.find(body.getUsedSketchName()));
        if (!recogniseHoleBody(hole, sketch, body) || !threadFitsHole(body, hole)) return;

        while (names.isTaken(drillingName(number))) ++number;
        // Uses the free number and steps past it, so the next search does not start from a name
        // just given.
        m3dFeatDrillingC drilling = buildDrillingFeature(hole, number++, sketch, body);
        // The view must give up the node before the list takes it, or the node would go when the
        // view does.
        drilling.setOwner(false);
        names.insertAfter(body, drilling.getNode());
        names.redirect(body, drilling.getName());
        names.remove(body);
        // Asked only after the body has gone, since the body itself uses the sketch. When two
        // holes share one sketch, it stays until the second has been replaced.
        if (!names.isUsed(sketch.getName())) names.remove(sketch);
    });
    replaceHistoryNamesInDetailLevels(items);
}

m3dFeatDrillingC buildDrillingFeature(const m3dHoleDescriptionS& hole, int32_t number, const m3dSketchC& sketch,
                                      const m3dFeatBodyC& body) {
    auto drilling = metaObjectC::createNew<m3dFeatDrillingC>();
    drilling.setName(drillingName(number));
    writeHoleMeasures(drilling, hole);
    m3dFeatGenC sketchCopy = drilling.getHistory().insert(sketch, true);
    m3dFeatGenC bodyCopy = drilling.getHistory().insert(body, true);
    copyAnnotationSet<m3dAnnotationSetThreadC>(bodyCopy, drilling);
    copyAnnotationSet<m3dAnnotationSetCosmeticDrawsC>(sketchCopy, drilling);
    // Called for its effect alone: the drilling gets a thread set even when the body had none to
    // copy.
    drilling.getAnnotationSets().child<m3dAnnotationSetThreadC>();

    // A drilling has no way to say that it starts at its tip, or at the narrow end of its taper.
    const bool reversible = !hole.hasSink && !hole.conic;
    // Reads the thread copied above, so it has to come after the copying. A thread along (0,0,1)
    // in a hole along (0,0,-1) gives -1, and the drilling is turned.
    if (reversible && threadOfHole(drilling).getAxisDirection().dot(hole.direction) < 0) drilling.reverse();
    return drilling;
}

void replaceHistoryNamesInDetailLevels(const m3dFeatureBaseCollectionC& items) {
    const m3dPartDetailLevelEntriesC levels = m3dPartDetailLevelC::ofPartAbove(items).getEntries();
    if (levels.getCount() == 0 || !items.hasChild<m3dFeatDrillingC>()) return;
    // Only the names of the items themselves, not those inside the histories.
    std::set<std::u16string> itemNames;
    items.forEach([&](const m3dFeatGenC& item) { itemNames.insert(item.getName().toStdWString()); });

    levels.forEach([&](m3dPartDetailLevelEntryC& level) {
        // Gathered afresh for each level, and completely before a mention is changed or destroyed,
        // so the walk over the list is not disturbed.
        exclusionsC exclusions;
        int32_t position = 0;
        level.getExcludeList().forEachChild<metaObjStrNodeC>([&](const metaObjStrNodeC& mention) {
            if (const std::u16string name = mention.getValue().toStdWString();
                !name.empty() && !itemNames.contains(name))
                exclusions.insert({name, {position++, mention.getNode()}});
        });
        items.forEachChildByKey<m3dFeatDrillingC>(
            [&](m3dFeatDrillingC& drilling) { excludeInPlaceOfHistory(drilling, exclusions); });
    });
}
