// The roads of the document model, each beside the same work on the same data in pugixml, and dispatch by tag beside
// a virtual call.

#include "bench/allocations.h"
#include "model/core/lists.h"
#include "model/core/registry.h"

#include <pugixml.hpp>

#include <array>

namespace {

// Times small jobs on the model's trees and pairs most of them with the same job in pugixml. Each
// benchmark builds its tree first and hands `repeat` a lambda whose result depends on the work.
// `sample` gives both sides the same numbers, such as 12.7 + 3 / 3.0 = 13.7 for index 3. The text
// benchmarks share the two `itemTree` builders, and the last pair calls one operation through a
// binding and through a virtual function.
constexpr double sample(int index) { return 12.7 + index / 3.0; }

// The base version of `corners` serves objects whose static class says nothing about their tag: it
// asks for a binding and forwards to the class found. Without a binding the answer is 0.
class shapeC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    virtual int32_t corners() {
        if (metaObjectInterfaceBindingT<shapeC> shape{*this}) return shape->corners();
        return 0;
    }
};

template<keyS Key>
class taggedT : public shapeC {
public:
    using shapeC::shapeC;
    // A template parameter object has static storage, so this pointer stays good for the whole
    // run.
    static constexpr const char* classKey = Key.text;

    // A compile-time constant that is at least 1, so the body costs next to nothing and the result
    // differs from the 0 of an unbound shape.
    int32_t corners() override { return sizeof(Key); }
};

// One field of four, the third

constexpr const char* fieldKeys[] = {"START", "END", "RAD", "ANGLE"};

metaObjectC fourFields() {
    metaObjectC arc = metaObjectC::createNew("ARC");
    for (const char* key : fieldKeys) arc.setField<double>(key, sample(1));
    return arc;
}

pugi::xml_node fourFields(pugi::xml_document& document) {
    pugi::xml_node arc = document.append_child("ARC");
    for (const char* key : fieldKeys) arc.append_child(key).text().set(sample(1));
    return arc;
}

void readField(benchmark::State& state) {
    const metaObjectC arc = fourFields();
    repeat(state, [&] { return arc.getNumber<"RAD">(); });
}
BENCHMARK(readField);

void readFieldPugixml(benchmark::State& state) {
    pugi::xml_document document;
    const pugi::xml_node arc = fourFields(document);
    // `child` compares names from the first child on, so it passes START and END before RAD;
    // `as_double` then converts the text anew on each call.
    repeat(state, [&] { return arc.child("RAD").text().as_double(); });
}
BENCHMARK(readFieldPugixml);

void writeField(benchmark::State& state) {
    metaObjectC arc = fourFields();
    int round = 0;
    repeat(state, [&] {
        // The number changes with every write, so none stores what is already there. Round 99
        // writes sample(99) = 45.7 and round 100 starts over with sample(0) = 12.7.
        arc.setNumber<"RAD">(sample(++round % 100));
        return round;
    });
}
BENCHMARK(writeField);

void writeFieldPugixml(benchmark::State& state) {
    pugi::xml_document document;
    const pugi::xml_node arc = fourFields(document);
    int round = 0;
    repeat(state, [&] { return arc.child("RAD").text().set(sample(++round % 100)); });
}
BENCHMARK(writeFieldPugixml);

// The sum of a list's numbers by index. Each round begins without an index, which pugixml's user has to make.

void loopByIndex(benchmark::State& state) {
    metaObjectC tree = metaObjectC::createNew("LIST");
    for (int i = 0; i < state.range(); ++i) metaObjDoubleC(tree.createChild("ITEM")).setValue(sample(i));
    repeat(state, [&] {
        // The view is made inside the round on purpose: one made outside could carry its index
        // over to the next round.
        const auto list = viewAs<metaObjListObjectCommonBaseTemplateC<metaObjDoubleC>>(tree);
        double sum = 0;
        for (int32_t i = 0, count = list.count(); i < count; ++i) sum += list.getAt(i).getValue();
        return sum;
    });
}
BENCHMARK(loopByIndex)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

