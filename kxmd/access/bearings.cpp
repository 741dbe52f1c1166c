#include "access/bearings.h"

#include <cwctype>

#include "kxcore/prompts.h"
#include "strings/characters.h"

bool isBearingTyped() {
  KxString answer;
  kxedGetInput(answer);
  const std::wstring_view typed = text::trim(answer.view());
  return !typed.empty() && std::iswalpha(static_cast<wint_t>(typed.front()));
}
