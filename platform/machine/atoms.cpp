/*
 * Numbers the names of window messages and clipboard formats from 0xC000 on, in the order of their
 * first registration. Names are compared without case and never removed, so a number keeps its
 * meaning while the process runs.
 */
#include "platform/machine/atoms.h"

#include <algorithm>
#include <vector>

#include "strings/characters.h"
#include "win/clipboard.h"
#include "win/messages.h"

namespace {

constexpr UINT kFirst = 0xC000;

// Both kinds of names are in one table.
std::vector<std::wstring>& names() {
  static std::vector<std::wstring> all;
  return all;
}

}  // namespace

std::wstring registeredName(UINT number) {
  return number >= kFirst && number - kFirst < names().size() ? names()[number - kFirst] : std::wstring();
}

UINT RegisterWindowMessageW(LPCWSTR name) {
  const auto found = std::find_if(names().begin(), names().end(),
                                  [&](const std::wstring& n) { return text::equalNoCase(n, name); });
  // Worked out before the name is added, which would make the iterator invalid. A new name gets
  // the old size as its place: the third one becomes 0xC002.
  const UINT number = kFirst + static_cast<UINT>(found - names().begin());
  if (found == names().end()) names().emplace_back(name);
  return number;
}

UINT RegisterClipboardFormatW(LPCWSTR name) { return RegisterWindowMessageW(name); }
