// The document, its containers, and the ways from one entity to another.

#include "tests/model/param/catalogue.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Takes what the named functions gave for a container that held FIRST and was given SECOND.
void expectContainer(const metaObjectC& container, int32_t count, metaTreePtrT second, metaTreePtrT third,
                     const std::string& tag) {
    EXPECT_EQ(shapeOf(container), tag + "(FIRST SECOND)");
    EXPECT_EQ(count, 2) << tag;
    // The third position lies past the end. Its missing node prints as "none", which makes both
    // checks one comparison.
    EXPECT_EQ(shapeOf(second) + shapeOf(third), "SECONDnone") << tag;
}

// Builds the method names from One and Many, so the plural is passed separately, as in
// Classification and Classifications. It assigns to a variable named document in the calling test
// and expands to several statements, so it can't be the body of an if without braces. FIRST and
// SECOND show that the containers take elements of whatever tag.
#define EXPECT_CONTAINER(One, Many, tag)                                                                               \
    document = growParamDocument(tag "(FIRST)");                                                                       \
    document.add##One(grow<m3dParam##One##C>("SECOND"));                                                               \
    expectContainer(document.get##Many##Container(), document.get##One##Count(), document.get##One##At(1).getNode(),   \
                    document.get##One##At(2).getNode(), tag)

TEST(paramDocument, containersCountReadAndAppend) {
    m3dParamDocumentC document;
    EXPECT_CONTAINER(Model, Models, "PMODELS");
    EXPECT_CONTAINER(ModelInstance, ModelInstances, "PMODELIS");
    EXPECT_CONTAINER(Attribute, Attributes, "PATTRS");
    EXPECT_CONTAINER(AttributeInstance, AttributeInstances, "PATTRIS");
    EXPECT_CONTAINER(Feature, Features, "PFEATS");
    EXPECT_CONTAINER(FeatureInstance, FeatureInstances, "PFEATIS");
    EXPECT_CONTAINER(Location, Locations, "PLOCS");
    EXPECT_CONTAINER(FeatureVector, FeatureVectors, "PFEATVECS");
    EXPECT_CONTAINER(FeatureVectorDesc, FeatureVectorDescs, "PFEATVECDESCS");
    EXPECT_CONTAINER(Classification, Classifications, "PCLASSES");
    EXPECT_CONTAINER(ClassificationEntry, ClassificationEntries, "PCLASSENTRIES");
    EXPECT_CONTAINER(ClassificationEntryInstance, ClassificationEntryInstances, "PCLASSENTRYIS");
    EXPECT_CONTAINER(ClassificationValue, ClassificationValues, "PCLASSVALUES");
    EXPECT_CONTAINER(ClassificationValueInstance, ClassificationValueInstances, "PCLASSVALUEIS");
    EXPECT_CONTAINER(Annotation, Annotations, "PANNOS");
    EXPECT_CONTAINER(AnnotationInstance, AnnotationInstances, "PANNOIS");
    EXPECT_CONTAINER(RuntimeClass, RuntimeClasses, "PRCCS");
    EXPECT_CONTAINER(RuntimeClassProperty, RuntimeClassProperties, "PRCCPS");
    EXPECT_CONTAINER(Attachment, Attachments, "PATTACHS");
    EXPECT_CONTAINER(AttachmentInstance, AttachmentInstances, "PATTACHIS");
}

// The same for a list that held 2 and was given 1.
void expectList(const metaObjectC& list, int32_t count, metaTreePtrT second, metaTreePtrT third,
                const std::string& tag) {
    // The new reference goes to the end, and the list is not sorted by position.
    EXPECT_EQ(shapeOf(list), tag + "(2 1)");
    EXPECT_EQ(count, 2) << tag;
    EXPECT_EQ(shapeOf(second) + shapeOf(third), "Bnone") << tag;
}

// The holder lies one level below a node of no known tag, so its getters must climb to the
// document to find the container. Of A, B and C, position 1 is B, which the second entry has to
// give. The braces let each use declare its own document and holder. The getter is passed whole
// because some names end in At and others don't.
#define EXPECT_LIST(Holder, Item, at, tag, container)                                                                  \
    {                                                                                                                  \
        const auto document = growParamDocument("ANY(HOLDER(" tag "(2))) " container "(A B C)");                       \
        m3dParam##Holder##C holder(nodeOf(document, "HOLDER"));                                                        \
        holder.add##Item##Reference(1);                                                                                \
        expectList(holder.get##Item##References(), holder.get##Item##Count(), holder.at(1).getNode(),                  \
                   holder.at(2).getNode(), tag);                                                                       \
    }

TEST(paramDocument, referenceListsCountReadAndAppend) {
    EXPECT_LIST(Model, ModelInstance, getModelInstanceAt, "PMODELIREFS", "PMODELIS");
    EXPECT_LIST(Model, Attribute, getAttributeAt, "PATTRREFS", "PATTRS");
    EXPECT_LIST(Model, Feature, getFeatureAt, "PFEATREFS", "PFEATS");
    EXPECT_LIST(Model, ClassificationEntry, getClassificationEntryAt, "PCLASSENTRYREFS", "PCLASSENTRIES");
    EXPECT_LIST(Model, Annotation, getAnnotationAt, "PANNOREFS", "PANNOS");
    EXPECT_LIST(Model, Attachment, getAttachmentAt, "PATTACHREFS", "PATTACHS");
    EXPECT_LIST(ModelInstance, AttributeInstance, getAttributeInstanceAt, "PATTRIREFS", "PATTRIS");
    EXPECT_LIST(ModelInstance, FeatureInstance, getFeatureInstanceAt, "PFEATIREFS", "PFEATIS");
    EXPECT_LIST(ModelInstance, ClassificationEntryInstance, getClassificationEntryInstanceAt, "PCLASSENTRYIREFS",
                "PCLASSENTRYIS");
    EXPECT_LIST(ModelInstance, AnnotationInstance, getAnnotationInstanceAt, "PANNOIREFS", "PANNOIS");
    EXPECT_LIST(ModelInstance, AttachmentInstance, getAttachmentInstanceAt, "PATTACHIREFS", "PATTACHIS");
    EXPECT_LIST(Feature, Instance, getInstance, "PFEATIREFS", "PFEATIS");
    EXPECT_LIST(Feature, Annotation, getAnnotation, "PANNOREFS", "PANNOS");
    EXPECT_LIST(FeatureInstance, AnnotationInstance, getAnnotationInstance, "PANNOIREFS", "PANNOIS");
    EXPECT_LIST(Annotation, Instance, getInstance, "PANNOIREFS", "PANNOIS");
    EXPECT_LIST(Attribute, Instance, getInstance, "PATTRIREFS", "PATTRIS");
    EXPECT_LIST(Attachment, Instance, getInstance, "PATTACHIREFS", "PATTACHIS");
    EXPECT_LIST(RuntimeClass, Property, getPropertyAt, "PRCCPREFS", "PRCCPS");
    EXPECT_LIST(Classification, Entry, getEntryAt, "PCLASSENTRYREFS", "PCLASSENTRIES");
    EXPECT_LIST(ClassificationEntry, Value, getValueAt, "PCLASSVALUEREFS", "PCLASSVALUES");
    EXPECT_LIST(ClassificationEntry, Instance, getInstanceAt, "PCLASSENTRYIREFS", "PCLASSENTRYIS");
    EXPECT_LIST(ClassificationEntryInstance, ValueInstance, getValueInstanceAt, "PCLASSVALUEIREFS", "PCLASSVALUEIS");
    EXPECT_LIST(ClassificationValue, Instance, getInstanceAt, "PCLASSVALUEIREFS", "PCLASSVALUEIS");
}

TEST(paramDocument, takesAnElementOverUnlessItHasAPlace) {
    auto document = growParamDocument("PMODELS(A B)");
    auto model = grow<m3dParamPartC>("PPART");
    // An unbound document can't take the model, which must therefore stay with its owner, or
    // nobody would free it.
    EXPECT_FALSE(m3dParamDocumentC().addModel(model));
    EXPECT_TRUE(model.isOwner());
    EXPECT_THAT(model.getDocument(), isUnbound());

    // The tree owns the node from now on, but the object still refers to it and can be used to
    // reach the document.
    EXPECT_TRUE(document.addModel(model));
    EXPECT_FALSE(model.isOwner());
    EXPECT_EQ(model.getDocument().getNode(), document.getNode());
    // Refused are an element that already has a place, an unbound one, and the document itself,
    // which would end up inside its own tree.
    EXPECT_FALSE(document.addModel(document.getModelAt(0)));
    EXPECT_FALSE(document.addModel(m3dParamModelC()));
    EXPECT_FALSE(document.addModel(viewAs<m3dParamModelC>(document)));
    EXPECT_EQ(shapeOf(document), "PDOC(PMODELS(A B PPART))");
}

TEST(paramDocument, answersAsA3dDocument) {
    auto catalogue = growCatalogue();
    auto document = viewAs<m3dDocumentC>(catalogue);
    // Through the base class the document stands for itself as its only document node. It reports
    // no parts and no attributes, and hands out its own preferences.
    EXPECT_THAT(document.getDocumentNodes(), ElementsAre(catalogue.getNode()));
    EXPECT_THAT(document.getPartNodes(), IsEmpty());
    EXPECT_THAT(document.getAttributes(), isUnbound());
    EXPECT_THAT(document.getPreferences(), isSameAs(catalogue.getParamPreferences()));
    EXPECT_EQ(catalogue.getSelectedInstance().getName(), "M8");

    // No model is called 'gone'. The selected instance is then unbound rather than the first one
    // at hand, and a transform with nothing to move still returns 1.
    auto rootless = growParamDocument("PDOCPREFS(ROOTMODEL('gone')) PMODELS(PPART(PMODELIREFS(0))) PMODELIS(PPARTI)");
    EXPECT_THAT(rootless.getSelectedInstance(), isUnbound());
    EXPECT_EQ(rootless.transform(shiftBy({1, 0, 0})), 1);
}

TEST(paramDocument, changesItsUnitOnlyToAUnit) {
    // x is 10 times the stored unit over the wanted one, so 25.4 to 1 gives 254. A stored unit
    // that is zero, negative or NAN counts as 1, hence 10 / 1000 = 0.01. A wanted one of that
    // sort, or an infinite one, changes nothing. Neither does 1e-300 after 1e300, as their
    // quotient overflows.
    const struct {
        double stored, wanted, x, unit;
    } cases[] = {{25.4, 1, 254, 1},    {0, 1000, 0.01, 1000}, {-3, 2, 5, 2},
                 {NAN, 2, 5, 2},       {2, 0, 10, 2},         {2, -1, 10, 2},
                 {2, INFINITY, 10, 2}, {2, NAN, 10, 2},       {1e300, 1e-300, 10, 1e300}};
    for (const auto& each : cases) {
        auto document = growParamDocument("PLOCS(PLOC(PLOCVALS(10)))");
        // The preferences only store the number; it is the document's own method that rescales as
        // well.
        document.getPreferences().setUnitBase(each.stored);
        viewAs<m3dDocumentC>(document).setUnitBase(each.wanted, false);
        EXPECT_DOUBLE_EQ(document.getLocationAt(0).getX(), each.x) << each.stored << " to " << each.wanted;
        EXPECT_EQ(document.getPreferences().getUnitBase(), each.unit);
    }
}

TEST(paramDocument, findsTheFirstEqualLocationOrVector) {
    auto document = growParamDocument("PLOCS(PLOC(TYPE(2) PLOCVALS(0 2 3)) PLOC(PLOCVALS(1 2 3)) "
                                      "PLOC(TYPE(2) PLOCVALS(1 2 3)) PLOC(TYPE(2) PLOCVALS(1 2 3)))");
    // NAN compares unequal to every number and to itself, so this location must neither match 1
    // nor be found by a search for NAN.
    document.getLocationAt(0).getValues().setAt(0, NAN);
    // Location 1 has the right values but no TYPE, which reads as 0. Of the two equal ones behind
    // it, the first is wanted. A deviation of 1e-9 is tolerated, one of 2e-8 is not.
    EXPECT_EQ(document.findLocation(2, shiftBy({1 + 1e-9, 2, 3})), 2);
    EXPECT_EQ(document.findLocation(2, shiftBy({1 + 2e-8, 2, 3})), -1);
    // A shorter list is compared only as far as it goes, and a surplus value matches if it is 0.
    EXPECT_EQ(document.findLocationByValues(2, {1, 2}), 2);
    EXPECT_EQ(document.findLocationByValues(2, {1, 2, 3, 0}), 2);
    EXPECT_EQ(document.findLocationByValues(2, {NAN}), -1);

    document = growCatalogue();
    // Empty lists ask for nothing, so the type alone decides.
    EXPECT_EQ(document.findFeatureVector("note", {}), 1);
    // The integers carry a surplus 0, the other lists are just beginnings of the stored ones, and
    // 6 is off by 1e-9. The change of a shared vector compares more strictly than this.
    EXPECT_EQ(document.findFeatureVector("hole", {{4, 0}, {6 + 1e-9}, {"fine"}, {{1, 0}}, {{0, 0, 1}}}), 0);
    // Each differs from the stored vector in a single list, so a search that skipped one of the
    // five would find it. Strings are compared with regard to case.
    const m3dParamElementsS others[] = {{{5}, {}, {}, {}, {}},
                                        {{}, {NAN}, {}, {}, {}},
                                        {{}, {}, {"Fine"}, {}, {}},
                                        {{}, {}, {}, {{1, 1}}, {}},
                                        {{}, {}, {}, {}, {{0, 0, 2}}}};
    for (const m3dParamElementsS& other : others) EXPECT_EQ(document.findFeatureVector("hole", other), -1);
}

class paramCatalogue : public testing::Test {
protected:
    // Must be declared first: members are initialized in this order, and the others are read from
    // the document.
    m3dParamDocumentC document = growCatalogue();
    m3dParamModelC bolt = document.getRootModel();
    m3dParamModelInstanceC m6 = document.getModelInstanceAt(0), m8 = document.getModelInstanceAt(1);
};

// Writes the place of each element within its container, one after the other, so instances 2, 4
// and 5 give "245". This is unambiguous only while positions have one digit. Order and repetitions
// stay visible.
template<class Element>
std::string positionsOf(const metaBlockArrayT<Element>& elements) {
    std::string positions;
    for (const Element& each : elements)
        positions += std::to_string(each.template container<Element>().indexOf(each.getNode()));
    return positions;
}

TEST_F(paramCatalogue, findsByNameAndByDefinition) {
    EXPECT_THAT(document.findModelInstance(bolt, "M8"), isSameAs(m8));
    // Names are compared with regard to case, and an instance is found only under its own model:
    // "set" exists, but belongs to "kit".
    EXPECT_THAT(document.findModelInstance(bolt, "m8"), isUnbound());
    EXPECT_THAT(document.findModelInstance(bolt, "set"), isUnbound());
    EXPECT_THAT(document.findFeature(bolt, "bore").getModel(), isSameAs(bolt));
    EXPECT_EQ(document.findFeatureInstance(m6, "bore").getFeatureType(), "cut");
    EXPECT_THAT(m6.findFeatureInstance(bolt.findFeature("rib")), isSameAs(document.getFeatureInstanceAt(2)));
    // Both instances list a value for this attribute, and the definition picks the one that "M8"
    // lists, not the first in the container.
    EXPECT_EQ(m8.findAttributeInstance(document.findAttribute(bolt, "MIDENT")).getValue(), "B8");
    EXPECT_EQ(m6.findAnnotationInstance(bolt.getAnnotationAt(0)).getType(), 7);
    EXPECT_EQ(m6.findAttachmentInstance(document.getAttachmentAt(0)).getIdent(), "photo");
    EXPECT_THAT(m6.findAttachmentInstanceByIdent("sheet").getAttachment().getModel(), isSameAs(bolt));
    EXPECT_THAT(bolt.findAttribute("MIDENT").findInstanceByValue("B8"), isSameAs(document.getAttributeInstanceAt(2)));
    // The ident comes from the value of the first instance of the attribute 'MIDENT', "B6" before
    // "B8". Without such an attribute it is empty.
    EXPECT_EQ(bolt.getModelIdent(), "B6");
    EXPECT_EQ(document.getModelAt(0).getModelIdent(), "");
    // "set" has no PMODELREF, so it belongs to model 0.
    EXPECT_EQ(document.getModelInstanceAt(3).getModel().getName(), "kit");

    // The id '23' occurs in both classifications, so the name has to decide: under 'norm' it leads
    // to instance 'b', under 'shop' to 'a'. The id '24' exists only under 'shop'.
    EXPECT_EQ(m6.findClassificationEntryInstance("norm", "23").getInstanceId(), "b");
    EXPECT_THAT(m6.findClassificationEntryInstance("norm", "24"), isUnbound());
    EXPECT_EQ(m6.findClassificationEntryInstance("shop", "23").findValueInstance("L").getUnit(), "mm");
    m3dParamClassificationC shop = document.findClassificationByName("shop");
    // Goes down from the classification to the value and back up to the entry that lists it.
    EXPECT_THAT(shop.findEntry("23").findValue("N").getEntry(), isSameAs(document.findClassificationEntry(shop, "23")));
}

TEST(paramDocument, anUnboundArgumentMatchesNothing) {
    auto document = growParamDocument(
        "PMODELIS(PMODELI(PATTRIREFS(0) PFEATIREFS(0) PANNOIREFS(0) PATTACHIREFS(0) PCLASSENTRYIREFS(0))) PATTRIS(I) "
        "PFEATIS(I) PANNOIS(I) PATTACHIS(I) PCLASSENTRYIS(I(PCLASSENTRYREF(9))) PMODELS(PMODEL(PCLASSENTRYREFS(0))) "
        "PCLASSENTRIES(E(CLASSID('23')))");
    // The instances lack a reference and so ask for definition 0, but the containers of the
    // definitions don't exist. Their definition is thus as unbound as the argument, and two
    // unbound objects must not pass for the same one.
    m3dParamModelInstanceC instance = document.getModelInstanceAt(0);
    EXPECT_THAT(instance.findAttributeInstance({}), isUnbound());
    EXPECT_THAT(instance.findFeatureInstance({}), isUnbound());
    EXPECT_THAT(instance.findAnnotationInstance({}), isUnbound());
    EXPECT_THAT(instance.findAttachmentInstance({}), isUnbound());
    // Here the entry reference 9 leads nowhere, so there is neither a name nor an id to compare.
    EXPECT_THAT(instance.findClassificationEntryInstance("unknown", "24"), isUnbound());
    // The id does match, but the entry has no classification, and the unbound argument must not be
    // taken for it.
    EXPECT_THAT(instance.getModel().findClassificationEntry({}, "23"), isUnbound());
}

TEST_F(paramCatalogue, looksUpWhoRefersToAnEntity) {
    // Instance 0 has no PLOCATIONREF; it counts because a missing reference reads as 0.
    EXPECT_EQ(positionsOf(document.getLocationAt(0).getFeatureInstances()), "0");
    EXPECT_EQ(positionsOf(document.getFeatureVectorAt(2).getFeatureInstances()), "245");
    // The model lists the annotation twice and is therefore returned twice.
    EXPECT_EQ(positionsOf(document.getAnnotationAt(0).getModels()), "11");
    EXPECT_EQ(positionsOf(document.getAnnotationAt(0).getFeatures()), "0");
    EXPECT_EQ(positionsOf(document.getAnnotationInstanceAt(1).getModelInstances()), "012");
    EXPECT_EQ(positionsOf(document.getAnnotationInstanceAt(0).getFeatureInstances()), "02");
    EXPECT_EQ(positionsOf(document.getAttachmentInstanceAt(1).getModelInstances()), "01");
    EXPECT_EQ(positionsOf(document.getClassificationEntryAt(1).getReferencingModels()), "1");
    EXPECT_EQ(positionsOf(document.getClassificationEntryInstanceAt(2).getReferencingModelInstances()), "01");
    EXPECT_EQ(positionsOf(document.getClassificationValueInstanceAt(1).getReferencingEntryInstances()), "0");

    // By name: the first two list another "bore" before this one.
    EXPECT_EQ(positionsOf(document.getFeatureInstanceAt(1).getModelInstances()), "2");
    EXPECT_EQ(positionsOf(document.getAttributeInstanceAt(2).getModelInstances()), "1");

    // The new location hangs directly in the document and not in its container, so it has no
    // position there. The failed lookup must not be matched with the reference -1.
    document.getFeatureInstanceAt(0).setLocationRef(-1);
    EXPECT_EQ(positionsOf(m3dParamLocationC(document.createChild("PLOC")).getFeatureInstances()), "");
}

TEST_F(paramCatalogue, attributesConvertAndTranslateTheirValue) {
    m3dParamAttributeInstanceC mass = document.findAttributeInstance(m6, "mass");
    EXPECT_EQ(mass.getValueAsDouble(), 12);
    EXPECT_EQ(mass.getValueAsInteger(), 12);
    EXPECT_TRUE(mass.getValueAsBool());
    EXPECT_FALSE(m3dParamAttributeInstanceC().getValueAsBool());

    std::string groups;
    for (int32_t type = -1; type <= 10; ++type) {
        // The type belongs to the attribute, so the instance has to report a new group without
        // being touched itself. Types 0 to 3 and 5 to 8 give the groups 0 to 3 in turn; -1, 4, 9
        // and 10 give none.
        mass.getAttribute().setInt<"TYPE">(type);
        groups += mass.isTypeGroup0()   ? '0'
                  : mass.isTypeGroup1() ? '1'
                  : mass.isTypeGroup2() ? '2'
                  : mass.isTypeGroup3() ? '3'
                                        : '-';
    }
    EXPECT_EQ(groups, "-0123-0123--");

    mass.addTranslation("en", "twelve");
    // A second translation for the same language is stored as well, but the first one is found.
    mass.addTranslation("en", "dozen");
    EXPECT_EQ(mass.getTranslation("en"), "twelve");
    EXPECT_EQ(mass.getTranslation("fr"), "");
    EXPECT_EQ(mass.getTranslationCount(), 2);
    EXPECT_EQ(shapeOf(mass.getTranslations().getAt(1)), "PAIR(PLANG('en') PTRANS('dozen'))");
}

// Deletes the record, which must be nobody's yet.
std::string shapeOfExport(const metaObjectVirtualDataBaseC& record) {
    // The record is handed over without an owner or a parent, so the caller has to free it. The
    // temporary object below takes it over and deletes it once its shape has been read.
    EXPECT_FALSE(record.isOwner() || record.getParent());
    return shapeOf(metaObjectC(record.getNode(), true));
}

TEST_F(paramCatalogue, anAnnotationGivesItsRuntimeClassRecord) {
    // The annotation instance leads to its annotation, and PRCCREF(1) from there to the class
    // 'thread'. The properties follow the order of PRCCPREFS(2 0 1). Type 'S' gives an RCIPS whose
    // value stays text, so '12.5' keeps its quotes; 'D' or no type gives an RCIPD with a number,
    // which is 0 if there is no value.
    EXPECT_EQ(shapeOfExport(m6.getAnnotationInstanceAt(0).getRuntimeClassInstance()),
              "RCCINS(NAME('thread') RCIPL(RCIPS(NAME('size') EXPR('') VALUE('12.5')) "
              "RCIPD(NAME('depth') EXPR('2*d') VALUE(12.5)) RCIPD(NAME('bare') EXPR('') VALUE(0))))");
    // Even an unbound annotation yields a record, with an empty name and no list of properties.
    EXPECT_EQ(shapeOfExport(m3dParamAnnotationC().getRuntimeClassInstance()), "RCCINS(NAME(''))");
}

TEST_F(paramCatalogue, anInstanceGivesItsClassificationBySystem) {
    // Position 9 leads nowhere and still gives a group, with an empty name and empty ids. The
    // groups appear in the order in which their names first occur. Entry '24' comes after the one
    // of 'norm' in the instance's list, but joins the group 'shop' that is already there. The
    // values follow PCLASSVALUEIREFS(1 0), so 'N' precedes 'L'.
    m6.addClassificationEntryInstanceReference(9);
    EXPECT_EQ(shapeOfExport(m6.getClassifyList()),
              "DOCCLASSIFYLIST(DOCCLASSIFYINFO(NAME('shop') DOCCLASSIFYIDLIST("
              "DOCCLASSIFYIDINFO(CLASSID('23') INSTID('a') DOCCLASSIFYVARLIST("
              "DOCCLASSIFYVARINFO(VARID('N') VARNAME('') VALUE('3') UNIT('')) "
              "DOCCLASSIFYVARINFO(VARID('L') VARNAME('length') VALUE('40') UNIT('mm')))) "
              "DOCCLASSIFYIDINFO(CLASSID('24') INSTID('') DOCCLASSIFYVARLIST))) "
              "DOCCLASSIFYINFO(NAME('norm') DOCCLASSIFYIDLIST("
              "DOCCLASSIFYIDINFO(CLASSID('23') INSTID('b') DOCCLASSIFYVARLIST))) "
              "DOCCLASSIFYINFO(NAME('') DOCCLASSIFYIDLIST("
              "DOCCLASSIFYIDINFO(CLASSID('') INSTID('') DOCCLASSIFYVARLIST))))");
    // An instance without entries gives an empty list and not a missing one.
    EXPECT_EQ(shapeOfExport(document.getModelInstanceAt(3).getClassifyList()), "DOCCLASSIFYLIST");
}

} // namespace