void loopByIndexPugixml(benchmark::State& state) {
    pugi::xml_document document;
    pugi::xml_node tree = document.append_child("LIST");
    for (int i = 0; i < state.range(); ++i) tree.append_child("ITEM").text().set(sample(i));
    repeat(state, [&] {
        // Children in pugixml are linked siblings without access by position. Copying the handles
        // once costs one walk and spares a walk for every `list[i]`.
        const std::vector<pugi::xml_node> list(tree.begin(), tree.end());
        double sum = 0;
        for (std::size_t i = 0; i < list.size(); ++i) sum += list[i].text().as_double();
        return sum;
    });
}
BENCHMARK(loopByIndexPugixml)->Arg(100'000)->Unit(benchmark::kMillisecond);

// A tree of that many nodes is written as text, read back and dropped. That is less work for pugixml: it keeps numbers
// as text, where the model converts them both ways, and has no storages to look for.

constexpr int nodesPerItem = 5;

std::string nameOf(int index) { return "item " + std::to_string(index); }

metaObjectC itemTree(int64_t nodes) {
    metaObjectC tree = metaObjectC::createNew("LIST");
    // The root is not counted and a remainder is dropped: 100'000 nodes give 20'000 items.
    for (int i = 0; i < nodes / nodesPerItem; ++i) {
        metaObjectC item(tree.createChild("ITEM"));
        item.setString<"NAME">(nameOf(i).c_str());
        item.setNumber<"RAD">(sample(i));
    }
    return tree;
}

void roundTrip(benchmark::State& state, const char* storage) {
    metaObjectC tree = itemTree(state.range());
    // The storage is added once, before the timing, as an empty child of the root; a null name
    // leaves the tree plain.
    if (storage) tree.createChild(storage);
    repeat(state, [&] {
        const mzComStringC text = tree.toString();
        state.counters["characters"] = text.length();
        // The tree that was read is a temporary, so its deletion falls within the round.
        return metaObjectC::readFromString(text).isValid();
    });
}
BENCHMARK_CAPTURE(roundTrip, plain, nullptr)->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(roundTrip, withChecksum, "MOCRC")->Arg(1'000'000)->Unit(benchmark::kMillisecond);

// The service alone. The rest of the plain round trip is the two walks that look for custom storages.
void roundTripWithoutPasses(benchmark::State& state) {
    const metaObjectC tree = itemTree(state.range());
    repeat(state, [&] { return metaObjectC(parseTree(tree.getNode().treeText()), true).isValid(); });
}
BENCHMARK(roundTripWithoutPasses)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

pugi::xml_node itemTree(int64_t nodes, pugi::xml_document& document) {
    pugi::xml_node tree = document.append_child("LIST");
    // Here an item is five nodes: ITEM, NAME and RAD, and a text node under each of the last two.
    for (int i = 0; i < nodes / nodesPerItem; ++i) {
        pugi::xml_node item = tree.append_child("ITEM");
        item.append_child("NAME").text().set(nameOf(i).c_str());
        item.append_child("RAD").text().set(sample(i));
    }
    return tree;
}

std::string textOf(const pugi::xml_document& document) {
    struct writerS : pugi::xml_writer {
        // pugixml hands the text over in pieces that need not end in a zero, so the size has to be
        // passed on.
        void write(const void* data, size_t size) override { text.append(static_cast<const char*>(data), size); }
        std::string text;
    } writer;
    document.save(writer, "", pugi::format_raw);
    // A member of a local object is not moved by itself on return; without `std::move` the whole
    // text would be copied.
    return std::move(writer.text);
}

void roundTripPugixml(benchmark::State& state) {
    pugi::xml_document document;
    itemTree(state.range(), document);
    repeat(state, [&] {
        const std::string text = textOf(document);
        state.counters["characters"] = double(text.size());
        return bool(pugi::xml_document().load_buffer(text.data(), text.size()));
    });
}
BENCHMARK(roundTripPugixml)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

// The same work on both sides: every number is set before the round trip and read after it.

void numbersThroughText(benchmark::State& state) {
    const metaObjectC tree = itemTree(state.range());
    repeat(state, [&] {
        int index = 0;
        // `index` starts at 0 in every round, so the rounds write the same numbers and arrive at
        // the same sum. The items are handles: what is set on them is in the tree when `toString`
        // runs.
        tree.forEachChild<metaObjectC>([&](metaObjectC& item) { item.setNumber<"RAD">(sample(index++)); });
        const metaObjectC read = metaObjectC::readFromString(tree.toString());
        double sum = 0;
        read.forEachChild<metaObjectC>([&](metaObjectC& item) { sum += item.getNumber<"RAD">(); });
        return state.counters["sum"] = sum;
    });
}
BENCHMARK(numbersThroughText)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

void numbersThroughTextPugixml(benchmark::State& state) {
    pugi::xml_document document;
    const pugi::xml_node tree = itemTree(state.range(), document);
    repeat(state, [&] {
        int index = 0;
        for (const pugi::xml_node item : tree) item.child("RAD").text().set(sample(index++));
        const std::string text = textOf(document);
        pugi::xml_document read;
        read.load_buffer(text.data(), text.size());
        double sum = 0;
        // `save` puts an XML declaration first, but the default parsing options leave it out of
        // the document, so the first child is LIST.
        for (const pugi::xml_node item : read.first_child()) sum += item.child("RAD").text().as_double();
        return state.counters["sum"] = sum;
    });
}
BENCHMARK(numbersThroughTextPugixml)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

// An operation of an interface, on each of its eight classes in turn

template<keyS... Keys>
struct shapesT {
    // The fold stops at the first class that cannot be registered. A static member of a template
    // is only instantiated where it is used, so the test in `dispatchByTag` is also what makes the
    // registration happen.
    static inline const bool registered = (registerClass<taggedT<Keys>, shapeC>() && ...);

    // These are `shapeC` objects that differ in the key of their node alone, so `corners` has to
    // go through the binding. Those in `typed` are of the derived classes, where the virtual call
    // suffices.
    std::array<shapeC, sizeof...(Keys)> plain{shapeC(createKeyedNode(Keys.text), true)...};
    std::array<std::unique_ptr<shapeC>, sizeof...(Keys)> typed{std::make_unique<taggedT<Keys>>()...};
};
using shapesS = shapesT<"ARC", "CIRCLE", "ELLIPSE", "ELLIPSEARC", "ICRV2D", "LINE", "SPOINT", "TEXT">;

void dispatchByTag(benchmark::State& state) {
    shapesS shapes;
    // Stops before any timing if registration failed or the first shape is not bound, since the
    // loop would then measure the short way to 0.
    if (!shapesS::registered || shapes.plain[0].corners() != shapes.typed[0]->corners()) std::abort();
    std::size_t round = 0;
    // With eight shapes the index runs 1, 2, ... 7, 0, so consecutive calls go to different
    // classes.
    repeat(state, [&] { return shapes.plain[++round % shapes.plain.size()].corners(); });
}
// Each thread makes its own shapes, so a slower call with four threads points to what the lookup
// shares.
BENCHMARK(dispatchByTag)->Threads(1)->Threads(4);

void virtualCall(benchmark::State& state) {
    const shapesS shapes;
    std::size_t round = 0;
    repeat(state, [&] { return shapes.typed[++round % shapes.typed.size()]->corners(); });
}
BENCHMARK(virtualCall);

} // namespace
