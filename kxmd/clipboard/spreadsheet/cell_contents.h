#pragma once

#include <optional>

#include "kxdb/value.h"

struct CellFont {
  std::wstring_view name;
  bool isBold;
  bool isItalic;
  bool isUnderlined;
};

// A plain text of a spreadsheet as a table cell shows it in that font. The number that it stands for counts
// with all its digits, however it is shown.
KxValue cellContents(const CellFont& font, std::wstring_view text, std::optional<double> number);
