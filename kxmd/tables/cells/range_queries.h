#pragma once

#include "tables/cells/cell_ranges.h"

// What the user can do with a range of cells. Each works on the normalised range.

bool canMergeRange(const KxDbTable& table, const TableCellRange& range);
bool canUnmergeRange(const KxDbTable& table, const TableCellRange& range);
enum class TableLines { Rows, Columns };
// Whether a link feeds cells both in these rows, or columns, and beside them.
bool isCutFromLink(const KxDbTable& table, const TableCellRange& range, TableLines lines);
// Links may go only as a whole, and the table keeps a row and a column.
bool canDeleteRowsOrColumns(const KxDbTable& table, const TableCellRange& range, TableLines lines);
bool rangeHasLinkedCell(const KxDbTable& table, const TableCellRange& range);
// Whether a link can be attached, or the one that is there edited.
bool canTakeDataLink(const KxDbTable& table, const TableCellRange& range);

// Whether the cells differ in this.
bool isRangeAlignmentMixed(const KxDbTable& table, const TableCellRange& range);
bool isRangeCellStateMixed(const KxDbTable& table, const TableCellRange& range);
Kstx::ErrorStatus isRangeBackgroundMixed(KxDbObjectId tableId, const TableCellRange& range, bool& isMixed);

// Whether all cells, or any of them, have one of the bits.
enum class CellsWanted { Any, All };
bool testRangeCellState(const KxDbTable& table, const TableCellRange& range, KxDb::CellState mask,
                        CellsWanted wanted);

// Of the cells in turn, without repeats of the last one; all that the table's style has when no range is
// given.
Kstx::ErrorStatus collectRangeCellStyles(const KxDbTable& table, KxArray<KxString>& names,
                                         const TableCellRange* range);
// What the user sees of a style's name.
KxString cellStyleDisplayName(const KxString& name);
// As lists show them: by what the user sees, after an empty name for a cell without a style of its own.
KxArray<KxString> listedCellStyles(KxArray<KxString> names);
