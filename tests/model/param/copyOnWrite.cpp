/*
 * Checks that scaling or moving one instance of a parametric document leaves the others that share
 * its data as they were. A change puts new locations, vectors and instances into the document's
 * pools and redirects the references, or takes an equal entry that is already there. The tests
 * therefore record what an instance reads before a change and compare the readings afterwards,
 * since positions may differ while values agree. The parameterized tests run with a scale and with
 * a transform, whose results are predicted by tripled and tilted. The later ones pin down which
 * entries count as equal and how the pools grow.
 */
#include "model/param/poolIndex.h"
#include "tests/model/param/catalogue.h"

#include <random>

namespace {

// Where an instance lies and what values it has.
struct readingS {
    // The TYPE of the location. It decides how much of a matrix the location can store, which
    // tilted has to take into account.
    int32_t kind;
    mMatrixT<4> matrix;
    m3dParamElementsS elements;
    mzComStringC type;
};
using readingsT = std::vector<readingS>;

// Of its feature instances, each followed by its annotation instances, and then of its own annotation instances.
readingsT readingsOf(m3dParamModelInstanceC instance) {
    readingsT readings;
    // Feature and annotation instances are both read through their common placed base, so one
    // lambda serves both.
    const auto read = [&](const m3dParamPlacedInstanceC& placed) {
        const m3dParamFeatureVectorC vector = placed.getFeatureVector();
        readings.push_back(
            {placed.getLocation().getType(), placed.getLocation().getMatrix(), vector.getElements(), vector.getType()});
    };
    for (int32_t i = 0; i < instance.getFeatureInstanceCount(); ++i) {
        m3dParamFeatureInstanceC feature = instance.getFeatureInstanceAt(i);
        read(feature);
        for (int32_t k = 0; k < feature.getAnnotationInstanceCount(); ++k) read(feature.getAnnotationInstance(k));
    }
    for (int32_t i = 0; i < instance.getAnnotationInstanceCount(); ++i) read(instance.getAnnotationInstanceAt(i));
    return readings;
}

void expectReadings(const m3dParamModelInstanceC& instance, const readingsT& wanted) {
    const readingsT readings = readingsOf(instance);
    // The loop indexes both lists, so a difference in length has to end the function here.
    ASSERT_EQ(readings.size(), wanted.size());
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        SCOPED_TRACE(instance.getName().toStdString() + ", reading " + std::to_string(i));
        EXPECT_EQ(readings[i].kind, wanted[i].kind);
        EXPECT_EQ(readings[i].type, wanted[i].type);
        EXPECT_THAT(readings[i].matrix, isCloseTo(wanted[i].matrix));
        // One direction alone would accept a list that goes on with further values, so both are
        // asked.
        EXPECT_TRUE(readings[i].elements.beginWith(wanted[i].elements));
        EXPECT_TRUE(wanted[i].elements.beginWith(readings[i].elements));
    }
}

// These are the pools a change may append to. Equal sizes before and after mean that it found what
// it needed.
std::vector<int32_t> sizesOf(m3dParamDocumentC& document) {
    return {document.getLocationCount(), document.getFeatureVectorCount(), document.getFeatureInstanceCount(),
            document.getAnnotationInstanceCount()};
}

// The numbers follow the first PFEATVECDESC for 'hole'. OTHER is not counted among its
// descriptions, so 'tip' with SCALEINV describes the second number and 118 stays, while 20 has no
// description and becomes 60. The point under 'label' has only ROTINV, yet it keeps (1 2 3) here
// as well. A 'count' holds just an integer, which doesn't scale.
readingsT tripled(readingsT readings) {
    for (auto& [kind, matrix, elements, type] : readings) {
        matrix.scaleTranslation(3);
        if (type == "hole")
            elements = {{4}, {18, 118, 60}, {"fine"}, {{1, 0}, {6, 9}}, {{0, 0, 1}, {1, 2, 3}, {12, 15, 18}}};
        if (type == "note") elements = {{}, {15}, {}, {}, {{3, 0, 0}}};
    }
    return readings;
}

// A quarter turn about X takes (x, y, z) to (x, -z, y).
const mMatrixT<4> tilt = shiftBy({10, 20, 30}) * mMatrixT<4>(1, 0, 0, 90);

