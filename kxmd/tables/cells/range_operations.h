#pragma once

#include "tables/cells/range_queries.h"

// Changes to a range of cells of a table that is open for writing. Each works on the normalised range, on a
// merged block as on one cell. Locks are up to whoever asks the user, except where it says so.

enum class TableSide { Before, After };

// As many as the range has, but only one beside a single merged block. The range moves with its cells.
Kstx::ErrorStatus insertBesideRange(KxDbTable& table, TableCellRange& range, TableLines lines,
                                    TableSide side);
// What takes their place is the range from then on, or else the last line that is left.
void deleteLinesOfRange(KxDbTable& table, TableCellRange& range, TableLines lines);

enum class CellMerge { All = 1, ByRows = 2, ByColumns = 3 };
// Asks the user before contents are lost.
void mergeRange(KxDbTable& table, const TableCellRange& range, CellMerge merge);
bool confirmMergeCells();

// Columns get the average of their widths, rows the largest of their heights.
void sizeRangeEqually(KxDbTable& table, const TableCellRange& range, TableLines lines);
void sizeRangeEquallyById(KxDbObjectId tableId, const TableCellRange& range, TableLines lines);

void setRangeBackgroundColor(KxDbTable& table, const KxCmColor& color, const TableCellRange& range);
void setRangeAlignment(KxDbTable& table, const TableCellRange& range, int alignment);
void setRangeCellState(KxDbTable& table, const TableCellRange& range, KxDb::CellState state);
// Fields keep their own type.
void setRangeDataType(KxDbTable& table, const TableCellRange& range, int dataType, int unitType);
void clearRangeCellOverrides(KxDbTable& table, const TableCellRange& range);

// Leaves out cells whose format is locked.
enum class StyleTarget { Cells = 0, Rows = 1, Columns = 2 };
void setRangeCellStyle(KxDbTable& table, const TableCellRange& range, const KxString& name,
                       StyleTarget target);

// Between the contents of a cell, in both directions.
void setCellSpacing(KxDbTable& table, int row, int column, double size);
