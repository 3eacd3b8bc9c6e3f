#include "libs/KoraCore/loader/proxy/tearOff.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

struct paddingS {
    virtual ~paddingS() = default;
    int64_t filler = 0;
};

// Its part that is a proxy object does not lie at its own address.
class shiftedC : public paddingS, public proxyClassT<shiftedC, holderC> {
public:
    static constexpr namesS names{"shiftedC"};
    shiftedC() : proxyClassT(0) {}
};

class tearOff : public standInTestC {
protected:
    mzComPtrT<shiftedC> object = make<shiftedC>();
};

mzComPtrT<mzIWeakRef> weakRefOf(const mzComPtrT<mzIWeakReferable>& referable) {
    mzComPtrT<mzIWeakRef> weak;
    EXPECT_EQ(referable->getWeakRef(weak), mzOk);
    return weak;
}

} // namespace

TEST_F(tearOff, isNewForEveryQueryAndCountsOnItsOwner) {
    {
        const mzComPtrT<mzIThreadAffinity> first = object;
        const mzComPtrT<mzIThreadAffinity> second = queryAs<mzIThreadAffinity>(first.get());
        EXPECT_NE(first, second);
        EXPECT_EQ(referencesOf(first), 3u);
        EXPECT_EQ(mzComPtrT<mzIUnknown>(second), object);
    }
    EXPECT_EQ(referencesOf(object), 1u);
}

TEST_F(tearOff, keepsItsOwnerAlive) {
    const mzComPtrT<mzIComNativePointer> native = object;
    object.reset();
    mzComStringC name;
    EXPECT_EQ(native->getClassName(name), mzOk);
    EXPECT_EQ(name, "shiftedC");
}

TEST_F(tearOff, givesTheNativePointerOnlyToItsOwnModule) {
    const mzComPtrT<mzIComNativePointer> native = object;
    const char foreignMarker = 0;
    void* pointer = this;
    EXPECT_EQ(native->getNativePointer("shiftedC", &foreignMarker, pointer), mzFailed);
    EXPECT_EQ(pointer, this);

    const std::pair<const char*, void*> cases[] = {
        {"shiftedC", object.get()},
        {"holderC", static_cast<holderC*>(object.get())},
        {"proxyObjectC", static_cast<proxyObjectC*>(object.get())},
        {"HOLDERC", nullptr},
    };
    for (const auto& [name, expected] : cases) {
        EXPECT_EQ(native->getNativePointer(name, &nativePointerMarker, pointer), expected ? mzOk : mzFailed);
        EXPECT_EQ(pointer, expected) << name;
    }
}

TEST_F(tearOff, logsRemoteConnections) {
    const mzComPtrT<mzIComExternalConnection> connection = object;
    logFrom(logInfo);
    EXPECT_EQ(connection->addRemoteConnection(iidFromName("one")), mzOk);
    EXPECT_EQ(connection->releaseRemoteConnection(iidFromBytes("\x02", 1), {}), mzOk);
    EXPECT_THAT(logged(), ElementsAre("10000 called on shiftedC for channel 0000:one",
                                      "10000 called on shiftedC for channel 0001:02"));
}

TEST_F(tearOff, theWeakReferenceResolvesWhileItsTearOffLives) {
    mzComPtrT<mzIWeakReferable> referable = object;
    const mzComPtrT<mzIWeakRef> weak = weakRefOf(referable);
    EXPECT_EQ(weakRefOf(referable), weak);
    EXPECT_NE(weakRefOf(object), weak);
    EXPECT_EQ(referencesOf(object), 2u);

    mzComPtrT<mzIUnknown> resolved;
    EXPECT_EQ(weak->resolve(resolved), mzOk);
    EXPECT_EQ(resolved, object);

    referable.reset();
    EXPECT_EQ(weak->resolve(resolved), mzFailed);
    EXPECT_FALSE(resolved);
}

TEST_F(tearOff, resolvingNeverMeetsAnObjectThatTheLastReleaseHasFreed) {
    for (int round = 0; round < 200; ++round) {
        mzComPtrT<mzIWeakReferable> lastHold = make<holderC>(round);
        const mzComPtrT<mzIWeakRef> weak = weakRefOf(lastHold);
        std::atomic<bool> resolving = false;
        const std::jthread resolver([&] {
            for (;; resolving = true) {
                mzComPtrT<mzIUnknown> resolved;
                if (weak->resolve(resolved) != mzOk) return;
                EXPECT_EQ(static_cast<holderC*>(resolved.get())->held, round);
            }
        });
        while (!resolving) std::this_thread::yield();
        lastHold.reset();
    }
}

TEST_F(tearOff, anOuterObjectCountsAndAnswersForAllButTheFrameworksInterfaces) {
    const mzComPtrT<mzIException> outer = makeException("", "");
    const auto inner = make<proxyObjectC>(outer);
    EXPECT_EQ(referencesOf(inner), 1u);
    EXPECT_EQ(referencesOf(outer), 3u);

    EXPECT_EQ(mzComPtrT<mzIDispatch>(inner), inner);
    EXPECT_EQ(mzComPtrT<mzIUnknown>(inner), outer);
    EXPECT_EQ(mzComPtrT<mzIException>(inner), outer);
    EXPECT_EQ(mzComVariantC(inner.get()), outer);

    const mzComPtrT<mzIWeakReferable> referable = inner;
    mzComPtrT<mzIUnknown> resolved;
    weakRefOf(referable)->resolve(resolved);
    EXPECT_EQ(resolved, outer);
    EXPECT_EQ(mzComPtrT<mzIUnknown>(referable), outer);
}

TEST_F(tearOff, anUnknownInterfaceLeavesTheOutPointerAlone) {
    mzComPtrC out = object;
    EXPECT_EQ(object->queryInterface(mzIException::iid, out), mzFailed);
    EXPECT_EQ(out, object);
}
