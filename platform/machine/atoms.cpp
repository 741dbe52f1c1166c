#include <algorithm>
#include <string>
#include <vector>

#include "strings/characters.h"
#include "win/clipboard.h"
#include "win/messages.h"

UINT RegisterWindowMessageW(LPCWSTR name) {
  constexpr UINT kFirst = 0xC000;
  static std::vector<std::wstring> names;
  const auto found = std::find_if(names.begin(), names.end(),
                                  [&](const std::wstring& n) { return text::equalNoCase(n, name); });
  if (found == names.end()) {
    names.emplace_back(name);
    return kFirst + static_cast<UINT>(names.size()) - 1;
  }
  return kFirst + static_cast<UINT>(found - names.begin());
}

// Both kinds of names are in one table.
UINT RegisterClipboardFormatW(LPCWSTR name) { return RegisterWindowMessageW(name); }