readingsT tilted(readingsT readings) {
    for (auto& [kind, matrix, elements, type] : readings) {
        // The tilt goes on the left, so it acts after the placement: the origin (1, 2, 3) turns to
        // (1, -3, 2) and then shifts to (11, 17, 32).
        matrix = tilt * matrix;
        // This kind stores only a position, so the turn of the axes is lost.
        if (kind == 2) matrix = shiftBy({}).setTranslation(matrix.getTranslation());
        // These kinds store no position, so the shift is lost.
        if (kind >= 3) matrix.setTranslation({});
        if (kind == 1 || kind == 3) {
            // These hold only the Z axis; the others follow from it.
            auto direction = grow<m3dParamLocationC>("PLOC(TYPE(3))");
            // Lets the location code itself derive the X and Y axes from Z, so that the wanted
            // matrix follows the same convention as the one read.
            direction.getValues().setValues(matrix.getZAxis().data(), 3);
            matrix = direction.getMatrix().setTranslation(matrix.getTranslation());
        }
        // The first 3D point is TRANSINV and only turns, from (0 0 1) to (0 -1 0). The second is
        // ROTINV and only shifts, to (11 22 33). The third does both: (4 5 6) turns to (4 -6 5)
        // and ends at (14 14 35).
        if (type == "hole")
            elements = {{4}, {6, 118, 20}, {"fine"}, {{1, 0}, {12, 20}}, {{0, -1, 0}, {11, 22, 33}, {14, 14, 35}}};
        if (type == "note") elements = {{}, {5}, {}, {}, {{11, 20, 30}}};
    }
    return readings;
}

struct changeS {
    // Takes an rvalue reference, so that the temporary objects returned by the getters can be
    // passed directly.
    std::function<int(m3dGeomOpBaseC&&)> apply;
    readingsT (*expected)(readingsT);
};

class paramChange : public testing::TestWithParam<changeS> {
protected:
    paramChange() {
        for (uint32_t i = 0; i < 4; ++i) before.push_back(readingsOf(document.getModelInstanceAt(i)));
    }

    // Takes positions of model instances. Those not listed must still read as they did in the
    // constructor, which is how an unwanted side effect shows up.
    void expectChanged(std::initializer_list<uint32_t> changed) {
        for (uint32_t i = 0; i < 4; ++i) {
            const bool isChanged = std::count(changed.begin(), changed.end(), i) != 0;
            expectReadings(document.getModelInstanceAt(i), isChanged ? GetParam().expected(before[i]) : before[i]);
        }
    }

    m3dParamDocumentC document = growCatalogue();
    std::vector<readingsT> before;
};

INSTANTIATE_TEST_SUITE_P(, paramChange,
                         testing::Values(changeS{[](m3dGeomOpBaseC&& each) { return each.scale(3); }, tripled},
                                         changeS{[](m3dGeomOpBaseC&& each) { return each.transform(tilt); }, tilted}),
                         [](const auto& each) { return each.index == 0 ? "scale" : "transform"; });

TEST_P(paramChange, ofOneModelInstanceLeavesTheOthersAndServesAnEqualOne) {
    EXPECT_EQ(GetParam().apply(document.getModelInstanceAt(0)), 1);
    expectChanged({0});

    // From here on the pools must not grow: "M8" lists the same entries as "M6", and "M10" a part
    // of them, so the copies made for "M6" serve both.
    const auto sizes = sizesOf(document);
    GetParam().apply(document.getModelInstanceAt(1));
    GetParam().apply(viewAs<m3dParamEntityC>(document.getModelInstanceAt(2)));
    expectChanged({0, 1, 2});
    EXPECT_EQ(sizesOf(document), sizes);
}

TEST_P(paramChange, ofAModelReachesEachInstanceOnceAndAddsNoMoreThanOneOfThem) {
    auto alone = growCatalogue();
    GetParam().apply(alone.getModelInstanceAt(0));

    // "M8" is now listed twice, and 99 leads nowhere. Changing "M8" twice would multiply its
    // lengths by 9 instead of 3.
    document.getRootModel().addModelInstanceReference(1);
    document.getRootModel().addModelInstanceReference(99);
    EXPECT_EQ(GetParam().apply(document.getRootModel()), 1);
    expectChanged({0, 1, 2});
    EXPECT_EQ(sizesOf(document), sizesOf(alone));
}

