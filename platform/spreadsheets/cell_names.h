#pragma once

#include <optional>
#include <string>
#include <utility>

#include "platform/spreadsheets/workbook.h"

// "B2" as row and column.
std::optional<std::pair<int, int>> cellNamed(std::wstring_view name);
// "B2:F20", or a single cell.
std::optional<WorkbookRange> rangeNamed(const std::wstring& name);

// What follows a file and a !, such as Sheet1!B2:F20 or 'Sheet 1'!B2. A sheet's name may have a ! itself.
struct CellsOfSheet {
  std::wstring sheet, cells;
};
CellsOfSheet cellsOfSheet(std::wstring_view text);
