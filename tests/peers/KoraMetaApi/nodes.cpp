#include "libs/KoraCore/loader/engine/refCounted.h"
#include "peers/KoraMetaApi/nodePool.h"
#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/peers/KoraMetaApi/service.h"

#include <functional>
#include <set>

namespace {

class nodes : public metaTreeTestC {
protected:
    // The first node with that key, in pre-order.
    static metaNodeRef find(metaNodeRef list, const mzComStringC& key) {
        for (metaNodeRef node = list; node; node = ask(&api::nextSibling, node)) {
            if (ask(&api::getKey, node) == key) return node;
            if (const metaNodeRef below = find(child(node), key)) return below;
        }
        return 0;
    }

    // The text shows only the links that lead forward and down.
    static void expectLinksAgree(metaNodeRef list, metaNodeRef parent = 0) {
        metaNodeRef previous = 0;
        for (metaNodeRef node = list; node; previous = std::exchange(node, ask(&api::nextSibling, node))) {
            EXPECT_EQ(ask(&api::parent, node), parent);
            EXPECT_EQ(ask(&api::previousSibling, node), previous);
            EXPECT_EQ(ask(&api::firstOfList, node), list);
            expectLinksAgree(child(node), node);
        }
        if (!parent) return;
        const metaNodeRef appended = ask(&api::createChild, parent, "LAST", -1);
        EXPECT_EQ(ask(&api::previousSibling, appended), previous);
        service().deleteTree(appended);
    }
};

TEST_F(nodes, holdAKeyAndOneKindOfValue) {
    const metaNodeRef node = kept(ask(&api::newEmptyNode));
    const auto kinds = [&] {
        return std::array{ask(&api::hasKey, node), ask(&api::isNumber, node), ask(&api::isString, node),
                          ask(&api::isVariant, node)};
    };
    EXPECT_EQ(kinds(), (std::array{0, 0, 0, 0}));
    service().setString(node, "text");
    EXPECT_EQ(kinds(), (std::array{0, 0, 1, 0}));
    EXPECT_EQ(ask(&api::getString, node), "text");
    EXPECT_EQ(ask(&api::getNumber, node), 0);
    service().setKey(node, "");
    service().setVariant(node, 5);
    EXPECT_EQ(kinds(), (std::array{1, 0, 0, 1}));
    EXPECT_EQ(ask(&api::getVariant, node), 5);
    service().setInt(node, uint32_t(-3));
    EXPECT_EQ(kinds(), (std::array{1, 1, 0, 0}));
    EXPECT_EQ(ask(&api::getNumber, node), -3);
    EXPECT_EQ(ask(&api::getString, node), "");
    EXPECT_TRUE(ask(&api::getVariant, node).isEmpty());
    EXPECT_EQ(ask(&api::getNumber, kept(ask(&api::newIntNode, 0x80000000u))), -2147483648.0);
}

TEST_F(nodes, keepThousandsOfKeysApart) {
    const metaNodeRef root = parse("R");
    for (int32_t i = 0; i < 3000; ++i) ask(&api::createChild, root, mzComStringC::number(i), -1);
    int32_t i = 0;
    for (metaNodeRef node = child(root); node; node = ask(&api::nextSibling, node))
        ASSERT_EQ(ask(&api::getKey, node), mzComStringC::number(i++));
    EXPECT_TRUE(ask(&api::compareTrees, root, parse("R('0','2999')"), 1));
}

TEST_F(nodes, areLinkedAloneOrWithTheirListButNeverIntoThemselves) {
    struct caseS {
        mzResult (api::*link)(metaNodeRef, metaNodeRef);
        const char *node, *anchor, *tree, *chain; // no tree: refused
    };
    const caseS cases[] = {
        {&api::insertAfter, "X", "A", "R(A,X,Y(Z),B(D),C)", nullptr},
        {&api::linkAfter, "Y", "C", "R(A,B(D),C,Y(Z))", "X"},
        {&api::insertBefore, "X", "A", "R(X,Y(Z),A,B(D),C)", nullptr},
        {&api::attachValue, "Y", "B", "R(A,B(Y(Z),D),C)", "X"},
        {&api::appendList, "X", "A", "R(A(X,Y(Z)),B(D),C)", nullptr},
        {&api::appendList, "B", "X", "R(A)", "X(B(D),C),Y(Z)"},
        {&api::appendList, "B", "R", "R(A,B(D),C)", "X,Y(Z)"},
        {&api::insertAfter, "B", "X", "R(A,C)", "X,B(D),Y(Z)"},
        {&api::insertAfter, "A", "B", "R(B(D),A,C)", "X,Y(Z)"},
        {&api::insertBefore, "C", "B", "R(A,C,B(D))", "X,Y(Z)"},
        {&api::insertAfter, "A", "A", nullptr, nullptr},
        {&api::insertAfter, "X", "Y", nullptr, nullptr},
        {&api::insertBefore, "R", "D", nullptr, nullptr},
        {&api::attachValue, "C", "C", nullptr, nullptr},
        {&api::appendList, "A", "D", nullptr, nullptr},
        {&api::appendList, "X", "Z", nullptr, nullptr},
        {&api::appendList, "A", "missing", nullptr, nullptr},
    };
    for (const caseS& one : cases) {
        SCOPED_TRACE(&one - cases);
        const metaNodeRef tree = parse("R(A,B(D),C)"), chain = parse("X,Y(Z)");
        const auto named = [&](const char* key) { return find(tree, key) ? find(tree, key) : find(chain, key); };
        EXPECT_EQ((service().*one.link)(named(one.node), named(one.anchor)), one.tree ? mzOk : mzFailed);
        EXPECT_EQ(textOf(tree), one.tree ? one.tree : "R(A,B(D),C)");
        expectLinksAgree(tree);
        if (one.tree && !one.chain) continue;
        EXPECT_EQ(textOf(chain), one.chain ? one.chain : "X,Y(Z)");
        expectLinksAgree(chain);
    }
}

TEST_F(nodes, areCreatedUnlinkedAndDeletedWithoutHarmToTheirSiblings) {
    const metaNodeRef root = parse("R(A(1),B(C(2),3),D),S");
    ask(&api::createChild, root, "SECOND", 1);
    ask(&api::createChild, root, "END", 99);
    EXPECT_EQ(textOf(kept(ask(&api::unlink, find(root, "A")))), "A(1)");
    service().deleteTree(find(root, "D"));
    service().deleteChildren(find(root, "B"));
    EXPECT_EQ(textOf(root), "R(SECOND,B,END),S");
    expectLinksAgree(root);
    EXPECT_EQ(ask(&api::listLength, child(root, 1)), 2u);
    EXPECT_EQ(child(root, 3), 0u);
    EXPECT_EQ(ask(&api::topNode, child(root, 2)), root);
    EXPECT_EQ(ask(&api::topNode, root), root);
}

TEST_F(nodes, areCopiedToTheDepthAndLengthAskedFor) {
    const metaNodeRef root = parse(R"(R(A="a"(<1>),B(2)))"), a = child(root);
    const metaNodeRef list = kept(ask(&api::copyList, a));
    EXPECT_EQ(textOf(kept(ask(&api::copyNode, a))), R"(A="a"(<1>))");
    EXPECT_EQ(textOf(kept(ask(&api::copyNodeShallow, a))), R"(A="a")");
    const metaNodeRef inside = ask(&api::copyInto, a, root, 1);
    EXPECT_EQ(inside, child(a, 1));
    service().copyOwnData(a, child(child(root, 1)));
    EXPECT_EQ(textOf(root), R"(R(2(<1>,R(A="a"(<1>),B(2))),B(2)))");
    EXPECT_EQ(textOf(list), R"(A="a"(<1>),B(2))");
    expectLinksAgree(list);
}

TEST_F(nodes, matchAPatternThatMayHaveFewerChildrenInAnyOrder) {
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"R(A(1),B(2))", "R(B(2),A(1))", true},
        {"R(A(1),B(2))", "R(B)", true},
        {"R(B)", "R(A,B)", false},
        {"R", "R(A)", false},
        {"R(A(1,2),A(1,3),A(4))", "R(A(4),A(3,1))", true},
        {"R(A(1,2),A(3))", "R(A(1,3))", false},
        {R"(R("a"))", R"(R("A"))", false},
        {R"(R("a",<true>),S)", R"(R(<true>,"a"),T)", true},
        {"R(<true>)", "R(<false>)", false},
        {"R=1", "R", false},
        {"R", "S", false},
        {"R(0,#7FF8000000000000)", "R(-0,#7FF8000000000000)", true},
        {"", "()", false},
        {"()", "", false},
    };
    for (const auto& [tree, pattern, matches] : cases)
        EXPECT_EQ(ask(&api::compareTrees, parse(tree), parse(pattern), 1), matches) << tree << ' ' << pattern;

    EXPECT_TRUE(ask(&api::compareValues, parse("1"), parse("2.5"), 1));
    EXPECT_FALSE(ask(&api::compareValues, parse("1"), parse(R"("1")"), 1));
    EXPECT_FALSE(ask(&api::compareValues, parse("()"), 0, 1));
}

