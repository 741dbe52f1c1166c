#pragma once

#include "platform/machine/machine.h"
#include "platform/user/user.h"

// What answers a prompt that takes no blanks; the rest of the line waits for the next one.
inline std::wstring firstWordOf(const std::wstring& typed) {
  const std::size_t blank = typed.find(L' ');
  if (blank != std::wstring::npos) Machine::current().user.keepRest(typed.substr(blank + 1));
  return typed.substr(0, blank);
}
