// Comparing identifiers, writing and parsing their text form, and making unique ones.
#pragma once

#include "libs/KoraCore/interfaces/unknown.h"

#include <string>
#include <string_view>

class mzComStringC;

mzIIDS iidFromBytes(const void* bytes, uint32_t count);

bool iidIsName(const mzIIDS& iid, const char* name);
// Names that begin with "mzI" are compared exactly, all others in any case; `a` decides.
bool iidEquals(const mzIIDS& a, const mzIIDS& b);
int iidCompare(const mzIIDS& a, const mzIIDS& b);

struct iidLessS {
    bool operator()(const mzIIDS& a, const mzIIDS& b) const { return iidCompare(a, b) < 0; }
};

// "0000:name", or the size and the bytes in hexadecimal: "0003:01abff".
std::string iidToText(const mzIIDS& iid);
mzComStringC iidToString(const mzIIDS& iid);
bool iidFromText(const char* text, uint32_t length, mzIIDS& out);
// These two answer whatever could be read.
mzIIDS iidFromText(std::string_view text);
mzIIDS iidFromString(const mzComStringC& text);

// Unique across threads and processes. Fails for a prefix of more than 6 characters.
mzResult makeUniqueId(const char* prefix, mzIIDS& out);
