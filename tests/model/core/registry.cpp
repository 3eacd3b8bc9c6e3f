/*
 * Checks that a method called on a plain view is answered by the class registered for the tag of
 * its node, and how the registry behind this numbers interfaces and creates prototypes. Each call
 * binds a prototype to the node for its duration, so the tests watch nested calls, exceptions and
 * threads. The figures at the top are registered once for the whole program, while tests that add
 * registrations take a new interface and restart the server to make them count.
 */
#include "model/core/registry.h"

#include "libs/KoraCore/loader/engine/serverState.h"
#include "tests/libs/KoraCadSystem/concurrently.h"
#include "tests/model/core/shapes.h"

namespace {

class figureC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;

    // An overriding class is reached through the virtual call on the bound prototype. A class that
    // inherits this body, such as dotC, comes back here on its prototype; the binding has to fail
    // then, or the call would never end, and the answer is -1.
    virtual double area() {
        if (metaObjectInterfaceBindingT<figureC> figure{*this}) return figure->area();
        return -1;
    }
};

class boxC : public figureC {
public:
    using figureC::figureC;
    static constexpr const char* classKey = "BOX";

    double getWidth() const { return getNumber<"W">(); }
    double getHeight() const { return getNumber<"H">(); }
    double area() override { return getWidth() * getHeight(); }
};
const bool boxRegistered = registerClass<boxC, figureC>();

// Overrides nothing.
class dotC : public figureC {
public:
    using figureC::figureC;
    static constexpr const char* classKey = "DOT";
};
const bool dotRegistered = registerClass<dotC, figureC>();

// Has the interface twice, and reads its own node after it has called its children.
class groupC : public dotC, public boxC {
public:
    using dotC::dotC;
    static constexpr const char* classKey = "GROUP";

    // A nested group runs on the same prototype as the outer one, so the outer node must be bound
    // again once the inner call returns. Otherwise TIMES would be read from the wrong node.
    double area() override {
        if (hasChild<"BROKEN">()) throw std::runtime_error("broken");
        double sum = 0;
        child<metaObjectC, "ITEMS">().forEachChild<figureC>([&](figureC& item) { sum += item.area(); });
        return sum * getOr<"TIMES">(1.0);
    }
};
// figureC occurs twice among the bases of groupC, so a direct conversion would be ambiguous; boxC
// is named as well.
const bool groupRegistered = registerClass<groupC, figureC, boxC>();

figureC* prototypeOf(const char* tag) { return metaObjectInterfacePtrT<figureC>::findPrototype(tag); }

// Says how many of its kind are alive.
template<int Number>
struct countedS : figureC {
    // All instantiations share this tag, so two of them compete for it when both are registered
    // with one interface.
    static constexpr const char* classKey = "COUNTED";
    // Atomic, because prototypes are also created on other threads.
    static inline std::atomic<int> alive = 0;

    countedS() { ++alive; }
    ~countedS() override { --alive; }
    double area() override { return Number; }
};

template<int Number>
constexpr metaHelperFactory counted = metaObjectInterfaceHelperC<countedS<Number>, figureC>::createHelper;

// Registrations stay for good, so a test that adds some takes an interface of its own.
int32_t newInterface() {
    static int made = 0;
    return getInterfaceIndex("interface " + std::to_string(++made));
}

// The stop is what drops the prototypes; it is preceded by a start.
void restartServer() {
    moduleServerStart();
    moduleServerStop();
}

} // namespace

TEST(dispatch, aPlainViewAnswersAsTheClassOfItsTag) {
    // Tags are compared with their case, and a text node has no tag even if it reads BOX. In the
    // last case the inner group gives 6 * 10 = 60, the box beside it adds 1, and the outer group
    // doubles 61 to 122.
    const std::pair<const char*, double> cases[] = {
        {"BOX(W(2) H(3))", 6},
        {"DOT", -1},
        {"box(W(2) H(3))", -1},
        {"'BOX'", -1},
        {"GROUP(ITEMS(GROUP(ITEMS(BOX(W(2) H(3))) TIMES(10)) BOX(W(1) H(1))) TIMES(2))", 122},
    };
    for (const auto& [shape, area] : cases) EXPECT_EQ(grow<figureC>(shape).area(), area) << shape;
    EXPECT_EQ(figureC().area(), -1);
    EXPECT_TRUE(boxRegistered && dotRegistered && groupRegistered);
}

