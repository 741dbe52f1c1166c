#pragma once

#include <string_view>

#include "strings/characters.h"

namespace text {

// Takes the first word off a text, with the blanks around it.
inline std::wstring_view takeWord(std::wstring_view& text) {
  text = trim(text);
  const std::wstring_view word = text.substr(0, text.find(L' '));
  text = trim(text.substr(word.size()));
  return word;
}

}  // namespace text
