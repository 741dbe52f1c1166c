#pragma once

#include "host/links/row_moves.h"

struct KxDbLinkedFile;
struct SheetReading;

// For a list that has more or fewer columns than before: a sentence on the first of the shown ones of which
// as many numbers stand up to that much farther on as in their places; mostly none. Headings in words tell
// that as their row does.
std::wstring movedColumn(const ListRows& before, const KxCellRange& shown, const SheetReading& now,
                         const RowMoves& moves, const KxDbLinkedFile& lastFile);
