// The text form of trees, which keeps their exact shape and every double bit for bit. Both directions run under the
// `nodeLockC`.
//
//     PART(NAME("bolt"),POINT(1,-2.5,#3FD5555555555555),'odd key'="text",(),<[<int 1>,<true>]>)
//
//     list    node {"," node}
//     node    [key | value | key "=" value] ["(" [list] ")"], but not nothing at all
//     key     letters, digits and "_" without a digit in front, or any text in single quotes
//     value   number | text in double quotes | script
//     number  a decimal, or "#" and the 16 hexadecimal digits of its bits
//     script  "<" ["true" | "false" | "int" number | number | text | "[" [script {"," script}] "]"] ">"
//
// In quotes, "\" stands before the quote, itself, or "u" and four hexadecimal digits. White space may stand between
// any two parts.
#pragma once

#include "peers/KoraMetaApi/trees.h"

// The engine copies and releases nested lists by recursion, so their depth is limited, unlike that of trees.
inline constexpr int deepestScriptList = 200;

// Throws when the text would be too long for the engine, or a script value is too deep or holds an object.
mzComStringC writeText(nodeC start, extentE extent);
// The head of a new list; no node for a text that is empty or malformed.
nodeC readText(std::u16string_view text);

constexpr bool isDigit(char16_t code) { return code >= u'0' && code <= u'9'; }
constexpr bool startsKey(char16_t code) { return ((code | 32) >= u'a' && (code | 32) <= u'z') || code == u'_'; }
constexpr bool continuesKey(char16_t code) { return startsKey(code) || isDigit(code); }
