/*
 * Pins down which texts count as references and how far their values are expanded in turn. Most
 * tests hand a table to check, which rebuilds the store for each case and expands with program
 * values alone. The last one calls parseReferences directly with random texts.
 */
#include "libs/KoraCadSystem/expansion.h"

#include "tests/libs/KoraCadSystem/emptyStore.h"

#include <random>

namespace {

class expansion : public emptyStoreC {
protected:
    struct caseS {
        std::vector<std::pair<const char*, const char*>> variables;
        const char* text;
        std::string result;
    };

    static void check(std::initializer_list<caseS> cases) {
        for (const caseS& c : cases) {
            // Without this the variables of one case would still be known in the next.
            mzSysTables::teardown();
            for (const auto& [name, value] : c.variables) setProgramVariable(name, value);
            EXPECT_EQ(expanded(c.text, fromProgramValues), c.result) << c.text;
        }
    }
};

} // namespace

// A bare name takes letters, digits and underscores, so $A_9 is not A followed by _9. A space is
// allowed between percent signs but not in brackets. The empty name can be referred to by %%, $()
// and ${}, but not by a lone $.
TEST_F(expansion, knowsFourForms) {
    check({
        {{{"A", "x"}}, "$A/$(A)b${a}c%A%$A", "x/xbxcxx"},
        {{{"A", "x"}, {"A_9", "y"}}, "$A_9.", "y."},
        {{{"My Var", "x"}}, "%My Var% $(My Var)", "x $(My Var)"},
        {{{"", "e"}}, "$- %% $() ${}", "e- e e e"},
    });
}

TEST_F(expansion, leavesWhatIsMalformedOrUnknown) {
    setProgramVariable("A", "x");
    // A is set, so the form alone keeps these as they are. In "% $A %" the percent signs claim
    // what is between them as one unknown name, and $A is not expanded.
    for (const char* text : {"", "$", "a$", "%", "5% A", "$(A", "${A)", "$(A}", "$(", "$-", "$B %B%", "% $A %"})
        EXPECT_EQ(expanded(text, fromProgramValues), text);
    EXPECT_EQ(expanded("5% $($A) ${B$A}", fromProgramValues), "5% $(x) ${Bx}");
}

// An unknown AB falls back to its beginning A and leaves the B, giving xB. In the text itself the
// $A after it then stays, whereas the same words as the value of V are gone over again and give
// "xB x".
TEST_F(expansion, expandsValuesUntilTheySettleButTheTextOnce) {
    check({
        {{{"A", "$B/a"}, {"B", "%C%/$U"}, {"C", "c"}}, "$A", "c/$U/a"},
        {{{"A", "$B$C"}, {"B", "$D"}, {"C", "$D"}, {"D", "d"}}, "$A", "dd"},
        {{{"A", "x"}}, "$AB $A", "xB $A"},
        {{{"A", "x"}, {"V", "$AB $A"}}, "$V", "xB x"},
        {{{"N", "A"}, {"A", "x"}}, "$($N)", "$(A)"},
        {{{"N", "A"}, {"A", "x"}, {"V", "$($N)"}}, "$V", "x"},
    });
}

// The reference is compared in its exact spelling. $path becomes "$PATH;x", where $PATH counts as
// another name and is replaced once more, hence the second ";x".
TEST_F(expansion, dropsAReferenceOfAVariableToItself) {
    check({
        {{{"PATH", "$PATH;x"}}, "$PATH", ";x"},
        {{{"PATH", "$PATH;x"}}, "$path", ";x;x"},
    });
}

// In a ring the reference back is dropped: a$B, ab$A, ab. $AB falls back to A, whose value is $AB
// again, so each replacement adds one B until the limit of 100 ends it.
TEST_F(expansion, endsWhatWouldNeverSettle) {
    check({
        {{{"A", "a$B"}, {"B", "b$A"}}, "$A", "ab"},
        {{{"A", "a$B"}, {"B", "b$C"}, {"C", "c$B"}}, "$A", "abc"},
        {{{"A", "$AB"}, {"V", "$AB $A"}}, "$V", "$AB" + std::string(100, 'B') + " $A"},
    });
}

TEST_F(expansion, endsValuesThatKeepEachOtherGrowing) {
    setProgramVariable("APP", "app/$LIB/$BIN");
    setProgramVariable("BIN", "$BIN/$BIN64/$LIB");
    setProgramVariable("LIB", "$APP_OLD/$BIN/$BIN");
    setProgramVariable("SOUND", "sound");
    const std::string result = expanded("$APP;%SOUND%", fromProgramValues);
    // The middle depends on where the growth is stopped. What matters is that the call returns and
    // that the reference after it is still expanded.
    EXPECT_TRUE(result.starts_with("app/") && result.ends_with(";sound"));
}

TEST_F(expansion, parsesAnyTextIntoReferencesInOrder) {
    std::mt19937 random(1);
    for (int round = 0; round < 2000; ++round) {
        // Of exactly its size, so that the sanitizer sees a step beyond the end.
        std::vector<char16_t> text(random() % 12);
        // The dollar sign stands twice among the nine characters to make references more frequent.
        for (char16_t& c : text) c = u"$$%(){}a "[random() % 9];
        const char16_t* scanned = text.data();
        for (const referenceS& reference : parseReferences({text.data(), text.size()})) {
            // A name starts after "$(", "${", "$" or "%", hence at most two characters in.
            // Starting no earlier than scanned means that references do not overlap.
            ASSERT_TRUE(reference.text.data() >= scanned && reference.text.find(reference.name) <= 2);
            scanned = reference.text.data() + reference.text.size();
        }
        ASSERT_TRUE(scanned <= text.data() + text.size());
    }
}
