#pragma once

#include "access/variables.h"

// Whether the last pick hit nothing, where the user didn't end it.
inline bool hasMissed() {
  constexpr int kNothingPicked = 7;
  return integerVariable(L"ERRNO") == kNothingPicked;
}
