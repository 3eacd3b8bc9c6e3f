// The faults that the stand-in plays on demand, and the journal of what it was asked.
//
// What standInI::play takes, in any case. Each fails with the played status unless more is said:
//   getStringService, getLogService, ...   the getter leaves its slot null
//   mzComGetEngineRemote                   the export
//   no engine                              the export reports success and hands out nothing
//   query INTERFACE                        the engine, its system objects and its services do not answer it
//   init, register, appFramework           that operation of the engine
//   create, create CLASS                   the factory; "create mzISystemMarshaller" leaves no marshaller
//   lookup, lookup NAME                    the table of running objects
//   call MEMBER                            that member of any component fails with an error object; "call " is the
//                                          default member, through which a script variable is written
//   result MEMBER                          it answers a number for an object, and an object for anything else
//   empty as text                          the empty value does not convert to a text
//   sleep                                  the engine's wait is journalled and returns at once
// The application framework lists its own in application/.
//
// The engine's lines in the journal:
//   attach, detach, init FLAGS, uninit, register ID, revoke, wait MILLISECONDS,
//   marshaller entry KEY VALUE, marshaller entry2 KEY VALUE, marshaller switch VALUE,
//   register resource, unregister resource, register domain NAME, log LEVEL TEXT, unregister channel NAME
#pragma once

#include "libs/KoraCore/loader/values/variant.h"

// 0 when the operation is to work. While nothing is played they cost one load.
mzResult playedFault(const char* operation);
mzResult playedFault(const char* operation, std::string_view subject);
mzResult playedFault(const char* operation, const mzComStringC& subject);

void playFault(const char* operation, mzResult status);
void mendAllFaults();

// Beyond this many lines the oldest are dropped.
inline constexpr size_t journalCapacity = 10000;

void journal(const mzComStringC& line);
mzComVariantArrayC takeJournalLines();
// A name as it is, other identifiers in their text form.
mzComStringC journalName(const mzIIDS& id);
