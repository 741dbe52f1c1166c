#pragma once

#include <optional>
#include <set>
#include <string>

#include "platform/spreadsheets/delimited_text.h"
#include "platform/strings/regional_numbers.h"

struct ListCell {
  int row, column;
  std::wstring text;
};

// The sign that stands before decimals everywhere in a list.
struct ListNumbers {
  wchar_t decimal = 0;       // 0 when it has yet to be found
  wchar_t separator = 0;     // between the cells when it was; 0 when there was none
  bool isSettled = false;    // a number such as 1.250, which may be 1250 or 1.25, has been read with it
  bool isOurs = false;       // what is new in the list has been written with it
  bool isCommaOpen = false;  // a first 1,250 would be 1.25 to others, though commas stand between thousands
  std::set<std::wstring> known = {};       // texts with commas that were there before, and tell nothing new
  std::optional<ListCell> changedBy = {};  // the number that only has the other sign, where it was settled
  bool isWrittenAnew = false;              // with another separator, and so maybe with other numbers

  text::NumberSigns signs() const { return text::signsWithDecimal(decimal); }

  // A comma where one number can only be read so, else a point where one can. Where none tells, the comma of
  // 1,250 stands before decimals beside semicolons. Else what is known of the list stays, or it is a point
  // where commas separate cells, and the session's sign where they don't.
  // Once it is settled, no point changes it, but 3,20 and 1,250.50 do. A program that has put another
  // separator between the cells has written all numbers in its own way: the sign is found again then, and
  // where none tells, it is the comma beside semicolons and the point beside commas.
  void find(const DelimitedText& list);
};
