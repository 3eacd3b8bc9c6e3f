// Text on its way between scripts and the Teamcenter client, which takes bytes in the module's Teamcenter encoding.
// Throughout the interface a std::string is such bytes. The module's last error text lives here too.
#pragma once

#include "libs/KoraCore/loader/values/variant.h"

mzComStringC getTcStringEncoding();
void setTcStringEncoding(const mzComStringC& name);
// The local name of an encoding that the server names.
mzComStringC resolveEncodingAlias(const mzComStringC& name);

// Both fail the call rather than let a name or value arrive as something else. Bytes end at a NUL.
std::string comToTcString(const mzComStringC& text);
mzComStringC tcToComString(const std::string& bytes);

// For what the engine answers, never for a script's input: a value without a text form gives the empty text.
mzComStringC textOf(const mzComVariantC& value);

// For logs and errors, which must not fail in their turn: bytes that are not of the encoding are read as Latin-1.
mzComStringC messagePiece(const std::string& bytes);
inline mzComStringC messagePiece(const char* text) { return text; }
inline const mzComStringC& messagePiece(const mzComStringC& text) { return text; }
mzComStringC messagePiece(std::integral auto number) { return std::to_string(number).c_str(); }

// Texts, numbers and Teamcenter bytes, one after the other.
mzComStringC messageOf(const auto&... pieces) {
    mzComStringC text;
    (text.append(messagePiece(pieces)), ...);
    return text;
}

// What a log may show of a password.
mzComStringC maskText(const mzComStringC& text);

// One for the whole module: it stays until the next failure, of whichever login, replaces it.
mzComStringC getTcLastErrorText();
// Gives the text that it replaced.
mzComStringC setTcLastErrorText(const mzComStringC& text);
