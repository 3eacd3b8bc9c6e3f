#include "peers/teamcenter/client/fccProxy.h"
#include "tests/peers/teamcenter/fixture.h"

#include <thread>

namespace {

using client = serverTestC;

TEST_F(client, holdsOnlyWhatThePolicyBringsOrWasAskedFor) {
    Soa::Common::ObjectPropertyPolicy policy;
    policy.addType({"WorkspaceObject", {"object_name", "owning_user", "unknown"}});
    session.installPolicy(policy);

    const auto bolt = load<Model::Item>(uidOf("Item", "Bolt"));
    const auto user = bolt->getProperty("owning_user")->getModelObjectValue();
    EXPECT_EQ(std::dynamic_pointer_cast<Model::User>(user)->get_user_id(), "alice");
    EXPECT_THROW(bolt->get_item_id(), NotLoadedException);
    data.getProperties({bolt}, {"item_id", "unknown"});
    EXPECT_EQ(bolt->get_item_id(), "000100");
    EXPECT_THROW(bolt->getProperty("unknown"), NotLoadedException);

    control("changeObject", {{"uid", bolt->getUid()}, {"properties", {{"object_name", "Screw"}}}});
    EXPECT_EQ(bolt->getProperty("object_name")->getStringValue(), "Bolt");
    data.unload({bolt});
    EXPECT_THROW(bolt->getProperty("object_name"), NotLoadedException);
    EXPECT_EQ(load(bolt->getUid()), bolt);
    EXPECT_EQ(bolt->getProperty("object_name")->getStringValue(), "Screw");
}

TEST_F(client, readsAPropertyOnlyAsItsOwnKind) {
    const std::string hidden = control("addObject", {{"type", "Folder"}, {"inaccessible", true}}).text();
    const auto form =
        load(control("addObject", {{"type", "SampleForm"}, {"properties", {{"objectValues", hidden}}}}).text());
    data.setProperties({form}, {{"floatValue", {"0.1"}}, {"boolValue", {"1"}}, {"doubleValues", {"1e3", "-2.50"}}});

    EXPECT_EQ(read(form, "floatValue").getFloatValue(), 0.1f);
    EXPECT_TRUE(read(form, "boolValue").getBoolValue());
    EXPECT_EQ(read(form, "doubleValues").toNeutralString(), "1000,-2.5");
    EXPECT_EQ(read(form, "objectValue").getModelObjectValue(), nullptr);
    EXPECT_THAT(read(form, "objectValues").getModelObjectArrayValue(), ElementsAre(nullptr));
    EXPECT_THROW(read(form, "floatValue").getDoubleValue(), RuntimeException);
    EXPECT_THROW(read(form, "doubleValues").getDoubleValue(), RuntimeException);
    EXPECT_THROW(read(form, "intValue").getIntValue(), RuntimeException);
}

TEST_F(client, speaksTheEncodingOfItsConnection) {
    const auto bolt = load(uidOf("Item", "Bolt"));
    connection.setOption(Connection::Encoding, "cp1252");
    data.setProperties({bolt}, {{"object_desc", {"\xE4\x80"}}});
    EXPECT_EQ(control("object", bolt->getUid())["object_desc"].text(), "ä€");
    EXPECT_EQ(read(bolt, "object_desc").getStringValue(), "\xE4\x80");

    connection.setOption(Connection::Encoding, "cp1251");
    EXPECT_THROW(read(bolt, "object_desc"), RuntimeException);
    connection.setOption(Connection::Encoding, "UTF-8");
    EXPECT_EQ(read(bolt, "object_desc").getStringValue(), "ä€");
    EXPECT_THROW(data.setProperties({bolt}, {{"object_desc", {"\xE4"}}}), RuntimeException);
}

TEST_F(client, sendsAgainAsLongAsTheHandlerReturns) {
    connection.setExceptionHandler(&owner);
    control("fault", {{"operation", "load"}, {"kind", "protocol"}, {"call", 2}, {"times", 2}, {"text", "garbled"}});
    control("fault", {{"operation", "load"}, {"kind", "cancel"}, {"call", 5}});
    data.load({});
    EXPECT_THAT(owner.calls, IsEmpty());
    data.load({});
    EXPECT_THAT(owner.calls, ElementsAre("garbled", "garbled"));
    EXPECT_THROW(data.load({}), ownerC::gaveUpS);
    EXPECT_EQ(owner.successes, 2);
    EXPECT_EQ(control("count", "load").integer(), 5);
}

TEST_F(client, logsInAgainOnceWhenTheSessionIsLost) {
    Soa::Common::ObjectPropertyPolicy policy;
    policy.addType({"Item", {"item_id"}});
    session.installPolicy(policy);
    control("fault", {{"operation", "load"}, {"kind", "lostSession"}});
    EXPECT_EQ(load<Model::Item>(uidOf("Item", "Nut"))->get_item_id(), "000200");
    EXPECT_THAT(control("sessions").list(), SizeIs(1));

    control("fault", {{"operation", "load"}, {"kind", "lostSession"}, {"times", 0}});
    EXPECT_THROW(data.load({}), Exceptions::InvalidUserException);
    control("fault", {{"operation", "login"}, {"kind", "credentials"}, {"times", 0}});
    EXPECT_THROW(data.load({}), Exceptions::InvalidCredentialsException);
    EXPECT_THAT(owner.calls, ElementsAre("user", "user", "user", "credentials"));
}

template<class Exception>
bool throws(Core::DatamanagementService& data, const char* kind) {
    control("fault", {{"operation", "load"}, {"kind", kind}});
    try {
        data.load({});
    } catch (const std::exception& thrown) {
        return typeid(thrown) == typeid(Exception);
    } catch (...) {
        return std::is_void_v<Exception>;
    }
    return false;
}

TEST_F(client, throwsThePlayedException) {
    EXPECT_TRUE(throws<Exceptions::ConnectionException>(data, "connection"));
    EXPECT_TRUE(throws<Exceptions::ProtocolException>(data, "protocol"));
    EXPECT_TRUE(throws<Exceptions::InternalServerException>(data, "internal"));
    EXPECT_TRUE(throws<CanceledOperationException>(data, "cancel"));
    EXPECT_TRUE(throws<Exceptions::ServiceException>(data, "service"));
    EXPECT_TRUE(throws<NotLoadedException>(data, "notLoaded"));
    EXPECT_TRUE(throws<RuntimeException>(data, "runtime"));
    EXPECT_TRUE(throws<FccException>(data, "fcc"));
    EXPECT_TRUE(throws<void>(data, "foreign"));
}

TEST_F(client, getsPartialErrorsAndAlteredAnswers) {
    const std::string before = snapshot(), bolt = uidOf("Item", "Bolt");
    for (const int code : {7, 8})
        control("fault", {{"operation", "createItems"}, {"kind", "partial"}, {"code", code}, {"uid", bolt}});
    const ServiceData refused = data.createItems({{}}, {}, "").serviceData;
    ASSERT_THAT(refused.errors, SizeIs(1));
    EXPECT_EQ(refused.errors[0].getAssociatedObject()->getUid(), bolt);
    EXPECT_EQ(refused.errors[0].getErrorValue(1).code, 8);
    EXPECT_EQ(snapshot(), before);

    for (const auto& [kind, count] : {std::pair{"none", 0}, {"fewer", 1}, {"more", 3}}) {
        control("fault", {{"operation", "load"}, {"kind", kind}});
        EXPECT_THAT(data.load({bolt, uidOf("Item", "Nut")}).plain, SizeIs(count)) << kind;
    }
    control("fault", {{"operation", "createItems"}, {"kind", "foreignId"}});
    EXPECT_EQ(data.createItems({{.clientId = "mine"}}, {}, "").output.at(0).clientId, "foreign");
    EXPECT_EQ(control("request", "createItems")["inputs"].list().at(0)["clientId"].text(), "mine");
}

TEST_F(client, connectionsOnSeveralThreadsShareOneServer) {
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([] {
            Connection own(sampleHost, nullptr, Connection::Http, 0, false);
            own.setOption(Connection::Encoding, "UTF-8");
            Core::SessionService::getService(&own)->login("bob", "builder", "", "", "");
            for (int item = 0; item < 10; ++item)
                Core::DatamanagementService::getService(&own)->createItems({{}}, {}, "");
            Core::SessionService::getService(&own)->logout();
        });
    }
    for (std::thread& thread : threads) thread.join();
    EXPECT_THAT(control("find", {{"type", "Item"}, {"properties", {{"item_id", "001*"}}}}).list(), SizeIs(40));
    EXPECT_THAT(control("sessions").list(), SizeIs(1));
}

} // namespace
