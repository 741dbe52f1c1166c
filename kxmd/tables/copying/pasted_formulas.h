#pragma once

#include "kxbase/string.h"
#include "tables/cells/cell_ranges.h"

// What becomes of formulas when copied cells are pasted into a table.

// The cells that were cut last; no table when others were copied since.
struct CutCells {
  KxDbObjectId table;
  KxString clipDrawing;
};
extern CutCells cutCells;

// Whether the cells that are about to be pasted were cut: their formulas go on naming the same cells.
bool areCutCells();

// Whether they were cut from the same table and have only moved. They haven't
// when something stands in their old place again.
bool areMovedCells(const KxDbTable& table, const TableCellRange& from);

bool holdsFormula(const KxDbTable& table, int row, int column);

// The formula of a cell that was cut goes on naming the cells that it did, which may hold something else in
// this table. Tells the user of each that has another result than before. The cells stand in the target as
// from the first of the selected ones; a single cell may have gone into each of these.
void tellOfOtherResults(const KxDbTable& source, const KxDbTable& target, const TableCellRange& from,
                        const TableCellRange& selected);
