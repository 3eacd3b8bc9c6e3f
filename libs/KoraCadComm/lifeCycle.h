// Starting and stopping the layer against the component engine. Between the two a CAD interface binds its
// application.
#pragma once

#include <cstdint>

namespace KoraCadComm {

// Takes one of the module's counted initialisations; true only for the first. A static initialiser may call it.
bool KoraCadCommInit(int32_t flags);
// Hands the bound application back and returns the initialisation; true only for the last.
bool KoraCadCommTerm();
// True when the host's context and configuration services are running.
bool KoraCadEnvironmentCheck();

} // namespace KoraCadComm
