/*
 * Grows small libraries of class definitions from text, instantiates classes from them and
 * searches the instances. A definition names its bases and properties; createInstance looks the
 * bases up in the library and nests an instance of each inside the result. The helpers write the
 * text of definitions and expected instances alike, so that most checks compare two strings. The
 * fixture's tests share one such instance, built anew for each test, and search it by property or
 * by class.
 */
#include "model/core/classes/classInstance.h"
#include "tests/model/core/shapes.h"

namespace {

// "TAG(NAME('name') rest)"
std::string record(const std::string& tag, const std::string& name, const std::string& rest = "") {
    return tag + "(NAME('" + name + "')" + (rest.empty() ? "" : " ") + rest + ")";
}

std::string derived(const std::string& name, std::initializer_list<const char*> bases, const std::string& rest = "") {
    std::string entries;
    for (const char* base : bases) entries.append(entries.empty() ? "" : " ") += record("RCBE", base);
    return record("RCCDEF", name, "RCBL(" + entries + ")" + (rest.empty() ? "" : " ") + rest);
}

mRCClassLibraryC libraryOf(std::initializer_list<std::string> definitions) {
    // The underscore stands in as a first child, so that each definition can follow a space; it
    // isn't counted as a definition.
    std::string shape = "LIBRARY(_";
    for (const std::string& definition : definitions) shape += ' ' + definition;
    return grow<mRCClassLibraryC>(shape + ')');
}

std::string instantiated(const mRCClassLibraryC& library, const char* name) {
    mRCClassInstanceC instance;
    EXPECT_TRUE(mRCClassInstanceC::createInstance(library, name, instance));
    EXPECT_TRUE(instance.isOwner() && instance.isInstance());
    return shapeOf(instance);
}

// Both OTHER and the underscore are passed over: index 0 of the library is the first RCCDEF named
// A, and index 2 is the one without a name.
TEST(classDefinition, theFirstOfExactlyThatNameIsFound) {
    const auto library = libraryOf({record("OTHER", "A"), record("RCCDEF", "A"), record("RCCDEF", "A"), "RCCDEF"});
    const auto find = [&](const char* name) { return mRCClassDefinitionC::findDefinition(library, name); };
    EXPECT_EQ(find("A").getNode(), library.getAt(0).getNode());
    EXPECT_EQ(find("").getNode(), library.getAt(2).getNode());
    EXPECT_FALSE(find("a").isDefinition());

    EXPECT_EQ(find("A").getProperties().count(), 0);
    EXPECT_EQ(find("A").getBaseClasses().getCount(), 0);
    // Asking for properties and bases has added both empty lists to the definition in the library.
    EXPECT_EQ(shapeOf(find("A")), "RCCDEF(NAME('A') RCDPL RCBL)");
}

// The bases are followed through the library, so a name without a definition leads nowhere. X and
// Y derive from each other: X thus derives from itself, and the search for B from X must still
// end. The RCIM(1) entry for C counts here, although instantiation leaves such a base out.
TEST(classDefinition, derivesFromWhatItsBasesInTheLibraryLeadTo) {
    const auto library =
        libraryOf({derived("A", {"MISSING", "B"}), record("RCCDEF", "B", "RCBL(RCBE(NAME('C') RCIM(1)))"),
                   record("RCCDEF", "C"), derived("X", {"Y"}), derived("Y", {"X", "C"})});
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"A", "B", true},  {"A", "C", true}, {"A", "A", false}, {"A", "MISSING", false},
        {"C", "A", false}, {"X", "X", true}, {"X", "C", true},  {"X", "B", false},
    };
    for (const auto& [name, base, isDerived] : cases) {
        const auto definition = mRCClassDefinitionC::findDefinition(library, name);
        EXPECT_EQ(mRCClassDefinitionC::isDerivedFrom(library, base, definition), isDerived) << name << ' ' << base;
    }
}

