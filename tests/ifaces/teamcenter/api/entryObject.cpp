#include "ifaces/teamcenter/apps/KoraTeamcenter/session/stubContainer.h"
#include "libs/KoraCadSystem/threads.h"
#include "tests/ifaces/teamcenter/api/fixtures.h"

#include <mutex>

using Teamcenter::control;

namespace {

class entryObject : public teamcenterTestC {
protected:
    void connect() { api->connect("alice", "wonderland", "", "", "", host); }

    const mzComPtrT<prx_TcAPI> api = make<prx_TcAPI>();
};

struct checkingStubS : prx_TcStubProxyBase {
    using prx_TcStubProxyBase::checkPartialErrors;
    using prx_TcStubProxyBase::prx_TcStubProxyBase;
    void reload() override {}
};

// Has the only reference to a logged-in entry object.
class scriptC : public proxyClassT<scriptC> {
public:
    static constexpr namesS names{"scriptC"};
    static const proxyMethodEntry members[];

    scriptC() { api_->connect("alice", "wonderland", "", "", "", host); }
    mzComPtrT<mzIDispatch> sessionService() const {
        return mzIDispatchC(api_->getStubContainer()).getPropertyObject("SessionService").object();
    }
    mzComPtrT<mzIDispatch> user() const { return call(api_, "getLoggedInUser").value.toIDispatchC().object(); }
    void letGo() { api_.reset(); }

private:
    mzComPtrT<prx_TcAPI> api_ = make<prx_TcAPI>();
};

const proxyMethodEntry scriptC::members[] = {method<&scriptC::letGo>("letGo"), {}};

} // namespace

TEST_F(entryObject, countsCompletedLoginsAndHasAConnectionOnlyBetweenLoginAndLogout) {
    const auto state = [&] { return std::tuple(api->getSessionNumber(), api->isConnected(), !!api->getConnection()); };
    EXPECT_EQ(state(), std::tuple(-1, false, false));
    connect();
    connect();
    EXPECT_EQ(state(), std::tuple(0, true, true));
    api->logout();
    EXPECT_EQ(state(), std::tuple(0, false, false));
    EXPECT_FALSE(api->getUser());
    failureOf([&] { api->connect("alice", "guess", "", "", "", host); });
    EXPECT_EQ(state(), std::tuple(0, false, false));
    connect();
    EXPECT_EQ(state(), std::tuple(1, true, true));
}

TEST_F(entryObject, theContainerHandsOutNoStubAfterALogout) {
    connect();
    api->logout();
    EXPECT_EQ(failureOf([&] { api->getStubContainer()->getSessionService(); }), noConnectionText);
    EXPECT_EQ(failureOf([&] { api->getStubContainer()->getFinderService(); }), noConnectionText);
}

TEST_F(entryObject, anotherThreadCannotTakeTheConnectionFromARequestThatWaits) {
    connect();
    const mzIDispatchC session = mzIDispatchC(api->getStubContainer()).getPropertyObject("SessionService");
    control("fault", {{"operation", "availableServices"}, {"kind", "connection"}, {"times", 0}});
    play("sleep");
    auto other = std::async(std::launch::async, [&] {
        return std::array{call(api, "logout"), call(api, "connect", "bob", "builder", "", "", "", host)};
    });
    // This thread serves the marshalled calls nowhere but in the waits of these requests.
    while (other.wait_for(0s) != std::future_status::ready) session.invoke("getAvailableServices");
    for (const outcomeS& outcome : other.get()) EXPECT_THAT(outcome.error, HasSubstr("is waiting to be resent"));
}

TEST_F(entryObject, outlivesItsLastReferenceUntilAWaitingRequestHasEnded) {
    writeSettings("[DLLSETTINGS]\ntc_api_auto_logout=1");
    play("sleep");
    for (const bool ofStub : {true, false}) {
        const auto script = make<scriptC>();
        const mzComPtrT<mzIDispatch> proxy = ofStub ? script->sessionService() : script->user();
        const char* request = ofStub ? "getPreferences" : "getProperties";
        control("fault", {{"operation", request}, {"kind", "connection"}, {"times", 2}});

        // Served in the first wait.
        mzComPtrT<mzISystemMarshallerV5> marshaller;
        ASSERT_EQ(createInstance(mzISystemMarshaller::iid, mzISystemMarshallerV5::iid, marshaller), mzOk);
        outcomeS ignored;
        mzComPtrT<mzIException> error;
        marshaller->call(getCurrentThreadId(), script.get(), "letGo", callMethod | callAsync, {}, ignored.value, error);

        const auto ask = [&] {
            return ofStub ? call(proxy, "getPreferenceValues", "user", "Units") : call(proxy, "getProperty", "user_id");
        };
        EXPECT_EQ(ask().error, "");
        EXPECT_THAT(control("sessions").list(), IsEmpty());
        EXPECT_THAT(ask().error, HasSubstr(ofStub ? "has been terminated" : "does no longer exist"));
    }
}

TEST_F(entryObject, aCallThatArrivesDuringItsLastLogoutDoesNotReviveIt) {
    writeSettings("[DLLSETTINGS]\ntc_api_auto_logout=1");
    play("sleep");
    const auto script = make<scriptC>();
    const mzComPtrT<mzIDispatch> session = script->sessionService();
    const int64_t before = control("count", "availableServices").integer();
    control("fault", {{"operation", "logout"}, {"kind", "connection"}});

    // Served in the logout's wait.
    mzComPtrT<mzISystemMarshallerV5> marshaller;
    ASSERT_EQ(createInstance(mzISystemMarshaller::iid, mzISystemMarshallerV5::iid, marshaller), mzOk);
    mzComVariantC result;
    mzComPtrT<mzIException> error;
    marshaller->call(getCurrentThreadId(), session, "getAvailableServices", callMethod | callAsync, {}, result, error);

    script->letGo();
    EXPECT_EQ(control("count", "availableServices").integer(), before);
    EXPECT_THAT(control("sessions").list(), IsEmpty());
}

