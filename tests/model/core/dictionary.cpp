/*
 * Checks that a dictionary finds the first PAIR with the wanted key, passing over other nodes and
 * pairs without a key, and that writing a new pair's key creates its node.
 */
#include "model/core/dictionary.h"

#include "tests/model/core/shapes.h"

namespace {

TEST(dictionary, findsTheFirstPairThatHoldsTheWantedKey) {
    auto words = grow<metaObjDictTemplateC<metaObjTaggedT<metaObjStrC, "K">, metaObjTaggedT<metaObjStrC, "V">>>(
        "D(OTHER(K('a') V('0')) PAIR(V('1')) PAIR(K('a' MORE) V('2')) PAIR(K('a') V('3')))");
    EXPECT_EQ(words.getPair("a").getPairValue().getValue(), "2");
    EXPECT_FALSE(words.getPair("b").isPair());

    words.addPair().getPairKey().setValue("b");
    EXPECT_EQ(shapeOf(words.getPair("b")), "PAIR(K('b'))");
    EXPECT_EQ(words.getPairCount(), 4);
}

} // namespace
