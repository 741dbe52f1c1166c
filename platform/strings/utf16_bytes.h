#pragma once

#include <cstring>

#include "strings/utf16.h"

// Plain text as the clipboard holds it, up to a closing 0.
namespace text {

inline std::string toUtf16Bytes(std::wstring_view text) {
  const std::u16string units = toUtf16(text);
  return {reinterpret_cast<const char*>(units.c_str()), (units.size() + 1) * sizeof(char16_t)};
}

inline std::wstring fromUtf16Bytes(std::string_view bytes) {
  std::u16string units(bytes.size() / sizeof(char16_t), u'\0');
  if (!units.empty()) std::memcpy(units.data(), bytes.data(), units.size() * sizeof(char16_t));
  return fromUtf16(units.substr(0, units.find(u'\0')));
}

}  // namespace text
