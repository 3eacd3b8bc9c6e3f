// How tests steer the stand-in Teamcenter server and look into it. A script of korahost calls
// `teamcenter.COMMAND(argument)`, C++ calls `control("COMMAND", argument)`; a Lua table is a record or a list.
// Texts are UTF-8 here, whatever a connection's encoding, and an object is its UID, which is never used twice.
//
// FILLING
//   reset()                                   back to the state below, without sessions, faults and counts
//   addServer{host, encoding}                 also changes one; "" reports no encoding. All hosts hold the same data.
//   addUser{id, password, group, role}        -> UID. With a home folder "Home". Makes a missing group or role, adds a
//                                             membership to a known user; without a group the user has none.
//   addSignOn{url, appId, user, token}
//   setPreference{scope, name, values}
//   setLanguages{context, codes}
//   addType{name, parent, properties}         properties = {weight = "double", tags = "string[]"}; the kinds are char,
//                                             date, double, float, int, bool, short, string, object and note
//   addObject{type, properties, content, inaccessible}
//                                             -> UID. No rule is checked. `content` is the bytes of an ImanFile. An
//                                             inaccessible object arrives as an empty reference and cannot be loaded.
//   changeObject{uid, properties, content, inaccessible}    {} unsets a property
//   removeObject(uid)                         whatever refers to it
//   addItem{id, name, type, revisions}        -> UID. With master forms; revisions = {"A"} when left out.
//   addStructure{parent, children, precise}   -> UID of the BOM view revision; children are items or revisions
//
// LOOKING
//   object(uid)                -> {uid, type, content, PROPERTY = value, ...} without the unset ones, or nil
//   find{type, properties}     -> the UIDs of that type and its subtypes, oldest first; '*' and ';' as in a query
//   describeType(name)         -> {name, hierarchy, properties}, as the client's Type
//   snapshot()                 -> a text of all stored objects, to compare with an earlier one
//   sessions()                 -> the open ones: {user, group, role, discriminator, host, protocol, binding,
//                                 compression, options = {["24"] = ...}, state = {NAME = value}}
//   count(operation)           -> its requests since the reset, the failed ones too; of all operations without one
//   request(operation)         -> its latest request, or nil: the arguments and their members under the names they
//                                 have in client/*.h, as in request("createItems").inputs[1].itemId
//   requests(operation)        -> those among the latest hundred, oldest first, each with its `operation`; or all
//
// The operations are the members of the services by their C++ names (login, load, getProperties, deleteObjects, ...),
// uploadFiles and downloadFilesToLocation of FccProxy, and signOn for SsoCredentials.
//
// FAULTS
//   fault{operation, kind, call, times, ...}  strikes the `call`th request from now (1) and `times` in a row (1; 0 is
//                                             for ever). Several may strike one request.
//   mend()                                    forgets all faults
// The request is not carried out, and the client does this, with `text` as the message:
//   connection, protocol, internal, cancel    calls the exception handler
//   lostSession                               logs in again; the second time in a row throws InvalidUserException
//   credentials, service, notLoaded, runtime, fcc    throws that exception
//   foreign                                   throws something that is no std::exception
//   partial                                   answers a partial error with `code` (1), `level` (3) and the object
//                                             `uid`, if any; several of one object share a stack. With
//                                             `carriedOut = true` the request is carried out all the same.
//   file                                      reports `code` for every file of the transfer
// The request is carried out and every member named `field` of the answer is altered. The field is "output" unless
// given, and "plain" for load and getProperties; others are "created", "updated", "tickets", "commits", "uids", ...
//   none, fewer, more                         is empty, lacks its last element, has that twice
//   answer                                    is `value`
//   foreignId                                 each clientId and each key of a map in it is `text` ("foreign")
//
// AFTER A RESET
//   host          "http://teamcenter.example/tc", whose encoding is "UTF-8". Other hosts give a connection error.
//   users         "alice", password "wonderland": Engineering/Designer (her usual ones) and Quality/Reviewer
//                 "bob", password "builder": Quality/Reviewer
//   sign-on       url "https://sso.example/login", appId "Teamcenter": alice, token "alice-token"
//   preferences   "site": "SiteName" = {"Example"}, "ExportFormats" = {"STEP", "JT", "PDF"}; "user": "Units" = {"mm"}
//   languages     "localizationLanguages": en_US, de_DE, fr_FR
//   queries       ImanQuery objects "__TVX_GET_ITEM" (ItemId_EQUAL), "__TVX_GET_USER" (UserId_EQUAL),
//                 "__TVX_GET_GROUP" (GroupName_EQUAL) and "Projects" (Name). Another is an addObject with query_name,
//                 query_class, query_entries and, in that order, the properties they compare as query_attributes.
//   items         alice's Home holds the folder "Parts", which holds
//                 "000100" Bolt, revisions A and B; B has the Text dataset "Bolt notes" (IMAN_specification) with the
//                          file "notes.txt" (reference "Text", content "M8 x 40\n")
//                 "000200" Nut, revision A
//                 "000300" Fastener, revision A, an imprecise structure of Bolt, Nut, Nut
//   others        the TC_Project "Apollo", the ImanVolume "volume", the EPMTaskTemplate "Review"
//   types         server/types.cpp has them with their properties. For tests of the kinds there is the form
//                 "SampleForm" with charValue, dateValue, doubleValue, floatValue, intValue, boolValue, shortValue,
//                 stringValue, objectValue, noteValue, and dateValues ... objectValues, which are arrays. Datasets are
//                 Text, PDF, CADModel and CADDrawing; relations IMAN_specification, IMAN_reference,
//                 IMAN_manifestation, IMAN_Rendering and a folder's contents.
// A relation is an object with primary_object and secondary_object, and shows as the primary's property of that name;
// writing this property makes relations. revision_list, a revision's item_id, view and ps_children, and a dataset's
// item_revision follow from the other objects until they are written.
#pragma once

#include "peers/teamcenter/message.h"

namespace Teamcenter {

// As in control("fault", {{"operation", "login"}, {"kind", "cancel"}}). Throws a RuntimeException for a command, a
// name or an object that the server does not know.
messageC control(const std::string& command, const messageC& argument = {});

} // namespace Teamcenter
