#pragma once

#include <optional>
#include <string_view>

// Cells of a spreadsheet, counted from 1. Whole columns have no rows, and whole rows no columns: both sides
// are 0 then.
struct SheetRange {
  int firstRow = 0;
  int firstColumn = 0;
  int lastRow = 0;
  int lastColumn = 0;
};

// From "R2C3:R10C28", "R5C3", "C2:C4" or "R1:R3". None for anything else, or for cells that no sheet has.
std::optional<SheetRange> readSheetRange(std::wstring_view text);
