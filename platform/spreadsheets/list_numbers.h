#pragma once

#include <map>

#include "platform/spreadsheets/delimited_text.h"
#include "platform/strings/regional_numbers.h"

// The first rows tell how all numbers of a list are written.
constexpr int kTellingRows = 100;

// Which sign stands before decimals in a list. Beside prices such as 1.250 it may have positions such as 1.1.
struct ListNumbers {
  wchar_t decimal = 0;                   // 0 when it has yet to be found
  std::map<int, wchar_t> byColumn = {};  // where a column shows it itself

  text::NumberSigns at(int column) const;

  // What is known of the list stays until it clearly shows something else. Where nothing tells, its numbers
  // are written as the session's user does.
  void find(const DelimitedText& list);
};
