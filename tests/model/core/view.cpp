#include "model/core/view.h"

#include "model/core/documents.h"
#include "tests/libs/platform/fixtures.h"
#include "tests/model/core/shapes.h"

#include <bit>
#include <cmath>

namespace {

class wheelC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
    static constexpr const char* classKey = "WHEEL";
};

} // namespace

TEST(view, aCopySharesTheNodeUnlessTheSourceOwnsIt) {
    metaTreePtrT node, copied;
    {
        const auto owner = grow<diamondC>("A(B(1))");
        node = owner.getNode();
        {
            const diamondC copy = owner, plain(node), shared = plain;
            copied = copy.getNode();
            EXPECT_NE(copied, node);
            EXPECT_EQ(shapeOf(copy), "A(B(1))");
            EXPECT_EQ(shared.getNode(), node);
            EXPECT_FALSE(shared.isOwner());
        }
        EXPECT_EQ(shapeOf(copied), "none");
        EXPECT_EQ(shapeOf(node), "A(B(1))");
    }
    EXPECT_EQ(shapeOf(node), "none");
}

TEST(view, aMoveHandsTheSameNodeOn) {
    auto first = grow<diamondC>("A(B)"), third = grow<diamondC>("OLD");
    const metaTreePtrT node = first.getNode(), old = third.getNode();
    diamondC second = std::move(first);
    third = std::move(second);
    EXPECT_EQ(third.getNode(), node);
    EXPECT_EQ(shapeOf(old), "none");
    EXPECT_FALSE(first.isOwner() || second.isOwner());

    EXPECT_FALSE(viewAs<wheelC>(third).isOwner());
    EXPECT_EQ(shapeOf(viewAs<wheelC>(std::move(third))), "A(B)");
    EXPECT_EQ(shapeOf(node), "none");
}

TEST(view, assignmentReleasesTheOldNodeAndFollowsTheCopyRule) {
    const auto source = grow<diamondC>("A(B)");
    auto target = grow<diamondC>("OLD");
    const metaTreePtrT old = target.getNode();
    target = source;
    const metaTreePtrT copy = target.getNode();
    EXPECT_EQ(shapeOf(old), "none");
    EXPECT_NE(copy, source.getNode());
    EXPECT_EQ(shapeOf(target = std::as_const(target)), "A(B)");

    target = viewAs<diamondC>(source);
    EXPECT_EQ(shapeOf(copy), "none");
    EXPECT_EQ(target.getNode(), source.getNode());
    EXPECT_FALSE(target.isOwner());
    EXPECT_FALSE((target = diamondC()).isValid());
    EXPECT_EQ(shapeOf(source), "A(B)");
}

TEST(view, aSourceInsideTheOwnTreeSurvives) {
    auto tree = grow<diamondC>("A(B(C(D(1)) E) F)");
    const metaTreePtrT top = tree.getNode();
    const diamondC inner(nodeOf(tree, "B"));
    tree = inner;
    EXPECT_EQ(shapeOf(tree), "B(C(D(1)) E)");
    EXPECT_EQ(shapeOf(top), "none");
    EXPECT_TRUE(tree.isOwner());

    tree.copyFrom(nodeOf(tree, "C"));
    EXPECT_EQ(shapeOf(tree), "C(D(1))");
    tree.setChildContent("D", nodeOf(tree, "D").firstChild(), false);
    tree.setChildContent("D", nodeOf(tree, "D"), true);
    EXPECT_EQ(shapeOf(tree), "C(D(D(1)))");
}

