// The short names of C++ types, as the error texts of late-bound calls show them. Each is worked out once.
#pragma once

#include "libs/KoraCadSystem/locks.h"
#include "libs/KoraCadSystem/singleton.h"
#include "libs/KoraCore/loader/values/text.h"

#include <map>
#include <typeinfo>

// Drops keywords, blanks and the last qualifier: "class a::b" becomes "b", "a::list<class x::y>" becomes "a::list<y>".
mzComStringC normalizeTypeName(mzComStringC name);

class mzComTypeLookupCache : public singletonT<mzComTypeLookupCache, 0> {
public:
    static constexpr const char* typeName = "class mzComTypeLookupCache";

    mzComStringC lookup(const std::type_info& type);

private:
    mzSpinRWLockC lock_;
    std::map<const char*, mzComStringC> names_; // by the address of the type's name
};