TEST_F(nodes, addTheirOwnKeyAndTextToAChecksumText) {
    mzComStringC text = ">";
    for (const char* node : {R"(A="b"(C))", "D=1", R"("e")", "()", ""}) service().nodeCrcText(parse(node), text);
    EXPECT_EQ(text, ">AbDe");
}

TEST_F(nodes, everyChangeMovesTheCounterAndNoReadingDoes) {
    const metaNodeRef root = parse("R(A,B,C(1))"), a = child(root), b = child(root, 1), c = child(root, 2);
    const std::function<void()> changes[] = {
        [&] { service().setKey(a, "K"); },     [&] { service().setNumber(a, 1); },
        [&] { service().setString(a, "x"); },  [&] { service().setVariant(a, 1); },
        [&] { service().copyOwnData(a, b); },  [&] { service().insertAfter(a, b); },
        [&] { ask(&api::copyInto, a, b, 1); }, [&] { ask(&api::createChild, a, "K", -1); },
        [&] { kept(ask(&api::unlink, b)); },   [&] { service().deleteChildren(c); },
        [&] { service().deleteTree(c); },
    };
    for (const auto& change : changes) {
        const uint32_t before = ask(&api::changeCounter);
        textOf(kept(ask(&api::copyNode, root)));
        EXPECT_EQ(ask(&api::changeCounter), before);
        change();
        EXPECT_NE(ask(&api::changeCounter), before) << &change - changes;
    }
}

