#include "libs/KoraCore/loader/proxy/proxyFactory.h"

#include "libs/KoraCadSystem/atExit.h"
#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

proxyFactoryC& registry() { return *proxyFactoryC::instance(); }

struct middleS : proxyClassT<middleS> {
    static constexpr namesS names{"middleS"};
};

struct plainS : proxyClassT<plainS, middleS> {
    static constexpr namesS names{"plainS", "Test.Plain"};
    static inline int registrations = 0;

    static void onRegistered() { ++registrations; }
};

struct singleS : proxyClassT<singleS> {
    static constexpr namesS names{"singleS", "test.single", classSingleInstance};
    static inline std::atomic<int> alive = 0;

    singleS() {
        ++alive;
        platform::sleep(2);
    }
    ~singleS() override {
        if (usesRegistry) registry().hasClass("singleS");
        --alive;
    }

    bool usesRegistry = false;
};

struct refusingS : proxyClassT<refusingS> {
    static constexpr namesS names{"refusingS", "test.refusing"};

    refusingS() { throw std::runtime_error("refused"); }
};

struct lateS : proxyClassT<lateS> {
    static constexpr namesS names{"lateS", "test.late"};
};

const proxyAutoRegisterT<plainS> plainRegistration;
const proxyAutoRegisterT<singleS> singleRegistration;
const proxyAutoRegisterT<refusingS> refusingRegistration;

// A record such as proxyClassT does not make.
proxyClassDescriptor recordOf(const char* name, const char* publicName, proxyObjectC* (*factory)()) {
    return {name, nullptr, nullptr, nullptr, publicName, classSingleInstance, factory};
}

mzComPtrT<mzIDispatch> create(const char* name) { return mzIDispatchC(name).object(); }

using proxyFactory = standInTestC;

// A registry of its own, whose class object is the listener that was linked last.
class classObject : public standInTestC {
protected:
    proxyFactoryC own;
    mzIClassFactory& face = dynamic_cast<mzIClassFactory&>(*moduleServerState().tail);
    sinkS sink;
    uint32_t counter = 0;
};

} // namespace

TEST_F(proxyFactory, theEngineCreatesByPublicNameInAnyCase) {
    const mzComPtrT<mzIDispatch> first = create("test.plain"), second = create("TEST.PLAIN");
    ASSERT_TRUE(first && second);
    EXPECT_NE(first, second);
    EXPECT_EQ(referencesOf(first), 1u);
    EXPECT_EQ(static_cast<proxyObjectC*>(first.get())->className(), "plainS");
    EXPECT_FALSE(create("plainS"));

    mzComPtrC object;
    EXPECT_EQ(createInstanceWithOuter(first.get(), plainS::classId(), mzIDispatch::iid, object), mzFailed);
}

TEST_F(proxyFactory, aClassThatYieldsNoObjectAnswersOne) {
    static const proxyClassDescriptor barren = recordOf("barren", "test.barren", []() -> proxyObjectC* { return {}; });
    registry().addClass(barren);
    for (const char* name : {"test.barren", "test.refusing"}) {
        mzComPtrT<mzIUnknown> object;
        EXPECT_EQ(callEngine(&mzIComEngineFactory::create, nullptr, iidFromName(name), object), mzFailed) << name;
    }
}

TEST_F(proxyFactory, findsPublicNamesFirstThenExactClassNames) {
    static const proxyClassDescriptor shadowed = recordOf("test.plain", nullptr, nullptr);
    registry().addClass(shadowed);
    EXPECT_EQ(registry().findClass("test.plain"), &plainS::staticClassInfo());
    EXPECT_EQ(registry().findClass("plainS"), &plainS::staticClassInfo());
    EXPECT_FALSE(registry().hasClass("PLAINS"));
    for (const char* name : {"middleS", "proxyObjectC", "vbsProxyModuleC", "cppProxyModuleC"}) {
        EXPECT_TRUE(registry().hasClass(name));
        EXPECT_FALSE(registry().isCreatable(name));
        EXPECT_FALSE(registry().createInstance(name));
    }
    EXPECT_TRUE(registry().isCreatable("plainS"));
    EXPECT_EQ(registry().createInstance("plainS")->className(), "plainS");
    EXPECT_FALSE(registry().createInstance("unknown"));

    mzComStringC name;
    EXPECT_TRUE(registry().classNameOf("TEST.PLAIN", name));
    EXPECT_FALSE(registry().classNameOf("singleS", name));
    EXPECT_EQ(name, "plainS");
}

