#pragma once

#include <string>
#include <string_view>

namespace text {

// The half-width form of a character: itself where it has none, and two characters for a kana with a mark.
std::wstring halfWidth(wchar_t c);

// Digits, signs, Latin letters and blanks that were typed as wide as Chinese ones, in their usual width.
// Everything else stays.
std::wstring inPlainWidth(std::wstring_view text);

}  // namespace text
