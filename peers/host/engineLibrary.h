// The table `engine`, by which a script reaches its host and the stand-in engine:
//   engine.log(level[, intoJournal])   writes the log from that level on to standard error, or into the journal
//   engine.thread(function, ...)       runs the function on another thread, serving its marshalled calls meanwhile
//   engine.object(name)                a running object
//   engine.load(name)                  loads another module of the product folder
//   engine.play(operation, status)     has an operation of the engine fail from now on; the status 0 mends it
//   engine.journal()                   the list of what the engine was asked since the last call
#pragma once

#include "libs/KoraCore/loader/calls/exception.h"
#include "peers/script/luaHeaders.h"

void openEngineLibrary(lua_State* lua);

mzResult loadProductModule(const mzComStringC& name, mzComPtrT<mzIException>& error);