TEST_F(nodes, aDeletedOrInventedOneIsNoNodeEvenWhenItsMemoryIsUsedAgain) {
    const metaNodeRef old = parse("A=1(B)"), oldChild = child(old);
    const uint32_t oldSerial = ask(&api::nodeSerial, old);
    service().deleteTree(old);
    const metaNodeRef fresh = parse("N=2(M=3(O))");
    EXPECT_GT(ask(&api::nodeSerial, fresh), oldSerial);

    for (const metaNodeRef node : {metaNodeRef(), old, oldChild, metaNodeRef(1), ~metaNodeRef()}) {
        for (const auto operation : {&api::parent, &api::topNode, &api::nextSibling, &api::previousSibling,
                                     &api::firstChild, &api::firstOfList, &api::unlink, &api::copyList, &api::copyNode,
                                     &api::copyNodeShallow, &api::nodeIdentity})
            EXPECT_EQ(ask(operation, node), 0u);
        for (const auto operation : {&api::hasKey, &api::isNumber, &api::isString, &api::isVariant, &api::nodeKind})
            EXPECT_EQ(ask(operation, node), 0);
        EXPECT_EQ(ask(&api::listLength, node) + ask(&api::nodeSerial, node) + ask(&api::getNumber, node), 0);
        EXPECT_EQ(ask(&api::getKey, node) + ask(&api::getString, node) + ask(&api::treeText, node, 0, 0), "");
        EXPECT_EQ(ask(&api::nthOfList, node, 0u) + ask(&api::createChild, node, "K", -1), 0u);
        EXPECT_EQ(ask(&api::copyInto, node, fresh, 1) + ask(&api::copyInto, fresh, node, 1), 0u);
        service().setKey(node, "K");
        service().setString(node, "text");
        service().copyOwnData(fresh, node);
        service().appendList(node, fresh);
        service().deleteChildren(node);
        service().deleteTree(node);
    }
    EXPECT_EQ(textOf(fresh), "N=2(M=3(O))");
}

TEST(nodePool, givesNoReferenceTwiceWhenTheSerialsWrap) {
    static nodePoolC pool;
    pool.open(0xFFFFFFFC);
    std::set<metaNodeRef> seen;
    std::set<uint32_t> slots;
    for (int i = 0; i < 6; ++i) {
        const uint32_t index = pool.take();
        EXPECT_EQ(pool.indexOf(pool.referenceTo(index)), index);
        seen.insert(pool.referenceTo(index));
        slots.insert(index);
        pool.giveBack(index);
    }
    EXPECT_EQ(seen.size(), 6u);
    EXPECT_EQ(slots.size(), 2u);
}

TEST_F(nodes, anObjectMayUseTheServiceAsItIsDropped) {
    struct ownerS : mzComObjectT<> {
        explicit ownerS(metaNodeRef owned) : owned(owned) {}
        ~ownerS() override { service().deleteTree(owned); }
        metaNodeRef owned;
    };
    const metaNodeRef root = parse("R(A,B,C,D)"), a = child(root);
    const auto ownerOf = [](metaNodeRef node) { return mzComVariantC(static_cast<mzComBaseC*>(new ownerS(node))); };
    service().setVariant(a, ownerOf(child(root, 1)));
    service().setVariant(a, ownerOf(child(root, 2)));
    EXPECT_EQ(textOf(child(root, 1)), "C,D");
    mzComVariantC out = ownerOf(child(root, 2));
    service().getVariant(root, out);
    service().deleteTree(a);
    EXPECT_EQ(textOf(root), "R");
}