TEST(view, theOwnerOfATextsFirstNodeOwnsTheOtherTopNodes) {
    const mzComStringC text = metaObjectC(nodeOf(grow("R(A B(C) D)"), "A")).toString(false);
    metaTreePtrT second, copied;
    {
        const auto read = metaObjectC::readFromString<diamondC>(text), copy = read;
        second = read.getNode().nextSibling();
        copied = copy.getNode().nextSibling();
        EXPECT_EQ(shapeOf(second) + shapeOf(copied), "B(C)B(C)");
    }
    EXPECT_EQ(shapeOf(second) + shapeOf(copied), "nonenone");

    auto read = metaObjectC::readFromString<diamondC>(text);
    const metaTreePtrT last = nodeOf(read, "D");
    read = diamondC(nodeOf(read, "C"));
    EXPECT_EQ(shapeOf(read) + shapeOf(last), "Cnone");
    EXPECT_TRUE(read.isOwner());
}

TEST(view, theOwnerOfAChildLeavesItsSiblingsAlone) {
    const auto tree = grow("R(A B)");
    {
        const metaObjectC owner(nodeOf(tree, "A"), true), copy = owner;
        EXPECT_FALSE(copy.getNode().nextSibling());
    }
    EXPECT_EQ(shapeOf(tree), "R(B)");
}

TEST(view, anUnlinkedNodeGoesWithItsView) {
    const auto tree = grow("A(B C)");
    const metaTreePtrT child = nodeOf(tree, "B");
    EXPECT_TRUE(metaObjectC(child).unlink());
    EXPECT_EQ(shapeOf(tree), "A(C)");
    EXPECT_EQ(shapeOf(child), "none");
}

TEST(view, changesItsChildren) {
    using change = void (*)(metaObjectC&, metaTreePtrT);
    const std::pair<change, const char*> cases[] = {
        {[](auto& v, auto) { v.moveChild(0, 2); }, "R(B(1) A C)"},
        {[](auto& v, auto) { v.moveChild(0, -1); }, "R(B(1) C A)"},
        {[](auto& v, auto) { v.moveChild(2, 0); }, "R(C A B(1))"},
        {[](auto& v, auto) { EXPECT_TRUE(v.moveChild(1, 1) && !v.moveChild(0, 3) && !v.moveChild(3, 0)); },
         "R(A B(1) C)"},
        {[](auto& v, auto) { EXPECT_EQ(v.getOrCreateChild("D"), v.getOrCreateChild("D")); }, "R(A B(1) C D)"},
        {[](auto& v, auto x) { v.appendChild(x); }, "R(A B(1) C X(2))"},
        {[](auto& v, auto x) { EXPECT_NE(v.appendChild(x, true), x); }, "R(A B(1) C X(2))"},
        {[](auto& v, auto x) { v.insertNode(v.getChildAt(1), v.getChildAt(2), x); }, "R(A X(2) B(1) C)"},
        {[](auto& v, auto x) { v.insertNode({}, v.getChildAt(1), x, true); }, "R(A B(1) X(2) C)"},
        {[](auto& v, auto x) { v.createChild("A", x, true); }, "R(A B(1) C A(X(2) Y))"},
        {[](auto& v, auto x) { v.setChildContent("B", x, false); }, "R(A B(X(2) Y) C)"},
        {[](auto& v, auto x) { v.setChildContentByKeyNr(1, "B", x, true); }, "R(A B(1) C B(X(2) Y))"},
        {[](auto& v, auto x) { EXPECT_TRUE(v.setChildContentAt(1, {}, true) && !v.setChildContentAt(3, x, true)); },
         "R(A B C)"},
        {[](auto& v, auto) { EXPECT_TRUE(v.removeChild("B") && !v.removeChild("B")); }, "R(A C)"},
        {[](auto& v, auto) { EXPECT_TRUE(v.removeChildAt(2) && !v.removeChildAt(-1)); }, "R(A B(1))"},
        {[](auto& v, auto) { EXPECT_TRUE(!v.removeChildByKeyNr(1, "A") && v.removeChildByKeyNr(0, "A")); },
         "R(B(1) C)"},
        {[](auto& v, auto x) { v.copyFrom(x); }, "X(2)"},
        {[](auto& v, auto x) { v.copyFrom(x.getParent(), true); }, "R(X(2) Y)"},
        {[](auto& v, auto x) { metaTreePtrT(x).destroy(), v.copyFrom(x); }, "R(A B(1) C)"},
        {[](auto& v, auto x) { copyFirstChildInto(metaObjectC(x.getParent()), v); }, "R(A B(1) C X(2))"},
    };
    for (const auto& [act, expected] : cases) {
        auto tree = grow("R(A B(1) C)");
        const auto other = grow("O(X(2) Y)");
        act(tree, nodeOf(other, "X"));
        EXPECT_EQ(shapeOf(tree), expected);
    }
}