TEST_P(paramChange, ofDefinitionsReachesEachInstanceOnceForAllWhoListIt) {
    // The feature now lists 0, 1 and 0 again. Its instances are changed in place, so "set", which
    // belongs to another model but lists instance 0, changes too, and the count stays 6.
    document.getFeatureAt(0).addInstanceReference(0);
    GetParam().apply(viewAs<m3dParamEntityC>(document.getFeatureAt(0)));
    expectReadings(document.getModelInstanceAt(3), GetParam().expected(before[3]));
    EXPECT_EQ(document.getFeatureInstanceCount(), 6);

    document = growCatalogue();
    document.getAnnotationAt(0).addInstanceReference(0);
    GetParam().apply(viewAs<m3dParamEntityC>(document.getAnnotationAt(0)));
    // "set" reaches annotation instance 0 through its feature instance. Only that second reading
    // changes; the place of the feature instance is not the annotation's to move.
    expectReadings(document.getModelInstanceAt(3), {before[3][0], GetParam().expected(before[3])[1]});
    EXPECT_EQ(document.getAnnotationInstanceCount(), 2);
}

TEST_P(paramChange, isTheSameThroughAPlainViewOfAModelOrInstance) {
    auto direct = growCatalogue();
    GetParam().apply(direct.getModelAt(0));
    GetParam().apply(direct.getFeatureInstanceAt(2));
    GetParam().apply(direct.getAnnotationInstanceAt(1));

    // Under its own tag PASM a plain view would leave the model alone, as the next test shows. As
    // the tags now differ, readings are compared and not text.
    document.getModelAt(0).setKey("PMODEL");
    GetParam().apply(viewAs<m3dParamEntityC>(document.getModelAt(0)));
    GetParam().apply(viewAs<m3dParamEntityC>(document.getFeatureInstanceAt(2)));
    GetParam().apply(viewAs<m3dParamEntityC>(document.getAnnotationInstanceAt(1)));
    for (uint32_t i = 0; i < 4; ++i)
        expectReadings(document.getModelInstanceAt(i), readingsOf(direct.getModelInstanceAt(i)));
}

TEST_P(paramChange, throughAPlainViewPassesOverPartsAndTheDocument) {
    const mzComStringC text = document.getNode().treeText();
    // The document answers 0 through its plain view, whereas the entities below answer 1 although
    // nothing changes. The last tag finds no node, so an unbound entity answers 1 as well.
    EXPECT_EQ(GetParam().apply(viewAs<m3dDocumentC>(document)), 0);
    for (const char* tag : {"PPART", "PASM", "PPARTI", "PASMI", "PFEATVECDESC", "PFEATVECDDESC", "PFEAETVECV3DESC",
                            "PATTR", "PATTRI", "PATTACH", "PATTACHI", "PCLASS", "missing"})
        EXPECT_EQ(GetParam().apply(m3dParamEntityC(nodeOf(document, tag))), 1) << tag;
    EXPECT_EQ(document.getNode().treeText(), text);
}

TEST_P(paramChange, leavesWhatLeadsNowhereOrIsOfUnknownKind) {
    const std::string lost = "PFEATI(PLOCATIONREF(9) PFEATUREVECTORREF(-1) PANNOIREFS(9))";
    auto outside = grow<m3dParamFeatureInstanceC>(lost);
    // This instance has no document around it, so none of its references can be followed.
    GetParam().apply(viewAs<m3dParamFeatureInstanceC>(outside));
    EXPECT_EQ(shapeOf(outside), lost);

    document =
        growParamDocument("PMODELIS(PMODELI(PFEATIREFS(0 1 9) PANNOIREFS(9))) PFEATIS(" + lost +
                          " PFEATI(PLOCATIONREF(1) PFEATUREVECTORREF(9) PANNOIREFS)) PANNOIS PFEATVECS(PFEATVEC) "
                          "PLOCS(PLOC(TYPE(7) PLOCVALS(1)) PLOC(TYPE(7) PLOCVALS(2)))");
    const std::string shape = shapeOf(document);
    // The first feature instance points outside the pools, and the second at a location of the
    // unknown kind 7. Neither references nor pools may change, not even by a copy of what can't be
    // moved.
    GetParam().apply(document.getModelInstanceAt(0));
    GetParam().apply(document.getFeatureInstanceAt(0));
    GetParam().apply(document.getFeatureInstanceAt(1));
    EXPECT_EQ(shapeOf(document), shape);
}

