#include "libs/platform/platform.h"
#include "peers/teamcenter/client/cadDatamanagementService.h"
#include "peers/teamcenter/client/fccProxy.h"
#include "peers/teamcenter/client/savedqueryService.h"
#include "peers/teamcenter/client/structuremanagementService.h"
#include "peers/teamcenter/client/workflowService.h"
#include "tests/peers/teamcenter/fixture.h"

#include <filesystem>
#include <fstream>

namespace {

using server = serverTestC;
using testing::HasSubstr;

TEST_F(server, checksWhoLogsIn) {
    Connection other(sampleHost, nullptr, Connection::Http, 0, false);
    Core::SessionService& second = *Core::SessionService::getService(&other);
    EXPECT_THROW(second.sessionInfo(), Exceptions::InvalidUserException);
    EXPECT_THROW(second.login("bob", "wonderland", "", "", ""), Exceptions::InvalidCredentialsException);
    EXPECT_THROW(second.login("bob", "builder", "Engineering", "", ""), Exceptions::InvalidCredentialsException);
    EXPECT_THROW(second.loginSSO("bob", "alice-token", "", "", ""), Exceptions::InvalidCredentialsException);

    const auto signedOn =
        SsoCredentials("https://sso.example/login", "Teamcenter").getCredentials(Exceptions::InvalidUserException(""));
    EXPECT_EQ(second.loginSSO(signedOn.user, signedOn.password, "", "Reviewer", "").user->get_user_id(), "alice");
    EXPECT_EQ(second.sessionInfo().output.group->getUid(), uidOf("Group", "Quality"));
    EXPECT_THAT(second.groupMembership().output, SizeIs(2));
}

TEST_F(server, matchesQueryValuesWithAlternativesAndStars) {
    Query::SavedqueryService& queries = *Query::SavedqueryService::getService(&connection);
    const auto query = queries.getSavedQueries().output.at(0).query;
    for (const auto& [value, count] : {std::pair{"000100", 1},
                                       {"000100;000300;000100;9", 2},
                                       {"", 0},
                                       {"0001", 0},
                                       {"*", 3},
                                       {"0*2*0", 1},
                                       {"000100*100", 0},
                                       {"*100;*200", 2}})
        EXPECT_THAT(queries.executeSavedQueries({{query, {"ItemId_EQUAL"}, {value}}}).output.at(0).uids, SizeIs(count))
            << value;
    EXPECT_THAT(queries.executeSavedQueries({{query, {"Colour"}, {"red"}}}).serviceData.errors, SizeIs(1));
}

TEST_F(server, leavesNothingOfARefusedInput) {
    const auto bolt = load(uidOf("Item", "Bolt"));
    const std::string before = snapshot();
    const auto created = data.createItems(
        {{.itemId = "000100"}, {.extendedAttributes = {{"ItemMaster", {{"weight", "heavy"}}}}}}, {}, "");
    EXPECT_THAT(errorsOf(created.serviceData), ElementsAre(HasSubstr("in use"), HasSubstr("weight")));
    EXPECT_THAT(created.serviceData.created, IsEmpty());
    EXPECT_THAT(errorsOf(data.setProperties({bolt}, {{"item_id", {"new"}}, {"pid", {"x"}}})), SizeIs(1));
    EXPECT_THAT(errorsOf(data.setProperties({load(uidOf("Folder", "Parts"))}, {{"contents", {}}, {"pid", {"x"}}})),
                SizeIs(1));
    EXPECT_EQ(snapshot(), before);
    EXPECT_EQ(data.findByAttributes({{{{"item_id", "000100"}}}}, 0, {}).output.at(0).item, bolt);
}

TEST_F(server, refusesToDeleteWhatIsReferencedAndDeletesTheRest) {
    const std::string before = snapshot();
    const auto item = data.createItems({{}}, {}, "").output.at(0);
    const auto form =
        data.createForms({{.parentObject = item.revision, .relationName = "IMAN_reference", .type = "Form"}})
            .output.at(0)
            .form;

    const ServiceData first = data.deleteObjects({form, item.item, item.revision});
    EXPECT_THAT(first.deleted, ElementsAre(item.item->getUid(), item.revision->getUid()));
    EXPECT_EQ(first.errors.at(0).object, form);
    EXPECT_THAT(data.deleteObjects({form}).errors, IsEmpty());
    EXPECT_EQ(snapshot(), before);
}

TEST_F(server, filesAndMovesObjects) {
    const auto parts = load<Model::Folder>(uidOf("Folder", "Parts")),
               home = load<Model::Folder>(uidOf("Folder", "Home"));
    const auto nut = load(uidOf("Item", "Nut"));
    EXPECT_THAT(errorsOf(data.createRelations({{.primaryObject = parts, .secondaryObject = nut}}).serviceData),
                SizeIs(1));
    EXPECT_THAT(data.moveObjects({{parts, home, {nut, nut}}}).updated, ElementsAre(parts, home));
    EXPECT_THAT(read(home, "contents").getModelObjectArrayValue(), ElementsAre(parts, nut));
    EXPECT_THAT(data.expandGRMRelationsForSecondary({nut}, {}).output.at(0).relations.at(0).objects, ElementsAre(home));
    EXPECT_THAT(data.deleteRelations({{.primaryObject = home, .secondaryObject = nut}}).errors, IsEmpty());
    EXPECT_THAT(read(home, "contents").getModelObjectArrayValue(), ElementsAre(parts));
    data.setProperties({parts}, {{"contents", {nut->getUid()}}});
    EXPECT_THAT(read(parts, "contents").getModelObjectArrayValue(), ElementsAre(nut));
    EXPECT_THAT(control("find", {{"type", "contents"}}).list(), SizeIs(2));
}

TEST_F(server, takesAPartWithItsFileAndLosesItAgainWithWhatItCreated) {
    const std::string before = snapshot(), bytes = std::string(70'000, '\n') + std::string("\0\x1A\xFF", 3);
    const std::string name = "teamcenter-test-" + std::to_string(platform::processId());
    std::ofstream(name, std::ios::binary) << bytes;

    const Cad::PartInput input{.item = {.folder = load<Model::Folder>(uidOf("Folder", "Parts"))},
                               .datasets = {{.type = "CADModel", .files = {{"1", "part.cad", "Model"}}}}};
    const auto part = Cad::DatamanagementService::getService(&connection)->createOrUpdateParts({input}, false);
    const auto& commit = part.output.at(0).datasets.at(0).commits.at(0);
    const Core::FileTicket ticket{commit.tickets.at(0).file, commit.tickets.at(0).ticket};
    Core::FilemanagementService& files = *Core::FilemanagementService::getService(&connection);
    EXPECT_THAT(errorsOf(files.commitDatasetFiles({{commit.dataset, false, {ticket}}})),
                ElementsAre(HasSubstr("not uploaded")));

    std::map<std::string, int> failures;
    FccProxy().uploadFiles({{ticket.ticket, name}, {"../forged", name}}, failures);
    EXPECT_THAT(failures, ElementsAre(testing::Pair("../forged", FccProxy::UnknownTicket)));
    EXPECT_THAT(errorsOf(files.commitDatasetFiles({{commit.dataset, false, {ticket}}})), IsEmpty());
    std::filesystem::remove(name);

    const auto file =
        std::dynamic_pointer_cast<Model::ImanFile>(read(commit.dataset, "ref_list").getModelObjectArrayValue().at(0));
    FccProxy().downloadFilesToLocation({{files.getFileReadTickets({file}).output.at(file), name}}, ".", failures);
    EXPECT_THAT(failures, IsEmpty());
    EXPECT_TRUE(platform::readFile(platform::fromUtf8(name)) == bytes);
    std::filesystem::remove(name);

    ModelObjects created = part.serviceData.created;
    std::stable_partition(created.begin(), created.end(), [](const auto& object) {
        return object->getType()->getClassNameHierarchy().front() == "ImanRelation";
    });
    EXPECT_THAT(errorsOf(data.deleteObjects(created)), IsEmpty());
    EXPECT_EQ(snapshot(), before);
}

TEST_F(server, aRevisionGetsFilesOfItsOwn) {
    const auto notes = load(uidOf("Dataset", "Bolt notes"));
    const auto base =
        std::dynamic_pointer_cast<Model::ItemRevision>(read(notes, "item_revision").getModelObjectValue());
    const auto revised =
        data.revise({{.clientId = "id", .baseRevision = base, .deepCopies = {{notes, "IMAN_specification"}}}})
            .output.at("id");
    EXPECT_EQ(read(revised.newRevision, "item_revision_id").getStringValue(), "C");
    EXPECT_THAT(errorsOf(data.deleteObjects({base, notes})), IsEmpty());

    const auto related =
        data.itemAndRelated({{.item = {.attributes = {{"item_id", "000100"}}}, .revision = {.revisionId = "C"}}});
    const auto file = related.output.at(0).revisions.at(0).datasets.at(0).namedReferences.at(0).object;
    EXPECT_EQ(control("object", file->getUid())["content"].text(), "M8 x 40\n");
}

TEST_F(server, bomLinesReflectTheWrittenStructure) {
    Cad::StructuremanagementService& structures = *Cad::StructuremanagementService::getService(&connection);
    const auto top = data.createItems({{}}, {}, "").output.at(0).revision;
    const auto bolt = load(uidOf("Item", "Bolt")), nut = load(uidOf("Item", "Nut"));
    const auto writeAndRead = [&](bool complete, const std::vector<Cad::ChildInput>& children) {
        structures.createOrUpdateRelativeStructure({{{.complete = complete, .parent = top}, children}}, {});
        const auto topLine = structures.openStructure({{"", top}}).output.at(0).topLine;
        Texts ids;
        for (const auto& line : read(topLine, "bl_all_child_lines").getModelObjectArrayValue())
            ids.push_back(read(line, "bl_item_item_id").getStringValue());
        return ids;
    };
    EXPECT_THAT(writeAndRead(false, {{"", "1", bolt}, {"", "2", bolt}}), ElementsAre("000100", "000100"));
    EXPECT_THAT(writeAndRead(false, {{"", "1", nut}, {"", "", nut}}), ElementsAre("000200", "000100", "000200"));
    EXPECT_THAT(writeAndRead(true, {{"", "2", nut}, {"", "3", nullptr}}), ElementsAre("000200", "000100", "000200"));
    EXPECT_THAT(writeAndRead(true, {{"", "2", bolt}}), ElementsAre("000100"));

    session.logout();
    EXPECT_THAT(control("find", {{"type", "BOMLine"}}).list(), IsEmpty());
}

TEST_F(server, changesTheReleaseStatus) {
    const auto bolt = load<Model::Item>(uidOf("Item", "Bolt"));
    const auto after = [&](const Workflow::ReleaseOption& option) {
        Workflow::WorkflowService::getService(&connection)->setReleaseStatus({{{bolt}, {option}}});
        Texts names;
        for (const auto& status : read(bolt, "release_status_list").getModelObjectArrayValue())
            names.push_back(read(status, "name").getStringValue());
        return names;
    };
    EXPECT_THAT(after({"Draft", 0}), ElementsAre("Draft"));
    EXPECT_THAT(after({"Checked", 0}), ElementsAre("Draft", "Checked"));
    EXPECT_THAT(after({"Sketch", 2, "Draft"}), ElementsAre("Sketch", "Checked"));
    EXPECT_THAT(after({"", 1, "Sketch"}), ElementsAre("Checked"));
    EXPECT_THAT(after({"Released", 3, "Missing"}), ElementsAre("Checked"));
    EXPECT_THAT(after({"Released", 3, "Checked"}), ElementsAre("Released"));
}

} // namespace
