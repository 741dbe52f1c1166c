#pragma once

#include <string>
#include <string_view>

#include "tests/support/random_numbers.h"

// A line at which somebody types, as he knows it from his shell: letters and a caret.
struct TypedLine {
  std::wstring text;
  std::size_t at = 0;

  void put(std::wstring_view letters);
  void erase(std::size_t from, std::size_t to);
  std::size_t wordEnd() const;
  std::size_t wordStart() const;
};

// Types letters and keys, as all kinds of terminals send them, and answers what a terminal gets. The line
// never gets empty: an empty one leaves some keys to what waits. So does a text with Tab and Ctrl+D. "Before"
// is the line that was entered last. In a cell, keys that look for earlier lines lead out of it.
std::string typeAtRandom(RandomNumbers& random, TypedLine& line, std::wstring_view letters, bool hasTab,
                         const std::wstring& before = {}, bool isCell = false);
