#pragma once

#include "kxbase/string.h"
#include "strings/characters.h"

// A blank at the end of a typed line is easily overlooked, and so is one at the end of a name.
inline KxString withoutOuterBlanks(const KxString& typed) {
  return KxString(std::wstring(text::trim(typed.view())));
}
