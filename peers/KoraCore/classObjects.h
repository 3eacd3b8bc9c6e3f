// The class objects that modules register, and creating their classes. Each lists the classes it serves, and lists
// them anew after it has raised the change counter.
#pragma once

#include "libs/KoraCore/interfaces/objects.h"

#include <optional>

// Gives the cookie, which is never 0.
uint32_t addClassObject(const mzComPtrT<mzIClassFactory>& factory);
// Waits until no other thread is inside the factory: its module may free it as soon as this returns.
bool removeClassObject(uint32_t cookie);

// The status of the newest factory that lists the class; nothing when none does.
std::optional<mzResult> createListedClass(mzIUnknown* outer, const mzIIDS& classId, mzComPtrT<mzIUnknown>& out);