TEST_F(entryObject, anotherThreadMayLetGoOfItBetweenAndDuringCalls) {
    for (int i = 0; i < 20; ++i) {
        const auto script = make<scriptC>();
        const mzComPtrT<mzIDispatch> session = script->sessionService();
        const auto other = std::async(std::launch::async, [&] { script->letGo(); });
        std::string error;
        while (error.empty()) error = call(session, "getAvailableServices").error;
        EXPECT_THAT(error, HasSubstr("does no longer exist"));
    }
}

TEST_F(entryObject, errorsWithAnIgnoredCodeDoNotCountButStayInTheText) {
    const auto stub = make<checkingStubS>(*api.get());
    const auto passes = [&](const std::set<int32_t>& ignored) {
        const ServiceData data{.errors = {{.values = {{7, 3, "a"}, {8, 3, "b"}}}}};
        return stub->checkPartialErrors({"classC", "act"}, data, checkingStubS::logMode, false, ignored);
    };
    logFrom(logError);
    EXPECT_TRUE(passes({7, 8}));
    EXPECT_EQ(getTcLastErrorText(), "");
    EXPECT_THAT(logged(), ElementsAre("40000 Ignoring error with code 7 ...", "40000 Ignoring error with code 8 ..."));

    EXPECT_FALSE(passes({7}));
    EXPECT_EQ(getTcLastErrorText(),
              "Error messages for object <NULL>: {<message=a><code=7><level=3>, <message=b><code=8><level=3>}    ");
}

TEST_F(entryObject, anIgnoredErrorLeavesTheLastErrorTextAlsoWhenItsObjectHasNoName) {
    connect();
    setTcLastErrorText("earlier");
    control("fault", {{"operation", "getProperties"}, {"kind", "partial"}});
    const ServiceData data{.errors = {{api->getUser(), {{7, 3, "a"}}}}};
    EXPECT_TRUE(make<checkingStubS>(*api.get())
                    ->checkPartialErrors({"classC", "act"}, data, checkingStubS::throwMode, false, {7}));
    EXPECT_EQ(getTcLastErrorText(), "earlier");
}

TEST_F(entryObject, aScriptsDateIsReadAsIsoTextOrInTheConfiguredFormat) {
    const mzIDispatchC date("korahost.date");
    date.setProperty("AsIsoString", "2024-02-29T13:05:09");
    const auto converted = [&] { return prx_TcAPI::tvxDateTimeToTcDateTime(date).toString(); };
    EXPECT_EQ(converted(), "2024-02-29T13:05:09Z");

    writeSettings("[TEAMCENTER_FORMAT_DEFINITIONS]\nDateTimeFormat=yyyy-MM-dd");
    EXPECT_EQ(converted(), "2024-02-29T00:00:00Z");

    writeSettings("[TEAMCENTER_FORMAT_DEFINITIONS]\nDateTimeFormat=dd.MM.yyyy");
    const char* text =
        "Failed to convert Talvero DateTime object (2024-02-29T13:05:09) to Teamcenter::Soa::Common::DateTime!";
    EXPECT_EQ(failureOf(converted), text);
    EXPECT_EQ(getTcLastErrorText(), text);
}

TEST_F(entryObject, threadsGetIdsOfTheirOwnAndFindOnlyLiveInstances) {
    std::mutex lock;
    std::set<int32_t> ids;
    concurrently(4, [&] {
        std::set<int32_t> own;
        for (int i = 0; i < 200; ++i) {
            auto instance = make<prx_TcAPI>();
            const int32_t id = *own.insert(instance->getInstanceId()).first;
            EXPECT_EQ(&prx_TcAPI::getInstance(id), instance.get());
            instance.reset();
            EXPECT_THROW(prx_TcAPI::getInstance(id), proxyExecuteExceptionC);
        }
        const std::lock_guard guard(lock);
        ids.merge(own);
    });
    EXPECT_EQ(ids.size(), 800u);
}

TEST_F(entryObject, threadsSeeWholeTextsAndTakeEachErrorOnce) {
    const mzComStringC error(std::u16string(100, u'e'));
    std::atomic<int> taken = 0;
    concurrently(4, [&] {
        for (int i = 0; i < 500; ++i) {
            setTcStringEncoding(i % 2 ? "UTF-8" : "cp1252");
            EXPECT_THAT(comToTcString(u"ö"), testing::AnyOf("\xC3\xB6", "\xF6"));
            EXPECT_THAT(getTcLastErrorText(), testing::AnyOf(error, ""));
            taken += setTcLastErrorText(error) == error;
            taken += setTcLastErrorText("") == error;
        }
    });
    EXPECT_EQ(taken, 2000);
}

TEST_F(entryObject, threadsLogInAndOutSideBySide) {
    concurrently(4, [] {
        const auto own = make<prx_TcAPI>();
        for (int i = 0; i < 5; ++i) {
            EXPECT_EQ(call(own, "connect", "alice", "wonderland", "", "", "", host).error, "");
            EXPECT_EQ(call(own, "logout").error, "");
        }
    });
    EXPECT_EQ(control("count", "logout").integer(), 20);
    EXPECT_THAT(control("sessions").list(), IsEmpty());
}
