// Letter case and the classes of characters, from tables of our own, so that no machine or locale changes them.
// Case is known for the Latin, Greek, Cyrillic and Armenian letters that have one partner.
#pragma once

char16_t upperCase(char16_t code);
char16_t lowerCase(char16_t code);

bool isLetterCode(char16_t code);
bool isSpaceCode(char16_t code);
bool isPunctuationCode(char16_t code);
inline bool isDigitCode(char16_t code) { return code >= u'0' && code <= u'9'; }
inline bool isPrintableCode(char16_t code) { return code >= 0x20 && (code < 0x7F || code >= 0xA0); }
