#pragma once

#include "platform/spreadsheets/delimited_text.h"
#include "platform/strings/regional_numbers.h"

// The sign that stands before decimals everywhere in a list.
struct ListNumbers {
  wchar_t decimal = 0;  // 0 when it has yet to be found

  text::NumberSigns signs() const { return text::signsWithDecimal(decimal); }

  // A comma where one number can only be read so, else a point where one can. Where none tells, what is known
  // of the list stays; else it is a point where commas separate cells, and the session's sign where they
  // don't.
  void find(const DelimitedText& list);
};
