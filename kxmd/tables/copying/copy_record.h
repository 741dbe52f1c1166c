#pragma once

#include "kxbase/string.h"
#include "tables/cells/cell_ranges.h"

// What was copied from a table last, where all running instances can read it: the drawing on the clipboard,
// which has only the copied cells, another one with the whole table, and where in that the cells are.

// The drawings then belong to the record: those of the one before are deleted, unless they are named again.
// False when the record can't be written.
bool writeTableCopyRecord(const KxString& clipDrawing, const KxString& replaceDrawing,
                          const TableCellRange& range);

// Of a drawing with a whole table, for the next record; empty when there can't be any.
KxString newReplaceDrawing();
// Those that no record names any more go, whichever session has left them.
void removeLeftReplaceDrawings();

// What the record doesn't hold stays as it was. Answers whether nothing is missing then. Any program can
// write there: whoever uses the range looks whether the table has it.
bool readTableCopyRecord(KxString& clipDrawing, KxString& replaceDrawing, TableCellRange& range);

// Whether the drawing that is being pasted is the record's whole table, in the place of the one that was on
// the clipboard.
extern bool pastedFromCopyRecord;
