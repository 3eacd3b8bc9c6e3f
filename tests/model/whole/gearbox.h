// One document with every family of the 3D model in it, and each kind of node as seldom as can be: an assembly of a
// housing, a subassembly that refers to the same housing, and a negative part.
#pragma once

#include "model/3d/documents/assembly.h"

// Its unit is 1 throughout.
m3dAsmC buildGearbox();
