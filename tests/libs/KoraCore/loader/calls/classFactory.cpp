#include "libs/KoraCore/loader/calls/classFactory.h"

#include "tests/libs/KoraCore/loader/fixtures.h"

namespace {

// Makes an error object that tells which creator ran, with the outer object as its inner error.
template<char Name>
mzResult createNamed(mzComDefaultClassFactory&, mzIUnknown* outer, mzComPtrT<mzIUnknown>& out) {
    out = makeException(std::string{Name}.c_str(), "", queryAs<mzIException>(outer));
    return mzOk;
}

mzComPtrT<mzIClassFactory> makeFactory() {
    auto* factory = new mzComDefaultClassFactory;
    factory->addCreator(iidFromName("test.b"), createNamed<'b'>);
    factory->addCreator(iidFromName("TEST.B"), createNamed<'x'>);
    factory->addCreator(iidFromName("test.a"), createNamed<'a'>);
    factory->addCreator(iidFromName("test.shared"), createNamed<'x'>);
    factory->addInstance(iidFromName("test.shared"), makeException("first", ""));
    factory->addInstance(iidFromName("test.shared"), makeException("second", ""));
    factory->addInstance(iidFromName("test.unlisted"), makeException("unlisted", ""));
    return factory;
}

struct classModuleS : mzComClassModule {
    void registerClasses() override {
        addClassFactory(makeFactory);
        addClassFactory([] { return mzComPtrT<mzIClassFactory>(); });
        addMarshallerEntry2(iidFromName("c"), iidFromName("3"));
        addMarshallerEntry(iidFromName("b"), iidFromName("2"));
        addMarshallerEntry(iidFromName("a"), countStart());
        addMarshallerEntry(iidFromName("A"), iidFromName("ignored"));
    }
    mzIIDS countStart() { return iidFromName(std::to_string(++starts).c_str()); }

    int starts = 0;
};

using classFactory = standInTestC;

} // namespace

TEST_F(classFactory, prefersAnInstanceAndKeepsWhatItWasGivenFirst) {
    const mzComPtrT<mzIClassFactory> factory = makeFactory();
    mzComPtrT<mzIUnknown> object;
    const std::pair<const char*, const char*> cases[] = {
        {"Test.A", "|a|"}, {"test.b", "|b|"}, {"test.unlisted", "|unlisted|"}, {"test.shared", "|first|"}};
    for (const auto& [name, made] : cases) {
        EXPECT_EQ(factory->createInstance(nullptr, iidFromName(name), object), mzOk);
        EXPECT_EQ(chainOf(object), made);
    }
    EXPECT_EQ(factory->createInstance(nullptr, iidFromName("test.c"), object), mzFailed);
    EXPECT_EQ(chainOf(object), "|first|");
}

TEST_F(classFactory, listsItsCreatorsInOrder) {
    const mzComPtrT<mzIClassFactory> factory = makeFactory();
    sinkS sink;
    EXPECT_EQ(factory->listClasses(&sink, nullptr), mzOk);
    EXPECT_THAT(sink.names, ElementsAre("test.a", "test.b", "test.shared"));
    EXPECT_EQ(sink.factory, factory.get());
    EXPECT_EQ(moduleFileOfAddressString(nullptr), "");
}

TEST_F(classFactory, aClassModuleRegistersAnewAtEveryStart) {
    classModuleS module;
    mzComPtrT<mzIException> made;
    for (const std::string start : {"1", "2"}) {
        standIn().stopServer();
        takeJournal();
        EXPECT_EQ(createInstance("test.a", mzIException::iid, made), mzFailed);

        standIn().startServer();
        EXPECT_THAT(takeJournal(),
                    ElementsAre("register mzIClassFactory", "marshaller entry a " + start, "marshaller entry b 2",
                                "marshaller entry2 c 3", "register mzIClassFactory"));
        EXPECT_EQ(createInstanceWithOuter(makeException("outer", "").get(), "test.a", mzIException::iid, made), mzOk);
        EXPECT_EQ(chainOf(made), "|a||outer|");
    }
    standIn().stopServer();
}

TEST_F(classFactory, aRegistrationThatFailedIsNotRevoked) {
    classModuleS module;
    standIn().stopServer();
    play("register");
    play("create mzISystemMarshaller");
    takeJournal();
    standIn().startServer();
    standIn().stopServer();
    EXPECT_THAT(takeJournal(), IsEmpty());
}
