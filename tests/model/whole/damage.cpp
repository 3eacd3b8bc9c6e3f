// A damaged file ends no process and hangs none. Most of what goes wrong here is for the sanitizers and the time limit
// to find. With KORA_EVERY_DAMAGE set, no node is spared any damage, and each is named before it is tried.

#include "model/2d/drawings/drawing.h"
#include "model/3d/conversions/listConversions.h"
#include "model/3d/conversions/mirror.h"
#include "model/3d/recognition/holeProfile.h"
#include "model/3d/recognition/patternGeometry.h"
#include "model/3d/shapes/chaining.h"
#include "model/core/storage/checksum.h"
#include "model/docmeta/extAttributes.h"
#include "model/mesh/assembly.h"
#include "model/mesh/part.h"
#include "tests/model/2d/drawings/richDrawing.h"
#include "tests/model/3d/documents/builders.h"
#include "tests/model/param/catalogue.h"
#include "tests/model/whole/gearbox.h"

#include <cmath>
#include <iostream>
#include <map>

namespace {

// The order matters, since forEachDamagedCopy takes the damages from the front up to a limit.
// Nodes that are not numbers get the first three, numbers get those up to negative, and large is
// added only when every damage is asked for.
enum damageE { removed, emptied, otherKind, notANumber, huge, negative, large };

// Changes the node in place. The kinds after otherKind are meant for numbers.
void damage(metaTreePtrT node, damageE kind) {
    switch (kind) {
    case removed: return node.destroy();
    // What is empty depends on the node: one with a key loses its children, a text becomes "" and
    // a number becomes 0.
    case emptied: return node.hasKey() ? node.deleteChildren() : node.isString() ? node.setString("") : node.setInt(0);
    case otherKind: return node.isNumber() ? node.setString("text") : node.setDouble(1);
    case notANumber: return node.setDouble(NAN);
    // Close to the largest double, so that even a scaling by 3 overflows to infinity.
    case huge: return node.setDouble(1e308);
    case large: return node.setDouble(2e9); // still an integer, and too many of anything
    // The result is below zero whatever the number was: 0 becomes -1, 5 becomes -6 and -3 becomes
    // -4.
    case negative: return node.setDouble(-1 - std::abs(node.getDouble()));
    }
}

// From the top down, as far as the last that is wanted.
std::vector<metaTreePtrT> nodesOf(metaTreePtrT tree, std::size_t last = SIZE_MAX) {
    std::vector<metaTreePtrT> nodes;
    walkTree(tree, true, [&](metaTreePtrT node, std::size_t) {
        nodes.push_back(node);
        // Stops once last + 1 nodes are listed, so the back of the list is the node at position
        // last. With the default the size can never exceed the limit, and the whole tree is
        // listed.
        return nodes.size() > last ? walkE::stop : walkE::descend;
    });
    return nodes;
}

// The positions of the nodes below the top, in groups of like ones: by their key, or by their kind and their field.
std::map<std::string, std::vector<std::size_t>> groupLikeNodes(const std::vector<metaTreePtrT>& nodes, bool all) {
    std::map<std::string, std::vector<std::size_t>> groups;
    // The top at position 0 is left out: it has no parent to name its field, and a copy without
    // its top would leave nothing to work on.
    for (std::size_t i = 1; i < nodes.size(); ++i) {
        const std::string field = nodes[i].getParent().getKey().toStdString();
        if (nodes[i].hasKey())
            groups[nodes[i].getKey().toStdString()].push_back(i);
        else if (all || field != "MAT" || i % 5 == 0) // three numbers of each matrix will do
            groups[(nodes[i].isNumber() ? "number in " : "text in ") + field].push_back(i);
    }
    return groups;
}

// The damage is done to the stored form, so references may come to lead anywhere.
template<class View>
void forEachDamagedCopy(const View& document, void (*operate)(View&)) {
    // Any value switches this on, even an empty one, as only the presence of the variable is
    // tested.
    const bool everyDamage = std::getenv("KORA_EVERY_DAMAGE") != nullptr;
    const auto stored = metaObjectC::readFromString(document.toString(), true, false);
    // Positions are counted in this tree and used in its clones, which works because both are
    // walked in the same order.
    const std::vector<metaTreePtrT> nodes = nodesOf(stored.getNode());
    for (const auto& [name, group] : groupLikeNodes(nodes, everyDamage)) {
        // Like nodes share the damages among them: each node gets one at least, and each damage is done.
        const std::size_t kinds = 1 + (!nodes[group[0]].isNumber() ? otherKind : everyDamage ? large : negative);
        // Ten texts have 3 kinds of damage and make 10 cases, so the kinds take turns among the
        // nodes. A lone number gets all 6 in 6 cases. With every damage, ten numbers make 10 * 7 =
        // 70 cases, and case 15 is node 15 / 7 = 2 of the group with damage 15 % 7 = 1.
        const std::size_t cases = everyDamage ? group.size() * kinds : std::max(group.size(), kinds);
        for (std::size_t n = 0; n < cases; ++n) {
            const std::size_t position = group[everyDamage ? n / kinds : n % group.size()];
            const std::string place =
                name + ", node " + std::to_string(position) + ", damage " + std::to_string(n % kinds);
            SCOPED_TRACE(place);
            // A trace is printed only with a failed expectation. This line is out before the work
            // starts, so it also tells the place when the process dies or hangs.
            if (everyDamage) std::cerr << place << '\n';

            // Each case starts from a fresh clone, so damages never add up and a failure belongs
            // to one node.
            View copy(stored.cloneNode(), true);
            // The nodes listed above belong to the stored tree, so the node has to be looked up
            // again in the clone.
            damage(nodesOf(copy.getNode(), position).back(), damageE(n % kinds));
            // Comes after the damage, so that this pass meets the damaged tree too.
            afterReadPass(copy.getNode(), true);
            operate(copy);
            // Whatever the work has made of the damaged tree must still be written and read back.
            EXPECT_TRUE(metaObjectC::readFromString(copy.toString(), true, false).isValid());
        }
    }
}

const mMatrixT<4> obliqueReflection = makeReflection({1, 2, 3}, {3, -1, 2});

class patternDetectorC : public featPatternGeomDetectionBaseC {
public:
    using featPatternGeomDetectionBaseC::featPatternGeomDetectionBaseC;

