#pragma once

#include "kxbase/string.h"

struct CellFont {
  std::wstring_view name;
  bool isBold;
  bool isItalic;
  bool isUnderlined;
};

// A plain text of a spreadsheet as a table cell shows it in that font.
KxString cellContents(const CellFont& font, std::wstring_view text);