TEST_F(nodes, depthIsNotLimitedByTheStack) {
    const metaNodeRef root = parse("N");
    metaNodeRef leaf = root;
    for (int depth = 0; depth < 200'000; ++depth) service().createChild(leaf, "N", -1, &leaf);
    const metaNodeRef again = parse(ask(&api::treeText, kept(ask(&api::copyNode, root)), 1, 0));
    EXPECT_TRUE(ask(&api::compareTrees, again, root, 1));
    EXPECT_EQ(service().appendList(root, leaf), mzFailed);
    service().setKey(leaf, "OTHER");
    EXPECT_FALSE(ask(&api::compareTrees, again, root, 1));
    service().deleteTree(root);
    EXPECT_EQ(ask(&api::nodeIdentity, leaf), 0u);
}

TEST_F(nodes, threadsWorkOnTreesOfTheirOwn) {
    std::atomic<int32_t> threads = 0;
    concurrently(4, [&] {
        const mzComStringC name = "T" + mzComStringC::number(++threads) + "_";
        for (int32_t round = 0; round < 500; ++round) {
            const mzComStringC key = name + mzComStringC::number(round);
            const metaNodeRef root = ask(&api::parseTree, key + R"((A(1),B("x")))");
            service().setString(child(child(root, 1)), key);
            service().deleteTree(ask(&api::copyInto, root, root, 1));
            EXPECT_EQ(ask(&api::getKey, root), key);
            EXPECT_EQ(ask(&api::treeText, root, 1, 0), key + "(A(1),B(\"" + key + "\"))");
            service().deleteTree(root);
        }
    });
}

// One thread makes a change over and over, while others look until one of them sees something wrong.
bool staysRight(auto change, auto looksRight) {
    std::atomic<int> roles = 0;
    std::atomic<bool> done = false, right = true;
    concurrently(4, [&] {
        if (roles++ == 0) {
            for (int round = 0; round < 20'000 && right; ++round) change();
            done = true;
        }
        while (!done)
            if (!looksRight()) right = false;
    });
    return right;
}

TEST_F(nodes, aReaderSeesOnlyValuesThatWereSet) {
    const metaNodeRef node = parse("1"), script = parse("<1>");
    const mzComStringC text = "text";
    const auto toTextAndBack = [&] { service().setString(node, text), service().setNumber(node, 1); };
    EXPECT_TRUE(staysRight(toTextAndBack, [&] {
        const double number = ask(&api::getNumber, node);
        return number == 1 || number == 0;
    }));
    EXPECT_TRUE(staysRight([&] { service().setVariant(script, 2); }, [&] { return ask(&api::isVariant, script); }));
}

TEST_F(nodes, aReaderSeesOnlyNeighboursThatANodeHasHad) {
    const metaNodeRef root = parse("R(1)"), lasting = child(root), other = parse("OTHER(7)");
    const auto addAndDelete = [&] { service().deleteTree(ask(&api::createChild, root, "K", 0)); };
    EXPECT_TRUE(staysRight(addAndDelete, [&] { return ask(&api::firstChild, root) != 0; }));

    const auto moveInAndDelete = [&] {
        const metaNodeRef moved = ask(&api::createChild, other, "K", -1);
        service().insertBefore(moved, lasting);
        service().deleteTree(moved);
    };
    EXPECT_TRUE(
        staysRight(moveInAndDelete, [&] { return !ask(&api::previousSibling, ask(&api::previousSibling, lasting)); }));

    const auto refill = [&] {
        service().deleteChildren(root);
        service().appendList(ask(&api::parseTree, "A(ONLY(B,C)),D"), root);
    };
    EXPECT_TRUE(staysRight(
        refill, [&] { return !ask(&api::nextSibling, ask(&api::firstChild, ask(&api::firstChild, root))); }));
}

TEST_F(nodes, aReaderNeverStraysIntoMemoryThatIsUsedAgain) {
    const metaNodeRef root = parse("R");
    const auto refill = [&] {
        service().deleteChildren(root);
        service().deleteTree(ask(&api::parseTree, R"(FOREIGN=7(FOREIGN="foreign"))"));
        service().appendList(ask(&api::parseTree, R"(OWN=1,OWN="own")"), root);
    };
    EXPECT_TRUE(staysRight(refill, [&] {
        for (metaNodeRef node = ask(&api::firstChild, root); node; node = ask(&api::nextSibling, node)) {
            const mzComStringC key = ask(&api::getKey, node), text = ask(&api::getString, node);
            const double number = ask(&api::getNumber, node);
            if ((key != "OWN" && key != "") || (text != "own" && text != "") || (number != 1 && number != 0))
                return false;
        }
        return true;
    }));
}

} // namespace
