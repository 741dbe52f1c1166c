#pragma once

#include <ostream>
#include <string>

#include "text/characters.h"

// Lets the test framework show wide text.
namespace std {
inline ostream& operator<<(ostream& out, const wstring& text) { return out << text::toUtf8(text); }
}  // namespace std
