/*
 * Splits a list at its commas; a backquote protects the next character, and both stay in the name.
 */
#include "strings/name_list.h"

std::vector<std::wstring> text::splitNames(std::wstring_view list) {
  std::vector<std::wstring> names(1);
  bool isProtected = false;
  for (const wchar_t c : list) {
    if (c == L',' && !isProtected)
      names.emplace_back();
    else
      names.back() += c;
    isProtected = c == L'`' && !isProtected;
  }
  return names;
}
