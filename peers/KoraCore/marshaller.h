// The system marshaller, which carries a call to the thread that its object is bound to. That thread makes the call
// while it waits: in the engine's wait, or for a marshalled call of its own, so call-backs do not deadlock.
#pragma once

#include <cstdint>

// Makes the calls that are queued for this thread and those that arrive before the time is up.
void serveCalls(uint32_t milliseconds);
