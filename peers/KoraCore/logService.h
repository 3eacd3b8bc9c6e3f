// The log service. All channels have one level, and their entries go to standard error or into the journal.
#pragma once

#include "libs/KoraCore/interfaces/logService.h"

// Above every entry's level, yet a channel at this level is still unregistered at exit.
inline constexpr int32_t logOff = logChannelS::unregistered - 1;

void configureLog(int32_t level, bool intoJournal);
