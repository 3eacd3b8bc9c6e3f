// Binding a CAD interface's application object to the host's application framework, which then sends it its signals.
// All of this belongs on the one thread that binds.
#pragma once

#include "libs/KoraCore/loader/calls/dispatch.h"

namespace KoraCadComm {

// Hands the object over, connects its signals and starts the application. A step that fails undoes nothing.
bool setUserApplication(const mzComPtrT<mzIDispatch>& application, const mzComStringC& appName,
                        const mzComStringC& appText);
// Only tells the framework who the application is.
bool loadEnvironment(const mzComPtrT<mzIDispatch>& application, const char* appName, const mzComStringC& appText);
// Ends the binding. The object itself is kept until the server stops.
void handBackUserApplication();

mzIDispatchC getUserApplication();
mzComStringC getApplicationName();
// The framework's own application object; empty unless a binding is complete.
mzIDispatchC getFrameworkDispatch();

// True also when the framework is not a service, and so has nothing to quit.
bool KoraCadCommServiceQuit();

} // namespace KoraCadComm
