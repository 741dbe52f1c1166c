#pragma once

#include "kxbase/string.h"

// The name with the first number behind it that makes it a free one, as in "plan (2)".
template <typename IsTaken>
KxString freeName(const KxString& name, IsTaken isTaken, int number = 2) {
  KxString free;
  do free.format(L"%s (%d)", name, number++);
  while (isTaken(free));
  return free;
}
