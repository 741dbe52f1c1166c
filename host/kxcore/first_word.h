#pragma once

#include <optional>
#include <string>

#include "platform/machine/machine.h"
#include "platform/user/user.h"

// What answers a prompt that takes no blanks; the rest of the line waits for the next one.
inline std::wstring firstWordOf(const std::wstring& typed) {
  const std::size_t blank = typed.find_first_of(User::kBlanks);
  if (blank != std::wstring::npos) Machine::current().user.keepRest(typed.substr(blank + 1));
  return typed.substr(0, blank);
}

// The same for names, which have blanks when they stand between quotes.
inline std::wstring firstNameOf(const std::wstring& typed) {
  const std::size_t end = typed.starts_with(L'"') ? typed.find(L'"', 1) : std::wstring::npos;
  if (end == std::wstring::npos ||
      (end + 1 < typed.size() && User::kBlanks.find(typed[end + 1]) == User::kBlanks.npos))
    return firstWordOf(typed);
  if (end + 1 < typed.size()) Machine::current().user.keepRest(typed.substr(end + 2));
  return typed.substr(1, end - 1);
}

// What stands behind the last answer on its line, and is going to answer the next questions.
inline std::wstring restOfLine() { return Machine::current().user.rest().value_or(L""); }