TEST(instantiation, givesEachKindOfPropertyItsDefault) {
    const std::pair<std::string, std::string> cases[] = {
        {record("RCDPD", "p", "DEFVALUE(2.5)"), record("RCIPD", "p", "VALUE(2.5)")},
        {record("RCDPS", "p", "DEFVALUE('x')"), record("RCIPS", "p", "VALUE('x')")},
        {"RCDPD OTHER 5 RCDPS", record("RCIPD", "", "VALUE(0)") + ' ' + record("RCIPS", "", "VALUE('')")},
        {record("RCDPCLASS", "p", "CLNM('M')"),
         record("RCIPCLASS", "p", "RCCINS(NAME('M') RCIPL RCCIBC(RCCINS(NAME('B') RCIPL)))")},
        {record("RCDPCLASS", "p", "CLNM('MISSING')"), record("RCIPCLASS", "p")},
        {record("RCDPA", "p", "TYPE('RCDPCLASS') SUBTYPE('M')"),
         record("RCIPA", "p", "TYPE('RCIPCLASS') SUBTYPE('M') RCIPAP")},
        {record("RCDPA", "p", "TYPE('RCDPA') SUBTYPE('M') RCDPAP(RCDPA(TYPE('rcdpd') RCDPAP(RCDPD(DEFVALUE(1)))))"),
         record("RCIPA", "p", "TYPE('RCIPA') RCIPAP(RCIPA(NAME('') TYPE('') RCIPAP(RCIPD(NAME('') VALUE(1)))))")},
    };
    for (const auto& [definitions, properties] : cases) {
        const auto library = libraryOf(
            {record("RCCDEF", "A", "RCDPL(" + definitions + ")"), derived("M", {"B"}), record("RCCDEF", "B")});
        EXPECT_EQ(instantiated(library, "A"), record("RCCINS", "A", "RCIPL(" + properties + ")"));
    }
}

// A base listed twice, as C is in D, is instantiated twice. For a class that isn't found,
// createInstance returns false and leaves the passed instance as it was.
TEST(instantiation, takesTheBasesThatAreThereAndNotSwitchedOff) {
    const auto library = libraryOf({record("RCCDEF", "A", "RCBL(RCBE(NAME('C') RCIM(1)) RCBE(NAME('B') RCIM(0)))"),
                                    derived("B", {"MISSING"}), record("RCCDEF", "C"), derived("D", {"C", "C"})});
    EXPECT_EQ(instantiated(library, "A"), "RCCINS(NAME('A') RCIPL RCCIBC(RCCINS(NAME('B') RCIPL)))");
    EXPECT_EQ(instantiated(library, "D"),
              "RCCINS(NAME('D') RCIPL RCCIBC(RCCINS(NAME('C') RCIPL) RCCINS(NAME('C') RCIPL)))");

    auto kept = grow<mRCClassInstanceC>("KEPT");
    EXPECT_FALSE(mRCClassInstanceC::createInstance(library, "MISSING", kept));
    EXPECT_EQ(shapeOf(kept), "KEPT");
}

// While A is being built, its base A is skipped, and so is the base A of B. Member p of B would
// need another B inside B, so it stays without an instance. Without this the nesting would have no
// end.
TEST(instantiation, leavesOutAClassThatWouldContainItself) {
    const auto library =
        libraryOf({derived("A", {"A", "B"}), derived("B", {"A"}, "RCDPL(RCDPCLASS(NAME('p') CLNM('B')))")});
    EXPECT_EQ(instantiated(library, "A"),
              "RCCINS(NAME('A') RCIPL RCCIBC(RCCINS(NAME('B') RCIPL(RCIPCLASS(NAME('p'))))))");
}

// A derives from B and D, and B from C. Every property's value is the name of its class.
class classInstance : public testing::Test {
protected:
    classInstance() {
        const auto own = [](const std::string& name, std::initializer_list<const char*> properties) {
            std::string shape = "RCDPL(_";
            // The value tells which class a found property came from, which matters as a and c are
            // each defined in two classes.
            for (const char* each : properties) shape += ' ' + record("RCDPS", each, "DEFVALUE('" + name + "')");
            return shape + ')';
        };
        const auto library =
            libraryOf({derived("A", {"B", "D"}, own("A", {"a"})), derived("B", {"C"}, own("B", {"b", "a"})),
                       record("RCCDEF", "C", own("C", {"c"})), record("RCCDEF", "D", own("D", {"c", "d"}))});
        mRCClassInstanceC::createInstance(library, "A", instance);
    }

    static std::string classOf(const mRCClassInstancePropertyC& property) {
        return viewAs<mRCClassInstanceStringPropertyC>(property).getValue().toStdString();
    }

    mRCClassInstanceC instance;
};

