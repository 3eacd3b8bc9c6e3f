#include "libs/KoraCore/loader/engine/refCounted.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

// Tells of its end, during which it lends itself out.
struct mortalS : mzComObjectT<mzIComObjectStub> {
    explicit mortalS(std::string& events) : events(events) {}
    ~mortalS() override {
        const mzComPtrT<mzIComObjectStub> lent = this;
        events += "destroyed;";
    }
    void onFinalRelease() override { events += "final;"; }
    mzResult control(uint32_t value) override { return value; }

    std::string& events;
};

} // namespace

TEST(interfacePointer, ownsOneReference) {
    const mzComPtrT<mzIException> first = makeException("", ""), second = makeException("", "");
    mzComPtrT<mzIException> held = first;
    EXPECT_EQ(referencesOf(first), 2u);
    EXPECT_EQ(held, first);
    EXPECT_EQ(held.getInterface(), first.get());

    held = std::as_const(held);
    held = first.get();
    EXPECT_EQ(referencesOf(first), 2u);

    held = second;
    EXPECT_NE(held, first);
    EXPECT_EQ(referencesOf(first), 1u);

    mzComPtrC moved = std::move(held);
    EXPECT_EQ(moved.getInterface(), second.get());
    EXPECT_EQ(referencesOf(second), 2u);
    moved.reset();
    EXPECT_FALSE(moved);
    EXPECT_EQ(referencesOf(second), 1u);
}

TEST(interfacePointer, isEmptyAfterAQueryThatFails) {
    const mzComPtrT<mzIException> error = makeException("", "");
    EXPECT_FALSE(mzComPtrT<mzIDispatch>(error));
    EXPECT_FALSE(mzComPtrT<mzIUnknown>(mzComPtrT<mzIException>()));

    mzComPtrT<mzIException> held = makeException("", "");
    EXPECT_EQ(held.query(held.get()), mzOk);
    EXPECT_EQ(referencesOf(held), 1u);
    EXPECT_EQ(held.query(make<proxyObjectC>().get()), mzFailed);
    EXPECT_FALSE(held);
}

TEST(interfacePointer, losesNoReferenceWhenThreadsAssignAndResetIt) {
    const mzComPtrT<mzIException> first = makeException("", ""), second = makeException("", "");
    mzComPtrT<mzIException> shared;
    concurrently(4, [&] {
        for (int i = 0; i < 2000; ++i) {
            shared = first;
            shared = second;
            shared.reset();
        }
    });
    shared.reset();
    EXPECT_EQ(referencesOf(first), 1u);
    EXPECT_EQ(referencesOf(second), 1u);
}

TEST(countedBase, endsOnceWithItsLastReference) {
    std::string events;
    auto* object = new mortalS(events);
    EXPECT_EQ(object->addRef(), 1u);
    EXPECT_EQ(object->releaseReference(true), 0u);
    EXPECT_EQ(object->addRef(), 1u);
    EXPECT_EQ(events, "");
    EXPECT_EQ(object->release(), 0u);
    EXPECT_EQ(events, "final;destroyed;");
}

TEST(countedBase, answersItsInterfacesAndHasOneIdentity) {
    std::string events;
    auto* object = new mortalS(events);
    const mzComPtrT<mzIComObjectStub> face = object;
    EXPECT_EQ(queryAs<mzIUnknown>(face.get()).get(), object->getControllingUnknown());
    EXPECT_EQ(callInterface(object->getControllingUnknown(), &mzIComObjectStub::control, 7u), 7u);
    EXPECT_EQ(callInterface(face.get(), &mzIComEngineFactory::revoke, 7u), mzFailed);

    mzComPtrC out = face;
    EXPECT_EQ(face->queryInterface(mzIDispatch::iid, out), mzFailed);
    EXPECT_FALSE(out);
}

TEST(countedBase, leavesCountingAndAnsweringToItsOuterObject) {
    const mzComPtrT<mzIException> outer = makeException("", "");
    std::string events;
    mortalS inner(events);
    EXPECT_FALSE(inner.isAggregated());
    EXPECT_TRUE(inner.setOuter(outer.get()));
    EXPECT_FALSE(inner.setOuter(makeException("", "").get()));
    EXPECT_TRUE(inner.isAggregated());

    const mzComPtrT<mzIComObjectStub> face = &inner;
    EXPECT_EQ(referencesOf(outer), 2u);
    EXPECT_EQ(mzComPtrT<mzIUnknown>(face), outer);
    EXPECT_EQ(mzComPtrT<mzIException>(face), outer);
}
