#pragma once

#include "tables/cells/cell_ranges.h"

// The bits of a cell's state that keep its contents, or its format.
constexpr KxDb::CellState kContentLockBits = 3;
constexpr KxDb::CellState kFormatLockBits = 48;

// Whether any cell's contents are locked, which the user is told when he is to know.
bool rangeHasLockedCells(const KxDbTable& table, const TableCellRange& range, bool showMessage = false);