TEST(view, aNodeIsNotLinkedBelowItselfAndStaysWhereItWas) {
    const auto tree = grow("A(B(C) D)");
    EXPECT_FALSE(metaObjectC(nodeOf(tree, "C")).appendChild(nodeOf(tree, "B")));
    metaObjectC(nodeOf(tree, "A")).setChildContent("B", tree.getNode(), false);
    EXPECT_EQ(shapeOf(tree), "A(B(C) D)");
}

TEST(view, copiesAllChildrenEvenIntoItself) {
    auto tree = grow("A(B(1) C)");
    metaNodeListC copies{tree.getNode()};
    EXPECT_EQ(copyChildrenInto(tree, tree, copies), 2);
    EXPECT_EQ(shapeOf(tree), "A(B(1) C B(1) C)");
    EXPECT_THAT(copies, testing::ElementsAre(tree.getChildAt(2), tree.getChildAt(3)));
}

TEST(view, findsChildrenAndAncestors) {
    const auto tree = grow("R(P(_ P(K(1) L K(2))))");
    const metaTreePtrT outer = tree.findChild("P");
    const metaObjectC inner(outer.firstChild().nextSibling()), leaf(nodeOf(tree, "L"));
    EXPECT_EQ(shapeOf(inner.findChild("K")), "K(1)");
    EXPECT_EQ(shapeOf(inner.getChildByKeyNr(1, "K")), "K(2)");
    EXPECT_EQ(inner.countChildrenByKey("K"), 2);
    EXPECT_FALSE(metaObjectC(outer).hasChild(""));

    EXPECT_EQ(leaf.findParent("P"), inner.getNode());
    EXPECT_EQ(leaf.findParent(""), inner.getNode());
    EXPECT_EQ(leaf.findTopmostParent("P"), outer);
    EXPECT_EQ(leaf.findTopmostParent(""), tree.getNode());
    EXPECT_FALSE(leaf.findParent("L") || leaf.findTopmostParent("L") || tree.getRoot());
}

TEST(view, withoutALivingNodeAnswersNothingAndChangesNothing) {
    const auto other = grow("O(X Y)");
    const metaTreePtrT deleted = grow("A(B(1))").getNode();
    for (metaObjectC view : {metaObjectC(), metaObjectC(deleted)}) {
        view.setNumber<"B">(2);
        EXPECT_EQ(view.getNumber<"B">(), 0);
        EXPECT_EQ(view.getKey(), "");
        EXPECT_EQ(view.getChildCount(), 0);
        EXPECT_FALSE(view.child<wheelC>().isValid());
        EXPECT_FALSE(view.appendChild(nodeOf(other, "X")) || view.createChild("C", nodeOf(other, "X")));
        EXPECT_FALSE(view.cloneNode() || view.getRoot() || view.removeChild("B"));
        EXPECT_EQ(view.toString(), "");
    }
    EXPECT_EQ(shapeOf(other), "O(X Y)");
    EXPECT_FALSE(metaObjectC().unlink() || metaObjectC().setKey("A"));
}