TEST_F(proxyFactory, knowsDirectAndIndirectBases) {
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"plainS", "middleS", true},  {"plainS", "proxyObjectC", true}, {"plainS", "plainS", false},
        {"middleS", "plainS", false}, {"plainS", "MIDDLES", false},     {"test.plain", "middleS", false},
    };
    for (const auto& [name, base, derived] : cases) EXPECT_EQ(registry().isDerivedFrom(name, base), derived);
}

TEST_F(proxyFactory, enumeratesInOrderAndWithoutItsLock) {
    std::vector<std::string> names;
    registry().enumerateClasses(nullptr);
    registry().enumerateClasses([&](const proxyClassDescriptor& record) {
        registry().addClass(record);
        names.push_back(record.name);
    });
    EXPECT_THAT(names, testing::IsSupersetOf({"middleS", "plainS", "singleS"}));
    EXPECT_TRUE(std::is_sorted(names.begin(), names.end()));
}

TEST_F(proxyFactory, servesOnlyWhileTheServerRunsButKeepsItsRecords) {
    const int registrations = plainS::registrations;
    standIn().stopServer();
    EXPECT_FALSE(create("test.plain"));
    EXPECT_TRUE(registry().hasClass("test.plain"));
    standIn().startServer();
    EXPECT_TRUE(create("test.plain"));
    EXPECT_THAT(takeJournal(), ElementsAre("revoke", "register mzIClassFactory"));
    EXPECT_EQ(plainS::registrations, registrations + 1);
}

TEST_F(proxyFactory, theEngineLearnsOfAClassThatIsRegisteredAfterItsListing) {
    EXPECT_TRUE(create("test.plain"));
    const proxyAutoRegisterT<lateS> registration;
    EXPECT_TRUE(create("test.late"));
}

TEST_F(proxyFactory, threadsShareOneSingleInstanceUntilTheServerStops) {
    concurrently(4, [] {
        const mzComPtrT<mzIDispatch> first = create("test.single");
        EXPECT_EQ(create("TEST.SINGLE"), first);
    });
    EXPECT_EQ(singleS::alive, 1);

    static_cast<singleS*>(create("test.single").get())->usesRegistry = true;
    standIn().stopServer();
    EXPECT_EQ(singleS::alive, 0);
    standIn().startServer();
    EXPECT_TRUE(create("test.single"));
}

TEST_F(classObject, listsThePublicNamesFoldedAndCut) {
    const std::string longName = "test." + std::string(30, 'x');
    const proxyClassDescriptor record = recordOf("long", longName.c_str(), plainS::staticClassInfo().factory);
    own.addClass(record);
    own.addClass(plainS::staticClassInfo());
    EXPECT_EQ(face.listClasses(&sink, &counter), mzOk);
    EXPECT_THAT(sink.names, ElementsAre("test.plain", longName.substr(0, 31)));
    EXPECT_EQ(sink.factory, &face);
}

TEST_F(classObject, raisesTheCounterForEveryRecordUntilItIsRevoked) {
    face.listClasses(&sink, &counter);
    own.addClass(middleS::staticClassInfo());
    EXPECT_EQ(counter, 2u);

    standIn().stopServer();
    own.addClass(middleS::staticClassInfo());
    face.listClasses(&sink, &counter);
    own.addClass(middleS::staticClassInfo());
    EXPECT_EQ(counter, 2u);
}

TEST_F(classObject, leavesTheOutPointerAloneWhenItRefuses) {
    const proxyClassDescriptor abstract = recordOf("abstract", "test.abstract", nullptr);
    own.addClass(abstract);
    own.addClass(plainS::staticClassInfo());
    mzComPtrT<mzIUnknown> out = makeException("kept", "");
    for (const mzIIDS& id : {iidFromBytes("test.plain", 10), iidFromName("plainS"), iidFromName("test.abstract")})
        EXPECT_EQ(face.createInstance(nullptr, id, out), mzFailed);
    EXPECT_EQ(face.queryInterface(mzIDispatch::iid, out), mzFailed);
    EXPECT_EQ(chainOf(out), "|kept|");
}

TEST(proxyFactoryDeathTest, revokesItselfBeforeTheEngineIsLetGoAtExit) {
    useFreshProcess();
    const auto exitWhileRunning = [] {
        mzComInit(0);
        standIn().startServer();
        create("test.single");
        setLastException(makeException("left", "over"));
        takeJournal();
        const auto report = [] {
            for (const std::string& line : takeJournal()) std::fprintf(stderr, "%s;", line.c_str());
            std::fprintf(stderr, "%d alive;", singleS::alive.load());
        };
        for (const int32_t priority : {-17999, -18001, -30001}) registerAtExit(report, priority);
        std::exit(0);
    };
    EXPECT_EXIT(exitWhileRunning(), testing::ExitedWithCode(0), "1 alive;revoke;0 alive;detach;uninit;0 alive;$");
}