// The exception passes through two nested calls on the same prototype, and both have to undo their
// binding.
TEST(dispatch, anExceptionLeavesThePrototypeUnbound) {
    EXPECT_THROW(grow<figureC>("GROUP(ITEMS(GROUP(BROKEN)))").area(), std::runtime_error);
    EXPECT_FALSE(prototypeOf("GROUP")->isValid());
}

TEST(dispatch, everyThreadHasItsOwnPrototype) {
    const figureC* own = prototypeOf("BOX");
    EXPECT_EQ(prototypeOf("BOX"), own);
    std::atomic<int> threads = 0;
    concurrently(4, [&] {
        EXPECT_NE(prototypeOf("BOX"), own);
        auto box = grow<figureC>("BOX(W(2))");
        // Every thread gets a height of its own, so a prototype shared between threads would
        // sooner or later show the area of another thread's box.
        const int height = ++threads;
        box.setInt<"H">(height);
        for (int i = 0; i < 500; ++i) ASSERT_EQ(box.area(), 2 * height);
    });
}

TEST(registry, numbersInterfacesByTheirExactNames) {
    const int32_t index = newInterface();
    EXPECT_EQ(newInterface(), index + 1);
    // After the second new interface the highest number is index + 1, so index + 2 is the first
    // one out of range.
    EXPECT_FALSE(addInterfaceHelper(-1, counted<1>) || addInterfaceHelper(index + 2, counted<1>));
    EXPECT_EQ(getInterfacePrototype(index, "BOX"), nullptr);
    EXPECT_EQ(getInterfaceIndex("metaObjectC"), interfaceIndex<metaObjectC>());
    EXPECT_NE(getInterfaceIndex("metaobjectc"), interfaceIndex<metaObjectC>());
}

TEST(registry, aStopDropsThePrototypesAndLetsLaterRegistrationsIn) {
    const int32_t index = newInterface();
    const auto answer = [&] {
        auto* prototype = static_cast<figureC*>(getInterfacePrototype(index, "COUNTED"));
        return prototype ? prototype->area() : 0;
    };
    EXPECT_EQ(answer(), 0);
    EXPECT_TRUE(addInterfaceHelper(index, counted<1>) && addInterfaceHelper(index, counted<2>));
    // The look-up before has already settled what this interface offers. The new registrations are
    // accepted but stay without effect until the server stops.
    EXPECT_EQ(answer(), 0);

    restartServer();
    // Of two registrations for the same tag the later one wins.
    EXPECT_EQ(answer(), 2);
    // The other thread creates a second prototype, which outlives that thread and is only
    // destroyed by the next stop.
    concurrently(1, answer);
    EXPECT_EQ(countedS<2>::alive, 2);
    restartServer();
    EXPECT_EQ(countedS<2>::alive, 0);
}

TEST(registry, aLookUpFindsItsClassWhileTheServerKeepsStopping) {
    std::atomic<int> threads = 0;
    std::atomic<bool> stopping = true;
    concurrently(3, [&] {
        // Whichever thread counts first does the restarts; it then clears the flag, so it skips
        // the loop below and releases the others.
        if (++threads == 1) {
            for (int i = 0; i < 50; ++i) restartServer();
            stopping = false;
        }
        // The pause lets the stop, which yields to readers, have the lock.
        for (; stopping; std::this_thread::sleep_for(std::chrono::microseconds(20)))
            ASSERT_NE(prototypeOf("BOX"), nullptr);
    });
}
