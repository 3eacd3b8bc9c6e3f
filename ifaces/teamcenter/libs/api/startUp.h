// What the module does as it is loaded: it makes the Teamcenter client libraries findable, starts the
// CAD-communication layer and chooses the first Teamcenter encoding. Nothing here reports a failure.
#pragma once

void initCore();