TEST(view, seesChildrenAsClasses) {
    auto car = grow("CAR(DOOR)");
    EXPECT_FALSE(car.findChild<wheelC>().isValid() || car.hasChild<wheelC>());
    car.child<wheelC>().setInt<"SIZE">(1);
    car.child<wheelC>().setInt<"SIZE">(2);
    car.createChild<wheelC>().setInt<"SIZE">(3);
    car.child<wheelC, "SPARE">().copyFrom(car.findChild("WHEEL"), true);
    EXPECT_EQ(shapeOf(car), "CAR(DOOR WHEEL(SIZE(2)) WHEEL(SIZE(3)) SPARE(SIZE(2)))");
    EXPECT_EQ(car.findChildIf<wheelC>([](wheelC& each) { return each.getInt<"SIZE">() == 3; }).getNode(),
              car.getChildAt(2));

    car.forEachChildByKey<wheelC>([](wheelC& each) { each.unlink(); });
    EXPECT_EQ(shapeOf(car), "CAR(DOOR SPARE(SIZE(2)))");
    EXPECT_EQ(shapeOf(metaObjectC::createNew<wheelC>()), "WHEEL");
}

TEST(view, aLoopVisitsTheChildrenThatWereThereAndStillAre) {
    for (const int32_t count : {4, 40}) {
        auto list = grow("R"), other = grow("OTHER");
        for (int32_t i = 0; i < count; ++i) list.createChild<wheelC>().setInt<"SIZE">(i);
        std::vector<int32_t> seen, expected;
        list.forEachChild<wheelC>([&](wheelC& each) {
            seen.push_back(each.getInt<"SIZE">());
            metaTreePtrT next = each.getNode().nextSibling();
            seen.size() % 2 ? next.destroy() : void(other.appendChild(next));
            list.createChild<wheelC>();
        });
        for (int32_t i = 0; i < count; i += 2) expected.push_back(i);
        EXPECT_EQ(seen, expected);
    }
}

TEST(view, findsAChildByAPatternOrByAField) {
    const auto car = grow("CAR(DOOR(NAME('a')) WHEEL(NAME('b')) WHEEL(SIZE(1) NAME('a')))");
    EXPECT_EQ(car.findEqualChild(grow("WHEEL(NAME('a'))").getNode()), car.getChildAt(2));
    EXPECT_FALSE(car.findEqualChild(grow("DOOR(NAME('b'))").getNode()));
    EXPECT_EQ((car.findChildWith<wheelC, "NAME">("a").getNode()), car.getChildAt(0));
    EXPECT_EQ((car.findChildByKeyWith<wheelC, "NAME">("a").getNode()), car.getChildAt(2));
    EXPECT_FALSE((car.findChildWith<wheelC, "NAME">("c").isValid()));
}

TEST(fields, readingCreatesNothingAndWritingTwiceKeepsOneValue) {
    auto tree = grow("R");
    bool found = true;
    EXPECT_EQ(tree.getString<"S">(&found), "");
    EXPECT_FALSE(found);
    EXPECT_EQ(tree.getOr<"N">(2.5), 2.5);
    EXPECT_EQ(shapeOf(tree), "R");

    for (const int32_t round : {1, -2}) {
        tree.setNumber<"N">(round * 0.5);
        tree.setInt<"I">(round);
        tree.setString<"S">(mzComStringC::number(round));
        tree.setKeyValue<"K">(round > 0 ? "ONE" : "TWO");
        tree.setField<mzComVariantC>("V", round);
    }
    EXPECT_EQ(shapeOf(tree), "R(N(-1) I(-2) S('-2') K(TWO) V(_))");
    EXPECT_EQ(tree.getOr<"N">(2.5, &found), -1);
    EXPECT_TRUE(found);
    EXPECT_EQ(tree.getKeyValue<"K">(), "TWO");
    EXPECT_EQ(variantToInt(tree.getField<mzComVariantC>("V")), -2);
}

