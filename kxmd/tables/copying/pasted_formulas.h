#pragma once

#include "tables/cells/cell_ranges.h"

// What becomes of formulas when copied cells are pasted into a table.

bool holdsFormula(const KxDbTable& table, int row, int column, int content = 0);

// The formulas of copied cells name those that are as far away from them as before.
void shiftCopiedFormulas(const KxDbTable& source, const KxDbTable& target, const TableCellRange& from,
                         const TableCellRange& selected);
// What has come with cells that were cut. Where a single one went into several, it has moved into the first.
KxArray<KxDbObjectId> movedFields(const KxDbTable& source, const KxDbTable& target,
                                  const TableCellRange& from, const TableCellRange& selected);

// The formula of a cell that was cut goes on naming the cells that it did, which may hold something else in
// this table. Tells the user of each that has another result than before.
void tellOfOtherResults(const KxDbTable& source, const KxDbTable& target, const TableCellRange& from,
                        const TableCellRange& selected);
