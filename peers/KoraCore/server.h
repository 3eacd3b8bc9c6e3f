// The component server: the modules that are attached, and starting and stopping their listeners.
// No lock is held while a module runs, so its listeners may use the engine and load further modules.
#pragma once

#include "libs/KoraCore/interfaces/engine.h"

// A module that attaches while the server runs is started at once; one that detaches is stopped first.
mzResult attachModule(mzComServerStateS* record);
mzResult detachModule(mzComServerStateS* record);

// In the order of attachment, and in the reverse of it.
void startModules();
void stopModules();
