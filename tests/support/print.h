#pragma once

#include <ostream>
#include <string>

#include "kxbase/string.h"

// Lets the test framework show wide text.
inline std::ostream& operator<<(std::ostream& out, const KxString& text) {
  return out << text::toUtf8(text.view());
}
namespace std {
inline ostream& operator<<(ostream& out, const wstring& text) { return out << text::toUtf8(text); }
}  // namespace std
