#pragma once

#include "tables/cells/cell_ranges.h"

// What becomes of formulas when copied cells are pasted into a table.

bool holdsFormula(const KxDbTable& table, int row, int column);

// A copied formula goes on naming the cells that it did, which may hold something else in this table. Tells
// the user of each that has another result than before. The cells stand in the target as from the first of
// the selected ones; a single cell may have gone into each of these.
void tellOfOtherResults(const KxDbTable& source, const KxDbTable& target, const TableCellRange& from,
                        const TableCellRange& selected);
