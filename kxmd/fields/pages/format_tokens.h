#pragma once

#include <optional>

#include "kxbase/string.h"

// The tokens of a format: a per-cent sign and two letters, mostly with a number behind them, some with an
// argument in brackets. That of %ps, texts around the value, may hold anything.

// Square feet, where the drawing's unit is the inch.
constexpr const wchar_t* kSquareFeet = L"%ct4%qf1 SQ. FT.";

// The number behind the first such token; none without one.
std::optional<int> codeOf(const KxString& format, const wchar_t* token);
bool removeFormatToken(const wchar_t* token, KxString& format);

// What the pages for formats leave to a window of its own.
KxString extractAdditionalFormat(const KxString& format);
// What only fits the value that it was chosen for: the factor, and the texts around the value.
void removeConversion(KxString& additionalFormat);

double conversionFactorOf(const KxString& format);

struct ValueAffixes {
  KxString prefix;
  KxString suffix;
};
ValueAffixes affixesOf(const KxString& format);
KxString affixesToken(const ValueAffixes& affixes);

// The first one without a backslash of its own before it, or -1.
int findUnescaped(const KxString& text, wchar_t character);

// Numbers that mean yes or no.
bool isBooleanSysvar(const KxString& name);