    bool detect() override {
        angularTolerance = 0.01;
        // Worked out before the grid is tried, so that both detections run on every pattern.
        // Placed after the || below, it would be skipped whenever a grid is found.
        const bool circle = detectCircularPattern() && isCompleteCircularPattern();
        return (detectGridPattern() && isCompleteGridPattern()) || circle;
    }
};

// The results are dropped, as it only matters that the calls return. They run before any change,
// so they meet the damage as it was done.
void queryGearbox(m3dAsmC& gearbox) {
    auto document = viewAs<m3dDocumentC>(gearbox);
    document.findChild<metaObjectCRCC>().checkCRC();
    document.findDocumentNode(document.numberDocuments(1));
    m3dCylinderListC cylinders;
    document.collectCylinders(makePlacement({}), cylinders, 0);
    auto sketches = viewAs<metaObjKeyContainerC>(metaObjectC::createNew("VIEW"));
    document.collectCosmeticSketches(makePlacement({}, {1, 0, 0}, {0, 0, -1}), sketches);
    gearbox.getMates().groupByConnection();
    gearbox.getMates().forEach([](m3dMateC& mate) { mate.getOrientation(); });
}

// Each chain goes on without asking whether a link was found, since the damage may have taken any
// of them.
void queryRecords(m3dPartC& part) {
    findExtAttr(getExtAttrList(part), "mass").getValueText();
    std::string bytes;
    viewAs<metaObjBinDataC>(part.getGeomReps().findAltFormat("stl").getContent()).readAsStdString(bytes);
    auto mesh = viewAs<mMeshAsmC>(part.getGeomReps().findByContentKey("MESHASM").getContent());
    mesh.updateSize();
    viewAs<mMeshPartC>(mesh.getMembers().getAt(0).getDocument()).getPatches().getAt(0).getNormal();
}

void convertFeatures(m3dPartC& part) {
    m3dPartItemsC items = part.getItems();
    items.forEach([](m3dFeatGenC& feature) {
        mVectorT<3> color;
        feature.getFaceColor(color);
        feature.getSolidOperation();
        if (feature.hasKey("MIRROR")) convertMirrorFeature(feature);
    });
    // Comes after the loop, so the conversions above still see the old name, and finishPart later
    // meets the new one.
    items.renameFeature("block", "body");
}

void finishPart(m3dPartC& part) {
    explodeByTags(part.getItems(), 0, {"DRILLING"});
    part.swapBaseAndCut();
    part.applyDetailLevel("coarse");
    auto sketch = viewAs<m3dSketchC>(part.getItems().findByName("profile"));
    sketch.snapToCenterLine(0.1);
    sketch.getLoops().forEach(chainShapes);
    sketch.mergeCollinearLines();
    viewAs<m3dSketchC>(part.getItems().findByName("outline")).splitCircles();
}

void workOnGearbox(m3dAsmC& gearbox) {
    // A second view of the same tree: what is changed through the document shows in the gearbox.
    auto document = viewAs<m3dDocumentC>(gearbox);
    queryGearbox(gearbox);
    forEachPart(document.getNode(), allLinks, queryRecords);
    document.setUnitBase(25.4, true);
    document.scale(3);
    document.transform(obliqueReflection);
    // The parts are reflected once more on their own, which runs the part's transform directly and
    // not just by way of the document.
    forEachPart(document.getNode(), allMembers, [](m3dPartC& part) { part.transform(obliqueReflection); });
    forEachPart(document.getNode(), allLinks, convertFeatures);
    m3dHoleDescriptionS hole;
    detectDrillings(hole, document);
    document.explodeFeaturePatterns(true);
    document.convertBodyFeatures(true);
    document.convertSweepFeatures(true);
    document.explodeDraftedExtrusions(true);
    forEachPart(document.getNode(), allLinks, finishPart);
    gearbox.removeNegativeMembers();
}

TEST(damagedDocument, assembly) {
    m3dAsmC sound = buildGearbox();
    forEachDamagedCopy(sound, workOnGearbox);

    // Without damage every conversion has its work, so none of the above ends early for another reason.
    workOnGearbox(sound);
    // The names are joined into one text, so a made feature is found even where its name has more
    // before or after the part looked for.
    std::string names;
    m3dPartItemsC(nodeOf(sound, "ITEMS")).forEach([&](m3dFeatGenC& each) {
        names += each.getName().toStdString() + ", ";
    });
    for (const char* made : {"body_CPY", "_ALT_holes_DRILLING", "rib1_CPY", "block_MIOP"})
        EXPECT_THAT(names, testing::HasSubstr(made));
    // Counted after workOnGearbox, whose last step removes the negative members.
    EXPECT_EQ(sound.getMembers().count(), 2);
}

// Regular patterns take more points than the assembly can afford.
TEST(damagedDocument, patternsOfHoles) {
    auto sound = metaObjectC::createNew<m3dPartC>();
    m3dPartItemsC items = sound.getItems();
    addCircleLoop(addSketch(items, "circle", ""), {}, 1);
    addExtrusion(items, "CUT", "hole", "circle", 4);
    // Together with the hole at the origin these points make a grid of two by two, with steps of
    // 10 and 5.
    addPattern(items, "grid", "hole", {{10, 0}, {0, 5}, {10, 5}});
    // The origin and the three points all lie 5 away from the centre (5, 0), a quarter turn apart,
    // so the circle is complete.
    addPattern(items, "ring", "hole", {{5, 5}, {10, 0}, {5, -5}}).getPatternSketch().getRotCenterPoint().set({5, 0});
    // Both patterns must be recognized while undamaged, or the damaged copies would not get far
    // into the detection.
    items.forEachChildByKey<m3dFeatPatternC>(
        [](m3dFeatPatternC& each) { EXPECT_TRUE(patternDetectorC(each, true).detect()); });

    // The type is spelled out because it cannot be deduced from a lambda, which has to turn into a
    // function pointer here. For the same reason the lambda captures nothing.
    forEachDamagedCopy<m3dPartC>(sound, [](m3dPartC& part) {
        m3dHoleDescriptionS hole;
        detectDrillingsInPart(hole, part);
        part.getItems().forEachChildByKey<m3dFeatPatternC>(
            [](m3dFeatPatternC& each) { patternDetectorC(each, true).detect(); });
    });
}

TEST(damagedDocument, historiesAndListsNestedWithoutEnd) {
    auto part = metaObjectC::createNew<m3dPartC>();
    m3dPartItemsC items = part.getItems();
    metaTreePtrT history = items.getNode(), sets = part.getNode();
    // Each round goes two nodes deeper into histories and one deeper into annotation sets. Code
    // that calls itself once per level risks running out of stack at such a depth.
    for (int level = 0; level < 20000; ++level) {
        history = history.createChild("DRILLING").createChild("HISTORY");
        sets = sets.createChild("ANNOTATIONSETS");
    }
    makePin(viewAs<m3dPartC>(part));

    part.scale(2);
    part.transform(obliqueReflection);
    part.swapBaseAndCut();
    part.convertBodyFeatures(true);
    EXPECT_FALSE(explodeByTags(items, 0, {"DRILLING"}));
    EXPECT_TRUE(items.renameFeature("circle", "round"));
    m3dCylinderListC cylinders;
    ASSERT_EQ(items.collectCylinders(cylinders), 1);
    // The diameter is 4 after the scaling by 2, and the reflection leaves lengths as they are.
    EXPECT_DOUBLE_EQ(cylinders[0].diameter, 4);
}

TEST(damagedDocument, drawing) {
    auto sound = grow<m2dDrawingC>(richDrawing("4"));
    m2dFigureC first = sound.getItems().getAt(0);
    // Makes the hatch refer to a line of the figure, so that damage to either end of the reference
    // is tried as well.
    first.getHatches().getAt(0).getLoops().getAt(0).getShapeRefs().add().storeTargetPointer(nodeOf(first, "LINE"));
    m2dShapeAttrC(nodeOf(first, "SHAPEATTR")).setInt<"SHAPETYP">(2);
    first.getItems().append(grow("LINE(POINT(2 2) POINT(6 6))").getNode(), true);

    forEachDamagedCopy<m2dDrawingC>(sound, [](m2dDrawingC& drawing) {
        auto document = viewAs<m2dDocumentC>(drawing);
        m2dFigureC figure(document.getDocumentNodes().back());
        mVectorT<2> low, high;
        document.getBoundingBox(low, high);
        figure.getHatches().setHatchIndices();
        drawing.mergeCollinearLines();
        document.setUnitBase(25.4);
        document.scale(3);
        // Both axes have length 1 and are square to each other, but the determinant is -0.36 -
        // 0.64 = -1, so this is a reflection and no plain turn.
        const mMatrixT<3> turn = mMatrixT<3>().setIdentity().setXAxis({0.6, 0.8}).setYAxis({0.8, -0.6});
        drawing.getDims().transform(turn);
        figure.getConnections().transform(obliqueReflection);
        figure.getItems().transform(turn);
        figure.getItems().forEach([](mBaseShape2dC& shape) { shape.length(), shape.reverse(); });
        document.toLinesAndArcs(mBaseShapes2dC::convertUnlisted, {"TEXT"});
        figure.getItems().filterByClassification("");
    });
}

// The text of everything that model instances may share, by its node.
std::vector<std::pair<metaTreePtrT, mzComStringC>> textsOfShared(m3dParamDocumentC& document) {
    // Reading a location gives it the fields that it lacks.
    document.getLocationsContainer().forEach([](m3dParamLocationC& location) { location.getMatrix(); });
    // The node is kept beside its text, so that the caller can later ask the very same node again.
    std::vector<std::pair<metaTreePtrT, mzComStringC>> texts;
    for (const char* tag : {"PFEATIS", "PANNOIS", "PLOCS", "PFEATVECS"})
        for (metaTreePtrT node = document.findChild(tag).firstChild(); node; node = node.nextSibling())
            texts.emplace_back(node, node.treeText());
    return texts;
}

TEST(damagedDocument, parametric) {
    // Two instances that share some of what they list are enough.
    m3dParamDocumentC sound = growCatalogue();
    sound.getRootModel().getModelInstanceReferences().removeAt(0);
    // Emptied but not removed, so the other instances keep their positions and the next line still
    // finds its own at 1.
    sound.getModelInstanceAt(0).removeAllChildren();
    sound.getModelInstanceAt(1).getFeatureInstanceReferences().removeAt(5);

    forEachDamagedCopy<m3dParamDocumentC>(sound, [](m3dParamDocumentC& document) {
        m3dParamModelInstanceC instance = document.getSelectedInstance();
        document.getRootModel().getModelIdent();
        instance.findClassificationEntryInstance("shop", "23").findValueInstance("L");
        instance.findAttachmentInstanceByIdent("sheet").getModelInstances();
        instance.findFeatureInstanceByName("bore").getLocation().getAngleX();
        // This and the next removal come before the texts are taken. The annotation instances are
        // among the shared, so a later removal would look like a change made by the scaling.
        instance.getClassifyList().getNode().destroy();
        instance.getAnnotationInstanceAt(0).getRuntimeClassInstance().getNode().destroy();

        const auto shared = textsOfShared(document);
        instance.scale(3);
        document.transform(obliqueReflection);
        // Scaling one instance or transforming the document must not reach into what other
        // instances may use too, so every shared node still has its old text.
        for (const auto& [node, text] : shared) EXPECT_EQ(node.treeText(), text);

        // These changes follow the comparison, which is to judge just the scaling and the
        // transform before it.
        document.getFeatureAt(0).scale(2);
        document.getAnnotationAt(0).transform(obliqueReflection);
        viewAs<m3dDocumentC>(document).setUnitBase(25.4, true);
    });
}

} // namespace