TEST(paramCopyOnWrite, scalingBackFindsWhatWasThere) {
    auto document = growCatalogue();
    m3dParamModelInstanceC instance = document.getModelInstanceAt(0);
    const std::string shape = shapeOf(instance);
    const auto sizes = sizesOf(document);
    // A change that changes nothing must find the present entries and not add copies of them.
    instance.scale(1);
    instance.transform(shiftBy({}));
    EXPECT_EQ(sizesOf(document), sizes);

    instance.scale(25.4);
    const auto scaled = sizesOf(document);
    // The product of 25.4 and 1 / 25.4 may be off by rounding. The search allows for that and
    // returns the original positions, so the references read as at first.
    instance.scale(1 / 25.4);
    EXPECT_EQ(shapeOf(instance), shape);
    EXPECT_EQ(sizesOf(document), scaled);
}

TEST(paramCopyOnWrite, theDocumentScalesAllInPlaceAndMovesItsRootModel) {
    auto original = growCatalogue(), scaled = original, moved = original;
    EXPECT_EQ(scaled.scale(3), 1);
    EXPECT_EQ(moved.transform(tilt), 1);
    // Scaling works on the pool entries themselves, once each, so it needs no copies and also
    // reaches "set", which the root model doesn't list. The move goes through the root model and
    // leaves "set" alone.
    EXPECT_EQ(sizesOf(scaled), sizesOf(original));
    for (uint32_t i = 0; i < 4; ++i) {
        const readingsT before = readingsOf(original.getModelInstanceAt(i));
        expectReadings(scaled.getModelInstanceAt(i), tripled(before));
        expectReadings(moved.getModelInstanceAt(i), i < 3 ? tilted(before) : before);
    }
}

TEST(paramCopyOnWrite, theStepsChangeOneThingEach) {
    auto stepwise = growCatalogue(), whole = stepwise;
    m3dParamFeatureInstanceC instance = stepwise.getFeatureInstanceAt(0);
    // The instance had no PLOCATIONREF and so read location 0. The copy is appended behind the six
    // present ones, and the reference is written out.
    instance.scaleLocation(3);
    EXPECT_EQ(shapeOf(instance), "PFEATI(PANNOIREFS(0) PLOCATIONREF(6))");
    instance.scaleFeatureVector(3);
    EXPECT_EQ(shapeOf(instance), "PFEATI(PANNOIREFS(0) PLOCATIONREF(6) PFEATUREVECTORREF(3))");
    instance.scaleAnnotationInstances(3);
    instance.transformLocation(tilt);
    instance.transformFeatureVector(tilt);
    instance.transformAnnotationInstances(tilt);
    whole.getFeatureInstanceAt(0).scale(3);
    whole.getFeatureInstanceAt(0).transform(tilt);
    // The whole documents agree, so the steps must append their copies in the same order as scale
    // and transform do.
    EXPECT_EQ(shapeOf(stepwise), shapeOf(whole));
    // The scale and the transform each made one annotation instance, and both were entered with
    // their definition.
    EXPECT_EQ(shapeOf(stepwise.getAnnotationAt(0).getInstanceReferences()), "PANNOIREFS(0 1 2 3)");
}

TEST(paramCopyOnWrite, aLocationTakesWhatItCanHoldOfAMatrixAndIsFoundAgain) {
    auto document = growCatalogue();
    for (int round = 0; round < 2; ++round) {
        // The kind of the present location is kept. Kind 1 takes the position and the Z axis,
        // without normalizing it, and kind 2 only the position. The first round adds two locations
        // to the six, and the second finds them again.
        document.getFeatureInstanceAt(1).setLocationMatrix(shiftBy({1, 2, 3}).setZAxis({0, 2, 0}));
        document.getFeatureInstanceAt(4).setLocationMatrix(tilt);
        EXPECT_EQ(shapeOf(document.getFeatureInstanceAt(1).getLocation()), "PLOC(TYPE(1) PLOCVALS(1 2 3 0 2 0))");
        EXPECT_EQ(shapeOf(document.getFeatureInstanceAt(4).getLocation()), "PLOC(TYPE(2) PLOCVALS(10 20 30))");
        EXPECT_EQ(document.getLocationCount(), 8);
    }
}

