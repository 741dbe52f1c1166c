/*
 * Names table cells as spreadsheets do, from numbers that start at 0: row 2 of column 0 is A3.
 */
#include "kxdb/cell_names.h"

std::wstring columnLetters(int column) {
  constexpr int kLetters = 26;
  std::wstring letters;
  // No letter stands for zero, hence rest - 1. Column 27 starts with a rest of 28, which gives B,
  // then a rest of 1 puts A before it: AB.
  for (int rest = column + 1; rest > 0; rest = (rest - 1) / kLetters)
    letters.insert(letters.begin(), static_cast<wchar_t>(L'A' + (rest - 1) % kLetters));
  return letters;
}

std::wstring cellName(int row, int column) { return columnLetters(column) + std::to_wstring(row + 1); }
