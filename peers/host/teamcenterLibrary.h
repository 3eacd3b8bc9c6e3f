// The global table `teamcenter`, through which a script steers the stand-in Teamcenter server.
// Its functions are the commands of peers/teamcenter/control.h; the server is loaded when the first is called.
#pragma once

struct lua_State;

void openTeamcenterLibrary(lua_State* lua);
