#pragma once

#include <string>

namespace text {

// The half-width form of a character: itself where it has none, and two characters for a kana with a mark.
std::wstring halfWidth(wchar_t c);

}  // namespace text
