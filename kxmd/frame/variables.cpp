/*
 * Reads and writes system variables that hold whole numbers, and turns the host's status codes
 * into an optional or a bool.
 */
#include "frame/variables.h"

#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxcore/variables.h"

std::optional<int> integerVariable(const wchar_t* name) {
  KxResBuf value;
  if (kxedGetVar(name, &value) != RTNORM) return std::nullopt;
  // Freed before the type is checked, so that a text variable, which gives no number, leaves no
  // string behind.
  kxutDelBuffer(value.text);
  if (value.type != RTSHORT && value.type != RTLONG) return std::nullopt;
  return value.integer;
}

bool setIntegerVariable(const wchar_t* name, int value) {
  const KxResBuf wanted{.type = RTSHORT, .integer = value};
  return kxedSetVar(name, &wanted) == RTNORM;
}