TEST(paramCopyOnWrite, takesNoLocationOrVectorThatOnlyLooksEqual) {
    auto document = growParamDocument("PANNOIS(PANNOI(PFEATUREVECTORREF(6))) PFEATVECS(PFEATVEC(PDELS(2 4 9)) "
                                      "PFEATVEC(PDELS(2 7)) PFEATVEC(PV2ELS(POINT(2 4))) PFEATVEC(PDELS(2 4) PLELS(0)) "
                                      "PFEATVEC(PDELS(2 4) PSELS('')) PFEATVEC(TYPE('other') PDELS(2 4)) "
                                      "PFEATVEC(PDELS(1 2) NOTE))");
    document.getFeatureVectorAt(1).getDoubleElements().setAt(1, NAN);
    // Doubling (1 2) gives (2 4). The others fail by a longer list, NAN, another list, an
    // additional list even if it holds just a 0 or a string, or another type. So a copy is made,
    // and it keeps the child NOTE.
    document.getAnnotationInstanceAt(0).scale(2);
    EXPECT_EQ(shapeOf(document.getAnnotationInstanceAt(0).getFeatureVector()), "PFEATVEC(PDELS(2 4) NOTE)");

    // The last of each is equal. It must not be changed again for an instance that is listed twice.
    document = growParamDocument(
        "PANNOS(PANNO(PANNOIREFS(0 0))) PANNOIS(PANNOI) PLOCS(PLOC(TYPE(2) PLOCVALS(1 2 3)) "
        "PLOC(TYPE(0) PLOCVALS(2 4 6)) PLOC(TYPE(2) PLOCVALS(2 4 7)) PLOC(TYPE(2) PLOCVALS(2 4 6))) PFEATVECS("
        "PFEATVEC(PLELS(1 2) PDELS(1 2) PSELS('a' 'b') PV2ELS(POINT(1 2)) PV3ELS(POINT3D(1 2 3))) "
        "PFEATVEC(PLELS(1 3) PDELS(2 4) PSELS('a' 'b') PV2ELS(POINT(2 4)) PV3ELS(POINT3D(2 4 6))) "
        "PFEATVEC(PLELS(1 2) PDELS(2 5) PSELS('a' 'b') PV2ELS(POINT(2 4)) PV3ELS(POINT3D(2 4 6))) "
        "PFEATVEC(PLELS(1 2) PDELS(2 4) PSELS('a' 'c') PV2ELS(POINT(2 4)) PV3ELS(POINT3D(2 4 6))) "
        "PFEATVEC(PLELS(1 2) PDELS(2 4) PSELS('a' 'b') PV2ELS(POINT(2 5)) PV3ELS(POINT3D(2 4 6))) "
        "PFEATVEC(PLELS(1 2) PDELS(2 4) PSELS('a' 'b') PV2ELS(POINT(2 4)) PV3ELS(POINT3D(2 4 7))) "
        "PFEATVEC(PLELS(1 2) PDELS(2 4) PSELS('a' 'b') PV2ELS(POINT(2 4)) PV3ELS(POINT3D(2 4 6))))");
    // Entries 1 and 2 of the locations differ in kind or in one value, and vectors 1 to 5 in one
    // list each, so the search must go on to 3 and 6. A second pass over the repeated instance
    // would double (2 4 6) again.
    document.getAnnotationAt(0).scale(2);
    EXPECT_EQ(shapeOf(document.getAnnotationInstanceAt(0)), "PANNOI(PLOCATIONREF(3) PFEATUREVECTORREF(6))");
}