TEST(fields, aValueOfAnotherKindIsNeitherReadNorReplaced) {
    auto tree = grow("R(S('text') N(1))");
    tree.setNumber<"S">(5);
    tree.setKeyValue<"N">("KEY");
    metaObjStrC(tree.findChild("N")) = "other";
    metaObjDoubleNodeC(tree.findChild("S").firstChild()) = 5;
    metaObjIntNodeC(tree.findChild("N").firstChild()) = 7;
    EXPECT_EQ(shapeOf(tree), "R(S('text') N(7))");

    bool found = true;
    EXPECT_EQ(metaObjDoubleC(tree.findChild("S")).getValue(&found), 0);
    EXPECT_FALSE(found);
    EXPECT_EQ(metaObjStrNodeC(tree.findChild("S").firstChild()).getValue(&found), "text");
    EXPECT_TRUE(found);
}

TEST(fields, anIntegerIsTheNumberCutOffAndClamped) {
    const std::pair<double, int32_t> cases[] = {
        {2.9, 2}, {-2.9, -2}, {3e9, INT32_MAX}, {-INFINITY, INT32_MIN}, {NAN, 0}};
    auto tree = grow("R");
    for (const auto& [stored, read] : cases) {
        tree.setNumber<"N">(stored);
        EXPECT_EQ(tree.getInt<"N">(), read) << stored;
    }
}

TEST(documents, areToldByTheirWholeKey) {
    using test = bool (*)(metaTreePtrT);
    const std::pair<test, std::string> kinds[] = {{isDrawingDocument, "DRAWING"},
                                                  {isFigureDocument, "FIGURE"},
                                                  {isAssemblyDocument, "ASSEMBLY"},
                                                  {isParamDocument, "PDOC"},
                                                  {isPartDocument, "PART"}};
    for (const auto& [isKind, key] : kinds) {
        for (const char* shape : {"DRAWING", "FIGURE", "ASSEMBLY", "PDOC", "PART", "PARTATTR(PART)", "'PART'"})
            EXPECT_EQ(isKind(grow(shape).getNode()), key == shape) << key << " on " << shape;
        EXPECT_FALSE(isKind({}));
    }
}

TEST(textForm, bringsBackTheShapeAndEveryBitThroughTextAndFile) {
    auto tree = grow("R(A(_ 'text' B(C)) _(1) D)");
    const double number = std::nextafter(0.1, 1.0);
    tree.setNumber<"N">(number);
    const scratchFolderC folder;
    const mzComStringC file(folder / u"tree");
    EXPECT_TRUE(tree.writeToFile(file));

    const auto fromText = metaObjectC::readFromString<diamondC>(tree.toString());
    const auto fromFile = metaObjectC::readFromFile<diamondC>(file);
    for (const diamondC* read : {&fromText, &fromFile}) {
        EXPECT_EQ(shapeOf(*read), shapeOf(tree));
        EXPECT_EQ(std::bit_cast<uint64_t>(read->getNumber<"N">()), std::bit_cast<uint64_t>(number));
        EXPECT_TRUE(read->isOwner());
    }
    EXPECT_FALSE(tree.writeToFile(mzComStringC(folder / u"no/such/folder")));
    EXPECT_FALSE(metaObjectC::readFromFile(mzComStringC(folder / u"missing")).isValid());
}

TEST(textForm, coversTheSiblingsOnlyOnRequestAndLeavesAnUnownedTreeAlone) {
    const auto tree = grow("R(A B)");
    const metaObjectC first(nodeOf(tree, "A"));
    for (const bool single : {true, false}) {
        const metaNodeChainC read(metaObjectC::readFromString(first.toString(single), false).getNode());
        EXPECT_EQ(read.first().listLength(), single ? 1u : 2u);
    }

    mzComStringC text = "left over";
    EXPECT_FALSE(metaObjectC().writeToString(text));
    EXPECT_EQ(text, "");
    EXPECT_FALSE(metaObjectC::readFromString(text).isValid());

    first.getNode().destroy();
    EXPECT_FALSE(first.writeToString(text));
}
