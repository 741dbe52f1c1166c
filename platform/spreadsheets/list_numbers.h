#pragma once

#include <map>
#include <set>

#include "platform/spreadsheets/delimited_text.h"
#include "platform/strings/regional_numbers.h"

// The first rows tell how all numbers of a list are written.
constexpr int kTellingRows = 100;

struct ListColumn {
  text::NumberSigns signs;
  bool showsDecimals = false;     // with that sign
  bool hasOnlyThousands = false;  // or decimals that look so, as in 1.250: the list's sign alone tells
};

// Which sign stands before decimals in a list. Beside prices such as 1.250 it may have positions such as 1.1.
struct ListNumbers {
  wchar_t decimal = 0;                   // 0 when it has yet to be found
  std::map<int, wchar_t> byColumn = {};  // where a column shows it itself
  std::set<int> withOnlyThousands = {};  // columns

  text::NumberSigns at(int column) const { return this->column(column).signs; }
  ListColumn column(int column) const;

  // What is known of the list stays until it clearly shows something else. Where nothing tells, its numbers
  // are written as the session's user does.
  void find(const DelimitedText& list);
};