TEST(paramCopyOnWrite, takesNoInstanceThatIsMissingOrHasOtherAnnotations) {
    auto document = growParamDocument(
        "PMODELIS(PMODELI(PFEATIREFS(0))) PFEATS(PFEAT(PFEATIREFS(9 0 1))) PFEATVECS(PFEATVEC) "
        "PFEATIS(PFEATI(PLOCATIONREF(1)) PFEATI(PANNOIREFS(0))) PLOCS(PLOC(PLOCVALS(2)) PLOC(PLOCVALS(1)))");
    // The arguments are the positions of a location and of a vector. Entry 9 leads nowhere and is
    // passed over, and instance 1 matches because its missing references read as 0.
    EXPECT_EQ(document.getFeatureAt(0).findInstance(0, 0), 1);
    EXPECT_EQ(document.getFeatureAt(0).findInstance(0, 1), -1);
    // The location doubles to 2, which is location 0, and the vector stays 0. Instance 1 has both
    // but also lists an annotation instance, so taking it would change more than the place. A
    // third instance is made and entered with the feature.
    document.getModelInstanceAt(0).scale(2);
    EXPECT_EQ(shapeOf(document.getModelInstanceAt(0).getFeatureInstanceReferences()), "PFEATIREFS(2)");
    EXPECT_EQ(shapeOf(document.getFeatureAt(0).getInstanceReferences()), "PFEATIREFS(9 0 1 2)");
}

TEST(paramCopyOnWrite, followsADamagedReferenceOnlyAsItReadBefore) {
    auto document = growParamDocument("PANNOS(PANNO(PANNOIREFS(0 1))) PLOCS(PLOC(TYPE(2) PLOCVALS(1))) "
                                      "PANNOIS(PANNOI(PLOCATIONREF('text')) PANNOI(PLOCATIONREF(1)))");
    // The text reads as position 0, whose doubled copy becomes location 1. That is where the
    // second instance has pointed in vain until now. It must not be followed there during the same
    // change, or the location would be doubled again into a third entry.
    document.getAnnotationAt(0).scale(2);
    EXPECT_EQ(document.getAnnotationInstanceAt(0).getLocation().getX(), 2);
    EXPECT_EQ(document.getAnnotationInstanceAt(1).getLocationRef(), 1);
    EXPECT_EQ(document.getLocationCount(), 2);
}

TEST(paramCopyOnWrite, replacesAListEntryOfAnotherKind) {
    auto document = growParamDocument("PMODELIS(PMODELI(PANNOIREFS('text'))) PANNOS(PANNO(PANNOIREFS(0))) "
                                      "PANNOIS(PANNOI) PLOCS(PLOC(TYPE(2) PLOCVALS(1)))");
    // The text entry reads as position 0. The new position must replace it even though it is no
    // number, or the instance would go on reading 1.
    document.getModelInstanceAt(0).scale(2);
    EXPECT_EQ(document.getModelInstanceAt(0).getAnnotationInstanceAt(0).getLocation().getX(), 2);
}

// Many entries lie just within and just beyond the tolerance of each other, some beside numbers that swallow it.
TEST(paramPoolIndex, findsWhatAPassOverThePoolFinds) {
    std::mt19937 random(18);
    const double bases[] = {0, -7.3, 1e9, 1.7e308};
    auto document = growParamDocument("PFEATVECS");
    m3dParamPoolIndexC index;
    int found = 0;
    for (int32_t position = 0; position < 300; ++position) {
        auto vector = m3dParamFeatureVectorC::createNew();
        // The offsets run from 0 to 11 * 0.33e-8 = 3.63e-8. Around 1e9 neighbouring doubles lie
        // about 1.2e-7 apart, so there the offset vanishes and different draws give the same
        // number; near 0 and -7.3 it remains.
        for (int i = 0; i < 2; ++i) vector.addDoubleElement(bases[random() % 4] + double(random() % 12) * 0.33e-8);
        // Searched before the vector is added, so that it can't find itself. The linear search
        // gives the first match, and the index must name the same position, not just some equal
        // entry.
        const int32_t wanted = document.findFeatureVector("", vector.getElements());
        ASSERT_EQ(index.find(m3dParamSignatureS(vector)), wanted);
        found += wanted >= 0;
        // The pool starts empty and gains one vector per round, so this is the position the
        // document is about to give it.
        index.add(m3dParamSignatureS(vector), position);
        document.addFeatureVector(vector);
    }
    // Guards against a run in which both sides agree merely because nothing was ever found.
    EXPECT_GT(found, 100);
}

} // namespace