// The walk goes A, B, C, D and keeps the first property of each name. Stopping at B also cuts off
// C below it but not D beside it, so c then comes from D. A second pass into the same array adds
// nothing.
TEST_F(classInstance, collectsEachNameOnceDownToTheStopClass) {
    const std::tuple<const char*, bool, const char*> cases[] = {
        {"", true, "aA bB cC dD "}, {"B", true, "aA bB cD dD "}, {"B", false, "aA cD dD "}, {"A", false, ""}};
    for (const auto& [stopClass, includeStop, expected] : cases) {
        metaBlockArrayT<mRCClassInstancePropertyC> properties;
        for (int twice = 0; twice < 2; ++twice) instance.collectProperties(properties, stopClass, includeStop);
        std::string collected;
        for (const auto& property : properties) collected += property.getName().toStdString() + classOf(property) + ' ';
        EXPECT_EQ(collected, expected);
    }
}

TEST_F(classInstance, findsAPropertyDepthFirst) {
    EXPECT_EQ(classOf(instance.findProperty("a")), "A");
    EXPECT_EQ(classOf(instance.findProperty("c")), "C");
    EXPECT_FALSE(instance.findProperty("C").isValid());
    EXPECT_EQ(classOf(instance.findProperty("C", false)), "C");
    // The third argument includes the stop class, the fourth makes case count. Ignoring case, b
    // stops the walk at B before C, so D's c is found; with exact case no class is called b and C
    // is reached.
    EXPECT_EQ(classOf(instance.findProperty("c", "b", true, false)), "D");
    EXPECT_EQ(classOf(instance.findProperty("c", "b", true, true)), "C");
    EXPECT_FALSE(instance.findProperty("b", "B", false, true).isValid());

    // With its name emptied, the part of B still yields its own b, but the search no longer goes
    // on to C below it.
    instance.findBaseClassInstance("B").setName("");
    EXPECT_EQ(classOf(instance.findProperty("b")) + classOf(instance.findProperty("c")), "BD");
}

TEST_F(classInstance, findsThePartOfAClassAsAWindowIntoItself) {
    EXPECT_EQ(instance.findBaseClassInstance("A").getNode(), instance.getNode());
    EXPECT_FALSE(instance.findBaseClassInstance("A").isOwner());
    EXPECT_FALSE(instance.findBaseClassInstance("X").isInstance());
    // The renaming reaches the instance itself. Two parts are now called C, and the one below B is
    // found first, which has no d.
    instance.findBaseClassInstance("D").setName("C");
    EXPECT_FALSE(instance.findBaseClassInstance("C").findProperty("d").isValid());
}

TEST_F(classInstance, takesCopiesOfBasesAndMembersAndGainsItsListsOnALookUp) {
    mRCClassInstanceC other = mRCClassInstanceC::create();
    other.setName("O");
    EXPECT_FALSE(other.hasBaseClasses());
    EXPECT_FALSE(other.findProperty("d").isValid());
    // The look-up that found nothing has left both lists behind, empty.
    EXPECT_EQ(shapeOf(other), "RCCINS(NAME('O') RCIPL RCCIBC)");

    other.setBaseClasses(instance.getBaseClasses());
    auto member = other.getProperties().add<mRCClassInstanceClassPropertyC>();
    member.setInstance(instance);
    // Emptying the source shows that the bases and the member are copies. The bases came without A
    // itself, so a is found in B there, but in A through the member.
    instance = {};
    EXPECT_EQ(classOf(other.findProperty("a")), "B");
    EXPECT_EQ(classOf(member.getInstance().findProperty("a")), "A");
}

TEST(propertyList, addsOnlyANameThatItLacksAndOnlyWithAKey) {
    auto list = grow<mRCClassInstancePropertiesC>("RCIPL(RCIPD(NAME('a')))");
    // An existing name wins over the requested key: the entry stays an RCIPD.
    EXPECT_EQ(list.findOrAdd("a", "RCIPS").getNode(), list.getFirst());
    EXPECT_FALSE(list.findOrAdd("b", "").isValid());
    EXPECT_EQ(list.findOrAdd("c", "RCIPS").getName(), "c");
    EXPECT_EQ(shapeOf(list), "RCIPL(RCIPD(NAME('a')) RCIPS(NAME('c')))");
}

} // namespace
