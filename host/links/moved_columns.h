#pragma once

#include "host/links/row_moves.h"

// For a list that has more or fewer columns than before: a sentence on the first of the shown ones whose
// first number isn't in its place any more; mostly none. Headings in words tell that as their row does.
std::wstring movedColumn(const ListRows& before, const KxCellRange& shown, const SheetTexts& now,
                         const RowMoves& moves);
