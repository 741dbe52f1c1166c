#pragma once

#include <cstddef>
#include <string_view>

// The character that a text begins with, which may be a code of several: %%d, %%p, %%c, %%% or %% and a
// number.
struct LeadingCharacter {
  wchar_t character = 0;
  std::size_t length = 0;
};
LeadingCharacter leadingCharacter(std::wstring_view text);
