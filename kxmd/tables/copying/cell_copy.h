#pragma once

#include "kxdb/table.h"

// Copies a cell to another table of the same drawing, or to another place in its own: its contents with their
// fields, its format, the merged block that begins with it, and its lines. The target, which is open for
// writing, keeps its own style and the locks that it has. Contents that the target has more than the source
// stay behind those that were copied.
//
// Whoever has copied all cells brings the table's layout up to date.
void copyTableCell(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                   int toColumn);
void copyCellFormat(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                    int toColumn);
// Only the lines of which the source says how they look. A cell beside the target says the same of them.
void copyCellGridLines(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                       int toColumn);
